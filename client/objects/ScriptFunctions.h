#pragma once

namespace client {

struct HostTable;

/// Through which scripts make, move and change scene objects.
extern const HostTable CharacterFunction;
/// Effects on them.
extern const HostTable ObjectEffectFunctions;
/// What of the general table concerns them.
extern const HostTable ObjectFunctions;

}  // namespace client
