#pragma once

namespace client {

struct HostTable;

/// The rows of CameraFunction for the cameras of a fight.
extern const HostTable FightCameraFunction;
/// The field of a fight and its camera: rows of scenefunction.
extern const HostTable FightFieldFunction;

}  // namespace client
