#include "client/render/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/render/BlobShadow.h"
#include "client/render/CameraStackData.h"
#include "client/render/CameraStackManager.h"
#include "client/render/ChangeRenderQueue.h"
#include "client/render/EffectDelay.h"
#include "client/render/GalleryPanel.h"
#include "client/render/MaterialAnimations.h"
#include "client/render/ParticleAnimations.h"
#include "client/render/PlanarReflect.h"
#include "client/render/SceneMarkers.h"
#include "client/render/ScreenCaptureEffect.h"
#include "client/render/ScriptFunctions.h"
#include "client/render/ShaderDefine.h"
#include "client/render/ShadowBox.h"
#include "client/render/SpringBones.h"
#include "client/render/SpriteEffects.h"
#include "client/render/TarvoScene.h"
#include "client/render/TerrainDetails.h"
#include "client/render/UICameraPost.h"
#include "client/render/VolumeComponents.h"
#include "client/render/WindManager.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetAtlas.h"

namespace client {

void RegisterRender(engine::Types& types) {
    types.Add<DualBoxBlurData>("DualBoxBlurData");
    types.Add<CameraStackData>("CameraStackData");
    types.Add<CameraStackManager>("CameraStackManager");
    types.Add<GalleryPanel>("GalleryPanel");
    types.Add<CaptureBase>("CaptureBase");
    types.Add<ScreenCaptureEffect>("ScreenCaptureEffect");
    types.Add<ShadowBox>("ShadowBox");
    types.Add<TarvoScene>("TarvoScene");
    types.Add<TerrainDetailCellManager>("TerrainDetailCellManager");
    types.Add<SetTerrainLightmapUV>("SetTerrainLightmapUV");
    types.Add<ShaderVariantCollection>("ShaderVariantCollection");
    types.Add<Shaders>("Shaders");
    types.Add<ResolutionMulltiplier>("ResolutionMulltiplier");
    types.Add<PlanarReflectionSettings>("PlanarReflectionSettings");
    types.Add<PlanarReflect>("PlanarReflect");
    types.Add<MirrorSettings>("MirrorSettings");
    types.Add<EFMirror>("EFMirror");
    types.Add<MirrorWater>("MirrorWater");
    types.Add<Shadow>("Shadow");
    types.Add<GameQualityScene>("GameQualityScene");
    types.Add<CombineMesh>("CombineMesh");
    types.Add<UICameraPost>("UICameraPost");
    types.Add<RoleLight>("RoleLight");
    types.Add<UIRoleLight>("UIRoleLight");
    types.Add<RoleSelfShadow>("RoleSelfShadow");
    types.Add<AmbientColor>("AmbientColor");
    types.Add<Fog>("Fog");
    types.Add<SceneExposure>("SceneExposure");
    types.Add<EffectDelay>("EffectDelay");
    types.Add<UVAnimation>("UVAnimation");
    types.Add<EffectLife>("EffectLife");
    types.Add<UVColorAnimation>("UVColorAnimation");
    types.Add<TextureUvUpdate>("TextureUvUpdate");
    types.Add<RenderMaterilAnimate>("RenderMaterilAnimate");
    types.Add<ParticleShapeCurve>("ParticleShapeCurve");
    types.Add<Vortex>("Vortex");
    types.Add<ChangeRenderQueue>("ChangeRenderQueue");
    types.Add<ChangeRenderLayermask>("ChangeRenderLayermask");
    types.Add<ChangeRenderQueueEx>("ChangeRenderQueueEx");
    types.Add<SpriteEffect>("SpriteEffect");
    types.Add<PlaneEffect>("PlaneEffect");
    types.Add<MeshEffect>("MeshEffect");
    types.Add<BlobShadow>("BlobShadow");
    types.Add<WindManager>("WindManager");
    types.Add<Ribbon::SpringColliderExtend>("SpringColliderExtend");
    types.Add<Ribbon::SpringBoneExtend>("SpringBoneExtend");
    types.Add<Ribbon::RibbonBoneData>("RibbonBoneData");
    types.Add<Ribbon::RibbonBoneColliderData>("RibbonBoneColliderData");
    types.Add<Ribbon::SpringManagerExtend>("SpringManagerExtend");
    LuaBinder::Provide(EffectFunctions);
}

}  // namespace client
