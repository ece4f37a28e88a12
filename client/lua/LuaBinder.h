#pragma once

#include <vector>

namespace client {

class LuaState;
struct HostTable;

/// Gives the scripts the tables of native functions. A table may have rows from several folders of the client.
class LuaBinder {
public:
    /// Each folder says at start-up which rows it has; they must stay. Throws for a table that scripts do not know.
    static void Provide(const HostTable& rows);
    /// All provided tables.
    static const std::vector<const HostTable*>& Provided();

    /// Makes all tables. The first failure ends it and is thrown.
    static void Bind(LuaState& state);
};

}  // namespace client
