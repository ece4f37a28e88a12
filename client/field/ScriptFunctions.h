#pragma once

namespace client {

struct HostTable;

/// What scripts do with the cameras of a fight: rows of CameraFunction.
extern const HostTable FightCameraFunction;
/// The field of a fight and its camera: rows of scenefunction.
extern const HostTable FightFieldFunction;

}  // namespace client
