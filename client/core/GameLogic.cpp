#include "client/core/GameLogic.h"

#include "client/core/EventSystem.h"
#include "client/core/Game.h"
#include "client/core/Logger.h"
#include "engine/object/Node.h"

namespace client {
namespace {

/// Runs on the root object, so that it survives the scene.
engine::Routine TellSceneOver() {
    Logger::Debug("GameLogic CreateSceneOver");
    const std::int32_t scene = Game::Links.sceneId ? Game::Links.sceneId() : -1;
    // No scene, -1, has all bits set in the event too.
    EventSystem::Instance().PushEventExt(EventID::Event_SceneLoadOver, static_cast<std::uint64_t>(std::int64_t{scene}));
    co_await engine::EndOfFrame();
    if (Game::Links.createSceneOver) Game::Links.createSceneOver(scene);
}

}  // namespace

void GameLogic::LoadOver() {
    Logger::Debug("GameLogic LoadOver");
    if (Game::Links.preloadFight)
        Game::Links.preloadFight(&GameLogic::CreateSceneOver);
    else
        CreateSceneOver();
}

void GameLogic::CreateSceneOver() {
    engine::Start(Game::Instance, TellSceneOver());
}

void GameLogic::UpdatePostion(glm::vec3 position, float direction) {
    GetNode().SetLocalPosition(position);
    GetNode().SetLocalEuler({0, direction, 0});
}

}  // namespace client
