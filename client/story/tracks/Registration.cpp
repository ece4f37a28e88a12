#include "client/story/tracks/Registration.h"

#include "client/story/tracks/MaterialTracks.h"
#include "client/story/tracks/SceneTracks.h"
#include "client/story/tracks/VolumeTracks.h"
#include "engine/object/Types.h"

namespace client {
namespace {

template <class Track, class Clip>
void Add(engine::Types& types, const std::string& family) {
    types.Add<typename Clip::Behaviour>(family + "Behaviour");
    types.Add<Clip>(family + "Clip");
    types.Add<Track>(family + "Track");
}

}  // namespace

void RegisterStoryTracks(engine::Types& types) {
    using namespace TarvoTimeline;
    types.Add<ShaderParam>("ShaderParam");
    types.Add<ShaderPropertyType>("ShaderPropertyType");
    Add<CardShaderParamTrack, CardShaderParamClip>(types, "CardShaderParam");
    Add<TL_MaterialColorTrack, TL_MaterialColorClip>(types, "TL_MaterialColor");
    Add<TL_MaterialPropertyTrack, TL_MaterialPropertyClip>(types, "TL_MaterialProperty");
    Add<TL_ACESTrack, TL_ACESClip>(types, "TL_ACES");
    Add<TL_DOFTrack, TL_DOFClip>(types, "TL_DOF");
    Add<TL_RoleLightTrack, TL_RoleLightClip>(types, "TL_RoleLight");
    Add<TL_RoleShadowTrack, TL_RoleShadowClip>(types, "TL_RoleShadow");
    Add<TL_HideSceneTrack, TL_HideSceneClip>(types, "TL_HideScene");
    Add<TL_MemoryFormatTrack, TL_MemoryFormatClip>(types, "TL_MemoryFormat");
    Add<TL_AnimatorLayerWeightTrack, TL_AnimatorLayerWeightClip>(types, "TL_AnimatorLayerWeight");
}

}  // namespace client
