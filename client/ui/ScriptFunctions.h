#pragma once

namespace client {

struct HostTable;

/// Rows of EngineFunction: opening and closing windows, and what lies over all of them.
extern const HostTable WindowFunctions;
/// Rows of UIFunction that switch the UI root: blocks and the turn of the camera.
extern const HostTable UIFunction;

}  // namespace client
