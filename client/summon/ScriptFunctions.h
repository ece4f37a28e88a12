#pragma once

namespace client {

struct HostTable;

/// The scene in which players summon: the table CallCardFunction.
extern const HostTable CallCardFunction;

}  // namespace client
