#pragma once

namespace client {

struct HostTable;

/// What scripts switch on the UI root: blocks and the turn of the camera.
extern const HostTable UIFunction;

}  // namespace client
