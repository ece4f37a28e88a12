/*
 * Adds the render components, along with enums and structs that they hold, to the type registry in
 * one call, and then hands the effect functions to Lua. Describing a class in its header does not
 * add it: a new component needs a line here as well.
 */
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

// Add gets the type and no separate name, so renaming a class may also change the name by which
// content has to call it.
void RegisterRender(engine::Types& types) {
    types.Add<DualBoxBlurData>();
    types.Add<CameraStackData>();
    types.Add<CameraStackManager>();
    types.Add<GalleryPanel>();
    types.Add<CaptureBase>();
    types.Add<ScreenCaptureEffect>();
    types.Add<ShadowBox>();
    types.Add<TarvoScene>();
    types.Add<TerrainDetailCellManager>();
    types.Add<SetTerrainLightmapUV>();
    types.Add<ShaderVariantCollection>();
    types.Add<Shaders>();
    // PlanarReflect has a described member of type PlanarReflectionSettings, which in turn holds
    // the enum. Each is added as a type of its own, the innermost first.
    types.Add<ResolutionMulltiplier>();
    types.Add<PlanarReflectionSettings>();
    types.Add<PlanarReflect>();
    // The base class of MirrorWater, which adds two lists to it; the base goes in ahead of the
    // derived class.
    types.Add<MirrorSettings>();
    types.Add<EFMirror>();
    types.Add<MirrorWater>();
    types.Add<Shadow>();
    // This one and CombineMesh have neither fields nor behaviour, and are here because scenes name
    // them.
    types.Add<GameQualityScene>();
    types.Add<CombineMesh>();
    types.Add<UICameraPost>();
    types.Add<RoleLight>();
    types.Add<UIRoleLight>();
    types.Add<RoleSelfShadow>();
    types.Add<AmbientColor>();
    types.Add<Fog>();
    types.Add<SceneExposure>();
    types.Add<EffectDelay>();
    types.Add<UVAnimation>();
    types.Add<EffectLife>();
    types.Add<UVColorAnimation>();
    types.Add<TextureUvUpdate>();
    types.Add<RenderMaterilAnimate>();
    types.Add<ParticleShapeCurve>();
    types.Add<Vortex>();
    types.Add<ChangeRenderQueue>();
    types.Add<ChangeRenderLayermask>();
    types.Add<ChangeRenderQueueEx>();
    types.Add<SpriteEffect>();
    types.Add<PlaneEffect>();
    types.Add<MeshEffect>();
    types.Add<BlobShadow>();
    types.Add<WindManager>();
    // These belong together: the manager lists RibbonBoneData, each of which lists the spring
    // bones of one chain, and it makes its colliders from RibbonBoneColliderData.
    types.Add<Ribbon::SpringColliderExtend>();
    types.Add<Ribbon::SpringBoneExtend>();
    types.Add<Ribbon::RibbonBoneData>();
    types.Add<Ribbon::RibbonBoneColliderData>();
    types.Add<Ribbon::SpringManagerExtend>();
    LuaBinder::Provide(EffectFunctions);
}

}  // namespace client
