#pragma once

namespace client {

struct HostTable;

/// Through which scripts change the scenes.
extern const HostTable SceneFunction;
/// How they move the camera of the shown scene: rows of CameraFunction.
extern const HostTable SceneCameraFunction;

}  // namespace client
