/*
 * Follows the end of a scene load from GameLogic to a native listener and to a Lua function, even
 * when the scene object is destroyed straight after.
 */
#include "client/loading/SceneOver.h"

#include "client/core/EventSystem.h"
#include "client/lua/LuaCall.h"
#include "client/lua/LuaManager.h"
#include "client/scenes/GameLogic.h"
#include "engine/base/Log.h"
#include "engine/run/Loop.h"
#include "tests/client/core/PlainGame.h"

#include <gmock/gmock.h>

using namespace client;

namespace {

TEST(SceneOver, ScriptsHearOfASetEvenWhenItGoesAtOnce) {
    engine::SetLogToConsole(false);
    engine::Loop loop;
    ConnectLoading();
    const auto logic = engine::NewNode("Scene")->Add<GameLogic>();
    logic->LoadOver();  // nobody to tell

    const auto scripts = engine::NewNode("Game")->Add<PlainGame>()->managerObj->Add<LuaManager>();
    scripts->InitLua();
    // The ids are strung together, so a second call would show as -1-1.
    scripts->Lua()->DoString("function CreateSceneOver(id) heard = (heard or '') .. id end", "test");
    LuaCall::Init();
    std::uint64_t told = 0;
    const int key = 0;
    EventSystem::Instance().RegEventExt(EventID::Event_SceneLoadOver, &key, [&](std::uint64_t id) { told = id; });
    logic->LoadOver();
    engine::DestroyNow(logic);
    // The listener sees all 64 bits set, which is -1 when read as signed, the form in which the
    // script gets it.
    EXPECT_EQ(told, ~std::uint64_t{0});
    loop.Step();
    scripts->Lua()->DoString("assert(heard == '-1')", "test");
    EventSystem::DestroyInstance();
}

}  // namespace
