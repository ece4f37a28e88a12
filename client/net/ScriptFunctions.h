#pragma once

namespace client {

struct HostTable;

/// Rows of EngineFunction: connections and messages.
extern const HostTable NetFunctions;

}  // namespace client
