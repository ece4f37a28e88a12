#pragma once

#include "engine/run/Routine.h"

namespace client {

class InputManagerEx;

/// Two fingers bring the camera of the main scene closer, or take it away.
class PinchCamera {
public:
    explicit PinchCamera(InputManagerEx& input) : mInput(input) {}
    ~PinchCamera() { mPinch.Stop(); }

    /// Must come before the touches of a new frame.
    void BeginFrame();
    /// Handles a frame with two fingers, and consumes it.
    bool UpdateCameraZoomAtUI();

private:
    /// Moves the camera on from where the last move has left it, as long as its scene shows.
    engine::Routine MoveCamera(bool isLookAt, float yaw);

    InputManagerEx& mInput;
    /// The frames for which the measured distance still counts; below 0 it does not.
    int mMultiTouch = 0;
    engine::RoutineHandle mPinch;
    float timeCout = 0;
    /// The place of the camera, from 0 (far) to 1 (near).
    float weight = 0;
};

}  // namespace client
