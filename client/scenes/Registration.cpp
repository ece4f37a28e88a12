/*
 * Adds the scene component to the engine's types and hands both tables of scene functions to the
 * Lua binder.
 */
#include "client/scenes/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/scenes/GameLogic.h"
#include "client/scenes/ScriptFunctions.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace client {

void RegisterScenes(engine::Types& types) {
    types.Add<GameLogic>();
    LuaBinder::Provide(SceneFunction);
    LuaBinder::Provide(SceneCameraFunction);
}

}  // namespace client
