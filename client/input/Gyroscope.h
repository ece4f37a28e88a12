#pragma once

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace client {

/// Turning the device moves the picture behind the main window, unless a finger does.
class Gyroscope : public engine::Component {
public:
    /// Made when it is first needed, below the root object.
    static Gyroscope& Instance();

    /// How far a turn of one radian a second moves the picture in a frame.
    float xSpeed = 30, ySpeed = 30;
    /// The angles of the scene's camera when the gyroscope was opened, and the angles that are added to them.
    glm::vec3 baseEulerAgnles{0}, eulerAgnles{0};

    static bool IsOpenGyroscope();
    void Open(int nType);
    static void Close();
    void Reset() { eulerAgnles = {0, 0, 0}; }
    void SetBaseEulerAgnles();
    void SetCameraAngles() const;

protected:
    void OnFrame() override;
    void OnDestroy() override { Close(); }

private:
    BOOST_DESCRIBE_CLASS(Gyroscope, (Component), (xSpeed, ySpeed), (), ())
};

}  // namespace client
