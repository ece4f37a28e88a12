#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "client/core/Logger.h"
#include "client/lua/LuaState.h"
#include "engine/object/Component.h"

namespace client {

/// Owns the one script state of the client and calls the scripts every frame.
class LuaManager : public engine::Component, private Logger::ScriptTracer {
public:
    static inline engine::Ref<LuaManager> Instance;

    /// Makes the state and gives the scripts all native tables. A failure is written to the engine's log, and what was
    /// made until then stays.
    void InitLua();

    /// Null before InitLua and after the end of this component.
    LuaState* Lua() const { return m_Lua.get(); }
    /// The script state of the running game, or null.
    static LuaState* State();

    /// Calls a function that was found before. See LuaState::Call.
    template <class... Arguments>
    static bool Call(ScriptFunction function, FailureLine line, const Arguments&... arguments) {
        LuaState* state = State();
        return state && state->Call(function, line, arguments...);
    }

    /// The bytes of a script: "Global\Main", with or without ".lua". Throws when there is none.
    static std::string loadLuaFile(const std::string& fileName);

    /// The current universal time in steps of 100 nanoseconds since year 1, as scripts get it.
    static double GetNowTick();

protected:
    void OnCreate() override;
    void OnLate() override;
    void OnDestroy() override;

private:
    std::string Trace() const override { return m_Lua ? m_Lua->Trace() : std::string(); }

    std::unique_ptr<LuaState> m_Lua;
    /// Keeps the state after the end of the component: a script may have caused it and still be running.
    std::unique_ptr<LuaState> mClosing;

    BOOST_DESCRIBE_CLASS(LuaManager, (Component), (), (), ())
};

}  // namespace client
