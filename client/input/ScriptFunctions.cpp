#include "client/input/ScriptFunctions.h"

#include "client/input/Gyroscope.h"
#include "client/input/InputManagerEx.h"
#include "client/lua/HostTable.h"

namespace client {

const HostTable TouchCameraFunction = {
    "CameraFunction",
    OnError::Raise,
    {
        // CameraFunction.AddCameraRotate(limits): 1 for the higher limits of the zoom
        {"AddCameraRotate",
         [](int limits) {
             if (InputManagerEx::Instance) InputManagerEx::Instance->SetCameraZoom(limits);
         }},
        // CameraFunction.OpenGyroscope(1): turning the device moves the picture behind the main window
        {"OpenGyroscope", Quiet, [](int mode) { Gyroscope::Instance().Open(mode); }},
        // CameraFunction.CloseGyroscope()
        {"CloseGyroscope", [] { Gyroscope::Close(); }},
        // CameraFunction.ResetGyroscope()
        {"ResetGyroscope", [] { Gyroscope::Instance().Reset(); }},
    }};

const HostTable TouchFieldFunction = {
    "scenefunction",
    OnError::Raise,
    {
        // scenefunction.UpdateInFightDragModel(object): the finger takes it along; 0 for the one under the finger
        {"UpdateInFightDragModel",
         [](std::uint64_t object) {
             if (InputManagerEx::Instance) InputManagerEx::Instance->UpdateInFightDragModel(object);
         }},
    }};

const HostTable TouchFunctions = {
    "EngineFunction",
    OnError::Raise,
    {
        // EngineFunction.SetKnightCarema(on): whether two fingers move the camera of the main scene
        {"SetKnightCarema", Quiet,
         [](bool on) {
             if (InputManagerEx::Instance) InputManagerEx::Instance->IsShouldMoveInKnightList = on;
         }},
    },
    /*isLiteral=*/true};

}  // namespace client
