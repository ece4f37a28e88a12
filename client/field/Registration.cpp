/*
 * Makes the components of the fight field known to the engine's type table and hands two script
 * functions to LuaBinder. Nothing gathers the types by itself, so a component that is to be in the
 * table needs its own line in RegisterField.
 */
#include "client/field/Registration.h"

#include "client/field/ArrowRenderer.h"
#include "client/field/FightCellShadow.h"
#include "client/field/RoundFightCamera.h"
#include "client/field/RoundFightCamera_N.h"
#include "client/field/ScriptFunctions.h"
#include "client/field/SplitScreenCameraMgr.h"
#include "client/field/VirCamDollyCart.h"
#include "client/field/VirCamManager.h"
#include "client/lua/LuaBinder.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Volume.h"

namespace client {

void RegisterField(engine::Types& types) {
    types.Add<FightCellShadow>();
    types.Add<IgnoreClickFightUI>();
    types.Add<ArrowRenderer>();
    types.Add<SkillArrowAnim>();
    types.Add<RoundFightCamera>();
    types.Add<RoundFightCamera_N>();
    types.Add<SplitScreenCameraMgr>();
    types.Add<VirCamManager>();
    types.Add<VirCamActiveDollyCart>();
    types.Add<VirCamDollyCartOver>();
    // These are functions and not component types, so they go to the binder through a static call
    // and leave the table untouched.
    LuaBinder::Provide(FightCameraFunction);
    LuaBinder::Provide(FightFieldFunction);
}

}  // namespace client
