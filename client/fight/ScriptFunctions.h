#pragma once

namespace client {

struct HostTable;

/// The functions of fights for scripts: rows of FightFunction.
extern const HostTable FightFunction;

}  // namespace client
