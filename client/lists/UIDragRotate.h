#pragma once

#include <optional>

#include "engine/object/Types.h"
#include "engine/widget/WidgetEvents.h"

namespace client {

class UIPlayer;

/// A finger that drags here turns a 3D model in the window, as long as that plays its quiet animation. Some time later
/// it turns back.
class UIDragRotate : public engine::Component, public engine::WidgetEvents {
public:
    /// The node to turn; null: the model that `TargetPlayer` shows.
    engine::Ref<engine::Node> Target;
    engine::Ref<UIPlayer> TargetPlayer;
    /// Turns the model about its up axis, and about its right axis.
    bool Horizontal = true, Vertical = false;
    /// Only upward and downward drags count.
    bool IsModelVertical = false;
    float Step = 0.5f;
    /// The most that one drag step counts for.
    int MaxSpend = 30;
    /// Seconds after which the model turns back; 0 lets it stay.
    float RevertTime = 3;

    void OnDrag(glm::vec2 delta) override;

protected:
    void OnFrame() override;

private:
    engine::Ref<engine::Node> Model() const;
    void Revert(engine::Node& model);

    /// The Euler angles before the first drag, while it has not turned back.
    std::optional<glm::vec3> startRot;
    /// Since the last drag.
    float time = 0;

    BOOST_DESCRIBE_CLASS(UIDragRotate, (Component),
                         (Target, TargetPlayer, Horizontal, Vertical, IsModelVertical, Step, MaxSpend, RevertTime), (),
                         ())
};

}  // namespace client
