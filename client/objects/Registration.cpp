#include "client/objects/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/objects/AnimatorIK.h"
#include "client/objects/LookAtController.h"
#include "client/objects/MainSceceModelBind.h"
#include "client/objects/RoleFightEffect.h"
#include "client/objects/ScriptFunctions.h"
#include "client/objects/SkinMeshRenderBind.h"
#include "client/objects/StateHooks.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace client {

void RegisterObjects(engine::Types& types) {
    types.Add<AnimatorIK>("AnimatorIK");
    types.Add<LookAtController>("LookAtController");
    types.Add<LookAtLogic>("LookAtLogic");
    types.Add<SkinMeshRenderBindType>("SkinMeshRenderBindType");
    types.Add<SkinMeshRenderBindBase>("SkinMeshRenderBindBase");
    types.Add<SkinMeshRenderBind>("SkinMeshRenderBind");
    types.Add<RoleFightEffect>("RoleFightEffect");
    types.Add<MainSceceModelBind>("MainSceceModelBind");
    types.Add<OnPlayIdel>("OnPlayIdel");
    types.Add<AnimatorHeightChange>("AnimatorHeightChange");
    types.Add<AnimatorHeightChangeOver>("AnimatorHeightChangeOver");
    types.Add<AnimatorSpringBoneExtend>("AnimatorSpringBoneExtend");
    LuaBinder::Provide(CharacterFunction);
    LuaBinder::Provide(ObjectEffectFunctions);
    LuaBinder::Provide(ObjectFunctions);
}

}  // namespace client
