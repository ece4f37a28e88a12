#pragma once

namespace client {

struct HostTable;

/// Rows of CameraFunction, scenefunction and EngineFunction.
extern const HostTable TouchCameraFunction, TouchFieldFunction, TouchFunctions;

}  // namespace client
