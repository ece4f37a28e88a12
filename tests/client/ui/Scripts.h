/*
 * Gives tests a Lua state in which AddBinds2 and RemoveBinds2 write notes, which Calls hands out
 * and clears. The constructor starts the scripts first, then flushes and drops what was still
 * waiting, so that a test begins with an empty list.
 */
#pragma once

#include <gmock/gmock.h>

#include "client/lua/LuaCall.h"
#include "client/ui/binding/LuaBindManager.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Loop.h"
#include "tests/client/core/LogCapture.h"

namespace client {

/// A loop, and scripts that note down which bindings come and go: "+0 Bag/Gold", "-0 Bag/Gold". Their guids are counted
/// from `base`.
class WithScripts : public testing::Test {
protected:
    WithScripts() {
        engine::SetLogToConsole(false);
        manager = engine::NewNode("Manager")->Add<LuaManager>();
        StartScripts();
        LuaBindManager::Flush2Lua();  // what tests before this one have left
        Calls();
    }

    void StartScripts() {
        manager->InitLua();
        // The guids are sorted because pairs has no fixed order. Subtraction binds tighter than
        // "..", so guid 7 with a base of 5 becomes "+2 Bag/Gold". Note counts with select("#",
        // ...) to include nils, which tostring turns into text before concat sees them.
        Run(R"(
            calls, base = {}, 0
            local function note(sign)
                return function(binds)
                    local guids = {}
                    for guid in pairs(binds) do guids[#guids + 1] = guid end
                    table.sort(guids)
                    for _, guid in ipairs(guids) do calls[#calls + 1] = sign .. guid - base .. " " .. binds[guid] end
                end
            end
            AddBinds2, RemoveBinds2 = note "+", note "-"
            function Note(...)
                local texts = {}
                for i = 1, select("#", ...) do texts[i] = tostring((select(i, ...))) end
                calls[#calls + 1] = table.concat(texts, " ")
            end)");
        log.Take();
    }
    void Run(const std::string& script) { manager->Lua()->DoString(script, "test"); }

    /// Notes of the scripts since the last time.
    std::vector<std::string> Calls() {
        lua_State* state = manager->Lua()->Current();
        const StackGuard guard(state);
        lua_getglobal(state, "calls");
        // Copied into C++ strings before the list in Lua is replaced.
        std::vector<std::string> calls = ToList<std::string>(state, -1);
        Run("calls = {}");
        return calls;
    }

    // Declared before the manager, so it is destroyed after it.
    engine::RenderDevice device{{.kind = engine::DeviceKind::Null, .width = 1334, .height = 750}};
    engine::Loop loop;
    engine::Ref<LuaManager> manager;
    LogCapture log;
};

}  // namespace client
