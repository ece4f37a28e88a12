#pragma once

namespace client {

struct HostTable;

/// Rows of EngineFunction.
extern const HostTable GuideFunctions;

}  // namespace client
