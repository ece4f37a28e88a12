/*
 * Passes component types to the engine's registry, then three tables of script functions to the
 * Lua binder, and keeps no state itself.
 */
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

// The tables are globals of other source files, so a call from a static initialiser could come
// before they are built.
void RegisterObjects(engine::Types& types) {
    types.Add<AnimatorIK>();
    types.Add<LookAtController>();
    types.Add<LookAtLogic>();
    types.Add<SkinMeshRenderBindType>();
    types.Add<SkinMeshRenderBindBase>();
    types.Add<SkinMeshRenderBind>();
    types.Add<RoleFightEffect>();
    types.Add<MainSceceModelBind>();
    types.Add<OnPlayIdel>();
    types.Add<AnimatorHeightChange>();
    types.Add<AnimatorHeightChangeOver>();
    types.Add<AnimatorSpringBoneExtend>();
    LuaBinder::Provide(CharacterFunction);
    LuaBinder::Provide(ObjectEffectFunctions);
    // Scripts know this table as EngineFunction; it raises errors, where CharacterFunction
    // swallows them.
    LuaBinder::Provide(ObjectFunctions);
}

}  // namespace client
