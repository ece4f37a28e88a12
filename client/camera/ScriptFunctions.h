#pragma once

namespace client {

struct HostTable;

/// Lets scripts open cameras by name. Folders that know the scene or the fight add rows to the same table.
extern const HostTable CameraFunction;

/// Whether the scripts have the main window open: only then does a finger or the gyroscope turn the map.
inline bool UIMainIsOpen = false;

}  // namespace client
