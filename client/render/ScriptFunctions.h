#pragma once

namespace client {

struct HostTable;

/// The functions by which scripts create effects in a scene.
extern const HostTable EffectFunctions;

}  // namespace client
