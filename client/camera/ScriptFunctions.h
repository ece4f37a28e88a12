#pragma once

namespace client {

struct HostTable;

/// How scripts open cameras by name. What needs the shown scene adds its own rows to the same table.
extern const HostTable CameraFunction;

/// The scripts have the main window open: only then does a finger or the gyroscope turn the map.
inline bool UIMainIsOpen = false;

}  // namespace client
