#pragma once

#include "engine/object/Component.h"

namespace engine {

/// Shakes the picture of the camera on the same node.
class CameraShaker : public Component {
public:
    /// The brain has just put the camera in its place: what is shaken goes on from there.
    virtual void Displace(Camera& camera) = 0;

private:
    BOOST_DESCRIBE_CLASS(CameraShaker, (Component), (), (), ())
};

}  // namespace engine
