#pragma once

#include <cmath>
#include <optional>
#include <string>

#include "client/world/LineSailing.h"
#include "engine/object/Component.h"

namespace client {

/// Lies on a route over the globe, wherever the scripts say. It never sails by itself.
class Boat : public engine::Component {
public:
    /// A template may bring these, and the route between them.
    engine::Ref<engine::Node> mOrigin, mTarget;
    std::string LineName;
    float progress = 0;
    /// Turns the globe to the boat, once.
    bool NeedMove = false;

    void PutOn(LineSailing line, engine::Ref<engine::Node> origin, engine::Ref<engine::Node> target);
    /// Turns the globe there. A boat without a route does nothing.
    void LookAt() const;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    std::optional<LineSailing> mLine;
    /// The progress at the last placement: the boat turns with the globe by itself.
    float mPlacedAt = NAN;

    BOOST_DESCRIBE_CLASS(Boat, (Component), (mOrigin, mTarget, LineName, progress, NeedMove), (), ())
};

}  // namespace client
