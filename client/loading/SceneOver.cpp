#include "client/loading/SceneOver.h"

#include "client/core/EventSystem.h"
#include "client/core/Game.h"
#include "client/core/Logger.h"
#include "client/loading/LoadingLogic.h"
#include "client/lua/LuaCall.h"
#include "client/scenes/GameLogic.h"
#include "client/story/CutScene.h"
#include "client/story/TimelineMgr.h"
#include "engine/run/Routine.h"

namespace client {
namespace {

engine::Routine CreateSceneOver(std::int32_t scene) {
    Logger::Debug("GameLogic CreateSceneOver");
    // No scene, -1, has all bits set in the event too.
    EventSystem::Instance().PushEventExt(EventID::Event_SceneLoadOver, static_cast<std::uint64_t>(std::int64_t{scene}));
    co_await engine::EndOfFrame();
    LuaCall::Do(LuaFunc::CreateSceneOver, scene);
    if (const auto played = TimelineMgr::Shown()) played->BindSceneObj();
}

void OnSceneSet(std::int32_t scene) {
    // The scenes may be gone again by then, and the whole game too.
    const auto tell = [game = Game::Instance, scene] {
        if (game) engine::Start(game, CreateSceneOver(scene));
    };
    if (LoadingLogic::Instance)
        LoadingLogic::Instance->FightResourcePreLoad(tell);
    else
        tell();
}

}  // namespace

void ConnectLoading() {
    static constexpr int key = 0;
    GameLogic::onLoadOver.Add(&key, OnSceneSet);
}

}  // namespace client
