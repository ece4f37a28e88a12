#include "client/render/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/render/CameraStackData.h"
#include "client/render/CameraStackManager.h"
#include "client/render/EffectDelay.h"
#include "client/render/ScreenCaptureEffect.h"
#include "client/render/ScriptFunctions.h"
#include "client/render/ShadowBox.h"
#include "client/render/VolumeComponents.h"
#include "engine/object/Types.h"

namespace client {

void RegisterRender(engine::Types& types) {
    types.Add<DualBoxBlurData>("DualBoxBlurData");
    types.Add<CameraStackData>("CameraStackData");
    types.Add<CameraStackManager>("CameraStackManager");
    types.Add<CaptureBase>("CaptureBase");
    types.Add<ScreenCaptureEffect>("ScreenCaptureEffect");
    types.Add<ShadowBox>("ShadowBox");
    types.Add<RoleLight>("RoleLight");
    types.Add<UIRoleLight>("UIRoleLight");
    types.Add<RoleSelfShadow>("RoleSelfShadow");
    types.Add<AmbientColor>("AmbientColor");
    types.Add<Fog>("Fog");
    types.Add<SceneExposure>("SceneExposure");
    types.Add<EffectDelay>("EffectDelay");
    LuaBinder::Provide(EffectFunctions);
}

}  // namespace client
