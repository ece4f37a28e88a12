#include "client/render/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/render/CameraStackData.h"
#include "client/render/CameraStackManager.h"
#include "client/render/ChangeRenderQueue.h"
#include "client/render/EffectDelay.h"
#include "client/render/MaterialAnimations.h"
#include "client/render/ParticleAnimations.h"
#include "client/render/ScreenCaptureEffect.h"
#include "client/render/ScriptFunctions.h"
#include "client/render/ShadowBox.h"
#include "client/render/VolumeComponents.h"
#include "engine/object/Types.h"
#include "engine/widget/Widget.h"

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
    types.Add<UVAnimation>("UVAnimation");
    types.Add<UVColorAnimation>("UVColorAnimation");
    types.Add<TextureUvUpdate>("TextureUvUpdate");
    types.Add<RenderMaterilAnimate>("RenderMaterilAnimate");
    types.Add<ParticleShapeCurve>("ParticleShapeCurve");
    types.Add<Vortex>("Vortex");
    types.Add<ChangeRenderQueue>("ChangeRenderQueue");
    types.Add<ChangeRenderLayermask>("ChangeRenderLayermask");
    types.Add<ChangeRenderQueueEx>("ChangeRenderQueueEx");
    LuaBinder::Provide(EffectFunctions);
}

}  // namespace client
