#pragma once

namespace client {

struct HostTable;

/// Through which scripts create effects in a scene.
extern const HostTable EffectFunctions;

}  // namespace client
