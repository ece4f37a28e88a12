/*
 * Registers the behaviours, clips and tracks of cut-scenes with engine::Types. RegisterStoryTracks
 * hands each family that has all three parts to Add, which forms their names from one prefix, and
 * registers the remaining types singly.
 */
#include "client/story/tracks/Registration.h"

#include "client/story/tracks/ActorTracks.h"
#include "client/story/tracks/MaterialTracks.h"
#include "client/story/tracks/SceneTracks.h"
#include "client/story/tracks/ScriptTracks.h"
#include "client/story/tracks/VolumeTracks.h"
#include "engine/object/Types.h"

namespace client {
namespace {

// For the family TL_DOF this registers TL_DOFBehaviour, TL_DOFClip and TL_DOFTrack. The behaviour
// is found through the clip's Behaviour alias, so a clip class must have one. The compiler does
// not compare the text with the C++ names: renaming a class or alias leaves its registered name as
// it was.
template <class Track, class Clip>
void Add(engine::Types& types, const std::string& family) {
    types.Add<typename Clip::Behaviour>(family + "Behaviour");
    types.Add<Clip>(family + "Clip");
    types.Add<Track>(family + "Track");
}

}  // namespace

void RegisterStoryTracks(engine::Types& types) {
    using namespace TarvoTimeline;
    // Neither a clip nor a track, but the type of a field in CardShaderParamBehaviour, as the next
    // one is in TL_MaterialPropertyBehaviour.
    types.Add<ShaderParam>();
    types.Add<ShaderPropertyType>();
    Add<CardShaderParamTrack, CardShaderParamClip>(types, "CardShaderParam");
    Add<TL_MaterialColorTrack, TL_MaterialColorClip>(types, "TL_MaterialColor");
    Add<TL_MaterialPropertyTrack, TL_MaterialPropertyClip>(types, "TL_MaterialProperty");
    Add<TL_ACESTrack, TL_ACESClip>(types, "TL_ACES");
    Add<TL_DOFTrack, TL_DOFClip>(types, "TL_DOF");
    Add<TL_RoleLightTrack, TL_RoleLightClip>(types, "TL_RoleLight");
    Add<TL_RoleShadowTrack, TL_RoleShadowClip>(types, "TL_RoleShadow");
    // TL_SkyBoxClip is a class of its own and no ClipOf, but it fits Add because it names its
    // Behaviour too.
    Add<TL_SkyBoxTrack, TL_SkyBoxClip>(types, "TL_SkyBox");
    Add<TL_HideSceneTrack, TL_HideSceneClip>(types, "TL_HideScene");
    Add<TL_MemoryFormatTrack, TL_MemoryFormatClip>(types, "TL_MemoryFormat");
    Add<TL_AnimatorLayerWeightTrack, TL_AnimatorLayerWeightClip>(types, "TL_AnimatorLayerWeight");

    Add<TL_AnimatorControllorTrack, TL_AnimatorControllorClip>(types, "TL_AnimatorControllor");
    Add<TL_AnimatorIKTrack, TL_AnimatorIKClip>(types, "TL_AnimatorIK");
    Add<TL_AnyLayerControllorTrack, TL_AnyLayerControllorClip>(types, "TL_AnyLayerControllor");
    Add<TL_FaceControllorTrack, TL_FaceControllorClip>(types, "TL_FaceControllor");
    Add<TL_HideObjTrack, TL_HideObjClip>(types, "TL_HideObj");
    Add<ControllorOtherPlayableTrack, ControllorOtherPlayableClip>(types, "ControllorOtherPlayable");
    // These two end in Playable and Shot and are registered without a track, so they cannot go
    // through Add.
    types.Add<TimelineLuaFuncPlayable>();
    types.Add<TimelineLuaFuncShot>("TimelineLuaFuncShot");
    Add<TL_SpecialTextureTrack, TL_SpecialTextureClip>(types, "TL_SpecialTexture");
    Add<TimeDilationTrack, TimeDilationClip>(types, "TimeDilation");
    Add<TL_AudioLoopTrack, TL_AudioLoopClip>(types, "TL_AudioLoop");
    Add<TL_OperationAudioDirectorTrack, TL_OperationAudioDirectorClip>(types, "TL_OperationAudioDirector");
}

}  // namespace client
