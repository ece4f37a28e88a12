#pragma once

#include <boost/describe/enum.hpp>
#include <optional>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class Camera;
}

namespace client {

/// Keeps a widget where the UI shows something of the scene.
class FollowConstraint : public engine::Component {
public:
    static constexpr engine::LatePlace LateOrder = engine::LatePlace::Constraints;

    enum class OffsetMode { WorldSpace, ViewportSpace };
    /// For places outside of the thresholds.
    enum class OffScreen {
        Constrain,  ///< it goes there all the same
        Limit,      ///< it stops at the edge
        DoNothing   ///< it stays where it was
    };
    BOOST_DESCRIBE_NESTED_ENUM(OffsetMode, WorldSpace, ViewportSpace)
    BOOST_DESCRIBE_NESTED_ENUM(OffScreen, Constrain, Limit, DoNothing)

    engine::Ref<engine::Node> target;
    /// The camera of the UI.
    engine::Ref<engine::Camera> uiCamera;
    /// Only x and y count.
    glm::vec3 offset{0};
    OffsetMode offsetMode = OffsetMode::WorldSpace;
    OffScreen offScreen = OffScreen::Constrain;
    /// Thresholds, in 0..1 of the picture.
    glm::vec2 horizontal{0, 1}, vertical{0, 1};
    bool constrainPosition = true, constrainRotation = false, constrainScale = false;
    bool outputX = true, outputY = true;

    /// Goes there now, and not only late in the frame.
    void Run();

protected:
    /// Otherwise it would show at its old place for a frame.
    void OnEnable() override { Run(); }
    void OnLate() override { Run(); }

private:
    std::optional<glm::vec3> ViewportPoint() const;

    BOOST_DESCRIBE_CLASS(FollowConstraint, (Component),
                         (target, uiCamera, offset, offsetMode, offScreen, horizontal, vertical, constrainPosition,
                          constrainRotation, constrainScale, outputX, outputY),
                         (), ())
};

}  // namespace client
