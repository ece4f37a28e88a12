/*
 * Connects the fight code to the engine: component types, the factory for fight players, the end
 * of a fight and the script functions.
 */
#include "client/fight/Registration.h"

#include "client/field/RoundFightCamera.h"
#include "client/fight/FightAction.h"
#include "client/fight/FightStates.h"
#include "client/fight/FightTextureShow.h"
#include "client/fight/ScriptFunctions.h"
#include "client/lua/LuaBinder.h"
#include "client/text/ExpressionHelper.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

void RegisterFight(engine::Types& types) {
    RegisterFightStates(types);
    types.Add<AnimatorEvent>();
    types.Add<FightTextureShow>();
    types.Add<FuncMgr>();
    types.Add<SplitScreenLogic>();
    // Callers of Make get a new FightAction for the owner without having to know that class.
    FightPlayer::Make = [](ObjBaseEx& owner, const std::string& skipStateName) {
        return std::make_shared<FightAction>(owner, skipStateName);
    };
    // The flag's address is the key of this handler. CacheSkillDesModifyParas sets the flag, and
    // this event clears it.
    RoundFightCamera::onClose.Add(&ExpressionHelper::IsInFight, [] { ExpressionHelper::IsInFight = false; });
    LuaBinder::Provide(FightFunction);
}

}  // namespace client
