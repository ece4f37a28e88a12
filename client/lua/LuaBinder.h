#pragma once

#include <functional>
#include <string_view>

namespace client {

class LuaState;

/// Gives the scripts the tables of native functions, always in the same order.
class LuaBinder {
public:
    using RegisterOperation = std::function<void(LuaState&)>;

    /// Each subsystem says at start-up how its table is made. Throws for a name that is none of the eleven.
    static void Provide(std::string_view table, RegisterOperation operation);

    /// Makes all tables that were provided. The first failure ends it and is thrown.
    static void Bind(LuaState& state);
};

}  // namespace client
