#include "client/camera/ScriptFunctions.h"

#include "client/camera/CameraManager.h"
#include "client/camera/ModelCamera.h"
#include "client/lua/HostTable.h"

namespace client {

const HostTable CameraFunction = {
    "CameraFunction",
    OnError::Raise,
    {
        // CameraFunction.RefrashDOF(): nothing
        {"RefrashDOF", [] {}},
        // CameraFunction.UIMainOpenState(open): whether a finger moves the picture behind the main window
        {"UIMainOpenState", [](bool open) { UIMainIsOpen = open; }},
        // CameraFunction.SetUIModelCamera(state): 1 switches the cameras of models in windows on
        {"SetUIModelCamera",
         [](double state) {
             if (ModelCamera::Instance) ModelCamera::Instance->GetNode().SetActive(state == 1);
         }},
        // CameraFunction.OpenCameraByName(name): in place of the one that shows. Scenes, cut-scenes and windows with a
        // camera give theirs their own name: "Harbour", "Meeting", "UI2/Map"
        {"OpenCameraByName", [](std::string name) { CameraManager::Instance->OpenCamera(name); }},
    }};

}  // namespace client
