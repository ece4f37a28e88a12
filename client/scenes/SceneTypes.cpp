/*
 * Registers GameLogic with the engine's types under that name, and gives LuaBinder a callback that
 * registers the SceneFunction table with a script state.
 */
#include "client/scenes/SceneTypes.h"

#include "client/lua/HostTable.h"
#include "client/lua/LuaBinder.h"
#include "client/scenes/GameLogic.h"
#include "client/scenes/SceneFunction.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace client {

void RegisterSceneTypes(engine::Types& types) {
    types.Add<GameLogic>("GameLogic");
}

void ConnectScenes() {
    LuaBinder::Provide("scenefunction", [](LuaState& scripts) { Register(scripts, SceneFunction); });
}

}  // namespace client
