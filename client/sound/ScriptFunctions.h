#pragma once

namespace client {

struct HostTable;

/// Music, effects, spoken lines and voice messages.
extern const HostTable soundfunction;
/// Rows of EngineFunction.
extern const HostTable SoundFunctions;

}  // namespace client
