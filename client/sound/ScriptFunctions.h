#pragma once

namespace client {

struct HostTable;

/// Music, effects, spoken lines and voice messages.
extern const HostTable soundfunction;
/// Rows of the general table.
extern const HostTable LipFunctions;

}  // namespace client
