/*
 * Enters the components of the summoning scene in the engine's list of types and hands the script
 * table CallCardFunction to LuaBinder, all in one call.
 */
#include "client/summon/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/summon/CallKnightLogic.h"
#include "client/summon/Draw.h"
#include "client/summon/NotifyCardClick.h"
#include "client/summon/ScriptFunctions.h"
#include "client/summon/TimelineController.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/render/Volume.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

void RegisterSummon(engine::Types& types) {
    // A new component of this folder needs its own line here.
    types.Add<CallKnightLogic>();
    types.Add<Draw>();
    types.Add<DrawShare>();
    types.Add<TimelineController>();
    types.Add<NotifyCardClick>();
    LuaBinder::Provide(CallCardFunction);
}

}  // namespace client
