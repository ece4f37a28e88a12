#pragma once

namespace client {

struct HostTable;

/// What scripts do with fights: rows of FightFunction.
extern const HostTable FightFunction;

}  // namespace client
