#pragma once

namespace client {

struct HostTable;

/// What scripts do with the cameras of a fight: rows of CameraFunction.
extern const HostTable FightCameraFunction;

}  // namespace client
