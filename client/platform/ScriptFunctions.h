#pragma once

namespace client {

struct HostTable;

/// Rows of EngineFunction: what scripts ask of the publisher's platform and of the device.
extern const HostTable PlatformFunctions;
/// The publisher's platform itself. What it answers later reaches the scripts through PlatformListener.
extern const HostTable SDKFunction;

}  // namespace client
