#pragma once

namespace client {

struct HostTable;

/// Rows of EngineFunction: what scripts ask of the publisher's platform and of the device.
extern const HostTable PlatformFunctions;

}  // namespace client
