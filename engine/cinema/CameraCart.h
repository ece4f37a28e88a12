#pragma once

#include "engine/cinema/CameraPath.h"

namespace engine {

/// Moves its node along a path. Virtual cameras ride on it, or have one of their own beside them.
class CameraCart : public Component {
public:
    Ref<CameraPath> path;
    CameraPath::Unit unit = CameraPath::Unit::Metres;
    float position = 0;
    /// In `unit` a second.
    float speed = 0;

    /// True at the end of the path, or without one; never on a closed path.
    bool CheckOver() const;

protected:
    void OnEnable() override { Place(); }
    void OnFrame() override;

private:
    void Place();

    BOOST_DESCRIBE_CLASS(CameraCart, (Component), (path, unit, position, speed), (), ())
};

}  // namespace engine
