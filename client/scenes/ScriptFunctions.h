#pragma once

namespace client {

struct HostTable;

/// The functions by which scripts change the scenes.
extern const HostTable SceneFunction;
/// Rows of CameraFunction that move the camera of the shown scene.
extern const HostTable SceneCameraFunction;

}  // namespace client
