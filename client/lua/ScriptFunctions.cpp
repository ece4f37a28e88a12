#include "client/lua/ScriptFunctions.h"

#include "client/core/TimeDispatcher.h"
#include "client/lua/HostTable.h"
#include "client/lua/TarvoLua.h"
#include "engine/base/Text.h"

namespace client {
namespace {

using Text = Strict<std::string>;
using Int = Strict<int>;

void Include(const std::string& names, bool force) {
    for (const std::string& name : engine::Split(names, '|')) TarvoLua::instance().IncludeLua(name, force);
}

}  // namespace

const HostTable ScriptRunning = {
    "EngineFunction",
    OnError::Raise,
    {
        // EngineFunction.IncludeLua("Logic/Bag|Logic/Shop"): runs these scripts
        {"IncludeLua", {.count = 1}, [](Text names) { Include(names, false); }},
        // EngineFunction.ForceIncludeLua("Logic/Bag|Logic/Shop"): the same as IncludeLua
        {"ForceIncludeLua", {.count = 1}, [](Text names) { Include(names, true); }},
        // EngineFunction.DoString(script)
        {"DoString",
         {.count = 1},
         [](HostCall& call, std::string script) {
             if (!script.empty()) call.Owner().DoString(script, "DoString");
         }},
        // EngineFunction.CreateTrigger(seconds, "", functionName, id): calls functionName(id) after that time
        {"CreateTrigger",
         {.count = 4},
         [](HostCall& call, Int seconds, Text, Text functionName, Int id) {
             const auto ring = [owner = call.Owner().Generation(), name = functionName.value, id = id.value] {
                 const LuaState* scripts = LuaManager::State();
                 // The game may have begun anew, with scripts that know nothing of this trigger.
                 if (scripts && scripts->Generation() == owner) TarvoLua::instance().CallLua(name, id);
             };
             TimeInstance::instance().RegisterTimedEvent(std::chrono::duration<double>(seconds), ring);
         }},
    },
    /*isLiteral=*/true};

}  // namespace client
