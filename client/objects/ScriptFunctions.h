#pragma once

namespace client {

struct HostTable;

/// The functions by which scripts make, move and change scene objects.
extern const HostTable CharacterFunction;
/// Effects on them.
extern const HostTable ObjectEffectFunctions;
/// Rows of the general table that concern objects.
extern const HostTable ObjectFunctions;

}  // namespace client
