#pragma once

namespace client {

struct HostTable;

/// The general table of the scripts: connections and messages, windows and loading screens, files, time and settings,
/// and what they ask of the platform.
extern const HostTable EngineFunction;

/// Gives the scripts that table. Once, at start-up.
void ConnectScriptApi();

}  // namespace client
