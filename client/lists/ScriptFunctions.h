#pragma once

namespace client {

struct HostTable;

/// Rows of CameraFunction.
extern const HostTable MainScreenFunctions;

}  // namespace client
