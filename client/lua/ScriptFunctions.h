#pragma once

namespace client {

struct HostTable;

/// Rows of EngineFunction: running scripts and calling them later.
extern const HostTable ScriptRunning;

}  // namespace client
