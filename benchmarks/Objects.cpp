#include "benchmarks/Road.h"
#include "client/core/GameSetting.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaManager.h"
#include "client/objects/InitBaseData.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/objects/ScriptFunctions.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/vessa/Asset.h"
#include "engine/object/Template.h"
#include "engine/run/Loop.h"

using namespace client;

namespace {

constexpr int Count = 1000;

/// Every model is an empty node.
struct EmptyModels : MBundleManager {
    std::shared_ptr<vessa::Asset> LoadSync(std::string_view, Callback callback) override {
        const auto loaded = std::make_shared<vessa::Asset>();
        loaded->asset = std::make_shared<engine::Template>(std::make_unique<engine::Node>("Model"));
        callback(loaded->asset);
        return loaded;
    }
    void Unload(std::string_view) override {}
};

struct Part {
    virtual ~Part() = default;
    virtual void Update() { ++ticks; }
    int ticks = 0;
};

/// Protected as the functions of the host tables are, and nothing else.
int PushFive(lua_State* lua) {
    try {
        for (int i = 0; i < 5; ++i) lua_pushnumber(lua, i);
        return 5;
    } catch (...) {
        return 0;
    }
}

const Roads objects("objects", [] {
    engine::Loop loop;
    engine::NewNode("Settings")->Add<GameSetting>()->assetBundleMode = false;
    engine::NewNode("Bundles")->Add<EmptyModels>();
    const auto manager = engine::NewNode("Manager")->Add<LuaManager>();
    manager->InitLua();
    ObjManagerEx& all = ObjManagerEx::Instance();
    for (std::uint64_t id = 1; id <= Count; ++id)
        all.AddObj(std::make_shared<InitBaseData>(InitBaseData{.Type = OBJ::NPC, .ObjId = id, .ResPath = "Anna"}));

    std::vector<std::unique_ptr<Part>> parts;
    for (int i = 0; i < 3 * Count; ++i) parts.push_back(std::make_unique<Part>());
    Compare(
        "the tick of 1,000 resting objects", "3,000 plain virtual calls", [&] { all.Update(); },
        [&] {
            for (const auto& part : parts) part->Update();
        });

    lua_State* lua = manager->Lua()->Current();
    Register(*manager->Lua(), CharacterFunction);
    lua_register(lua, "PushFive", PushFive);
    manager->Lua()->DoString(R"(
        function Ours() local get = CharacterFunction.GetPosition for id = 1, 1000 do get(id) end end
        function Theirs() local get = PushFive for id = 1, 1000 do get(id) end end)",
                             "roads");
    const auto call = [&](const char* function) {
        lua_getglobal(lua, function);
        lua_call(lua, 0, 0);
    };
    Compare(
        "CharacterFunction.GetPosition", "a bare protected function that pushes five values", [&] { call("Ours"); },
        [&] { call("Theirs"); });
    all.RemoveEverything();
});

}  // namespace
