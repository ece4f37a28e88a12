/*
 * Measures two costs of game objects: the tick of 1,000 of them at rest, and asking for a position
 * from a script. Both use the objects held by the shared ObjManagerEx, which get empty nodes as
 * models so that no files are needed. The bare counterparts are a list of small virtual objects
 * and a hand-written Lua function.
 */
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
    // Ignores the name and makes a new template for every call. The callback has run by the time
    // the asset is returned.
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
/// Some of its parts may be missing.
struct Plain {
    std::shared_ptr<Part> parts[3] = {std::make_shared<Part>(), std::make_shared<Part>(), std::make_shared<Part>()};
};

/// Protected as the functions of the host tables are, with the same results.
int PushPlace(lua_State* lua) {
    // No C++ exception may leave through Lua's own frames, so each one ends here as a call without
    // results. On success there are five: true, then x and z of the position and of the direction.
    try {
        const auto object = ObjManagerEx::Instance().GetObj(static_cast<std::uint64_t>(lua_tonumber(lua, 1)));
        if (!object) return 0;
        const glm::vec3 position = object->GetPosition(), forward = object->Direction();
        lua_pushboolean(lua, true);
        for (const float number : {position.x, position.z, forward.x, forward.z}) lua_pushnumber(lua, number);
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
    // The ids run from 1 to Count, and the scripts below spell out the same 1,000, so the two must
    // change together.
    for (std::uint64_t id = 1; id <= Count; ++id)
        all.AddObj(std::make_shared<InitBaseData>(InitBaseData{.Type = OBJ::NPC, .ObjId = id, .ResPath = "Anna"}));

    std::vector<std::shared_ptr<Plain>> plain;
    for (int i = 0; i < Count; ++i) plain.push_back(std::make_shared<Plain>());
    Compare(
        "the tick of 1,000 resting objects", "3,000 virtual calls, guarded object by object", [&] { all.Update(); },
        [&] {
            for (const auto& object : plain) {
                // One guard for each object: an exception skips its remaining parts but not the
                // other objects.
                try {
                    for (const auto& part : object->parts)
                        if (part) part->Update();
                } catch (...) {
                }
            }
        });

    lua_State* lua = manager->Lua()->Current();
    Register(*manager->Lua(), CharacterFunction);
    lua_register(lua, "PushPlace", PushPlace);
    // Each script looks its function up once, so the loop measures the calls rather than table
    // lookups.
    manager->Lua()->DoString(R"(
        function Ours() local get = CharacterFunction.GetPosition for id = 1, 1000 do get(id) end end
        function Theirs() local get = PushPlace for id = 1, 1000 do get(id) end end)",
                             "roads");
    const auto call = [&](const char* function) {
        lua_getglobal(lua, function);
        lua_call(lua, 0, 0);
    };
    Compare(
        "CharacterFunction.GetPosition", "a bare protected function that finds the object and pushes the same",
        [&] { call("Ours"); }, [&] { call("Theirs"); });
    // The object manager is a shared instance, so its objects would otherwise outlast this group.
    all.RemoveEverything();
});

}  // namespace
