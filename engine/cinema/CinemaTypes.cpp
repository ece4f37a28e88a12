#include "engine/cinema/CinemaTypes.h"

#include "engine/audio/AudioClip.h"
#include "engine/cinema/ActivationTrack.h"
#include "engine/cinema/AnimationTrack.h"
#include "engine/cinema/AudioTrack.h"
#include "engine/cinema/CameraBrain.h"
#include "engine/cinema/CameraCart.h"
#include "engine/cinema/CameraList.h"
#include "engine/cinema/CameraShaker.h"
#include "engine/cinema/CameraTrack.h"
#include "engine/cinema/Director.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace engine {

void RegisterCinemaTypes(Types& types) {
    types.Add<CameraBlend::Style>("CameraBlend.Style");
    types.Add<CameraBlend>("CameraBlend");
    types.Add<CustomCameraBlend>("CustomCameraBlend");
    types.Add<ViewSource>("ViewSource");
    types.Add<VirtualCamera::Body>("VirtualCamera.Body");
    types.Add<VirtualCamera>("VirtualCamera");
    types.Add<CameraList::Entry>("CameraList.Entry");
    types.Add<CameraList>("CameraList");
    types.Add<CameraPath::Unit>("CameraPath.Unit");
    types.Add<CameraPath>("CameraPath");
    types.Add<CameraCart>("CameraCart");
    types.Add<CameraShaker>("CameraShaker");
    types.Add<CameraBrain>("CameraBrain");
    types.Add<Director>("Director");
    types.Add<Track>("Track");
    types.Add<TrackClip>("TrackClip");
    types.Add<ActivationTrack>("ActivationTrack");
    types.Add<ActivationClip>("ActivationClip");
    types.Add<AnimationTrack>("AnimationTrack");
    types.Add<AnimationTrackClip>("AnimationTrackClip");
    types.Add<AudioTrack>("AudioTrack");
    types.Add<AudioTrackClip>("AudioTrackClip");
    types.Add<CameraTrack>("CameraTrack");
    types.Add<CameraShot>("CameraShot");
}

}  // namespace engine
