/*
 * Enters the loading code into the client: two object types, the EngineFunction rows, which
 * LuaBinder::Bind gives only to states bound afterwards, and the preloading that follows new
 * scenes.
 */
#include "client/loading/Registration.h"

#include "client/loading/LoadingLogic.h"
#include "client/loading/SceneOver.h"
#include "client/loading/ScriptFunctions.h"
#include "client/lua/LuaBinder.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

void RegisterLoading(engine::Types& types) {
    types.Add<CharacterShowcase>();
    types.Add<LoadingLogic>();
    LuaBinder::Provide(LoadingFunctions);
    ConnectLoading();
}

}  // namespace client
