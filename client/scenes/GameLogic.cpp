/*
 * Tells listeners that a set of scenes stands, passing on the scene manager's current SceneId, and
 * places and turns the scene's root node.
 */
#include "client/scenes/GameLogic.h"

#include "client/core/Logger.h"
#include "client/core/TarvoSceneManager.h"
#include "engine/object/Node.h"

namespace client {

void GameLogic::LoadOver() {
    Logger::Debug("GameLogic LoadOver");
    onLoadOver(TarvoSceneManager::Instance().SceneId);
}

void GameLogic::UpdatePostion(glm::vec3 position, float direction) {
    GetNode().SetLocalPosition(position);
    GetNode().SetLocalEuler({0, direction, 0});
}

}  // namespace client
