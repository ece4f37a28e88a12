#pragma once

#include <boost/describe/enum.hpp>

#include "engine/cinema/ViewSource.h"

namespace engine {

/// A picture that a real camera can take over: a pose and a lens, without drawing anything. The brain beside the real
/// camera shows the one that was switched on last. One that stands below a list shows only through the list.
class VirtualCamera : public ViewSource {
public:
    enum class Body {
        Stays,    ///< where its node is
        Follows,  ///< at the offset from what it follows, along the axes of the world
        Rides     ///< fixed to what it follows, such as a cart, and turned with it
    };
    BOOST_DESCRIBE_NESTED_ENUM(Body, Stays, Follows, Rides)

    Body body = Body::Stays;
    glm::vec3 offset{0};
    Ref<Node> follow;
    /// Without it the camera keeps its rotation.
    Ref<Node> lookAt;
    /// Vertical, in degrees.
    float fieldOfView = 60;
    float nearPlane = 0.3f;
    float farPlane = 1000;

    CameraView View() const override;

protected:
    void OnEnable() override;

private:
    BOOST_DESCRIBE_CLASS(VirtualCamera, (ViewSource), (body, offset, follow, lookAt, fieldOfView, nearPlane, farPlane),
                         (), ())
};

}  // namespace engine
