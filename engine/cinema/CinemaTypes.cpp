/*
 * Makes the camera and timeline types known to the registry that it is given, in one call.
 */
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

// Each nested type stands before the class that holds it, as CameraList::Entry before CameraList,
// and base classes such as Track come before the types derived from them. Keep to this order when
// adding one. Nested types are given a name that includes their class; the others are added
// without one.
void RegisterCinemaTypes(Types& types) {
    types.Add<CameraBlend::Style>("CameraBlend.Style");
    types.Add<CameraBlend>();
    types.Add<CustomCameraBlend>();
    types.Add<ViewSource>();
    types.Add<VirtualCamera::Body>("VirtualCamera.Body");
    types.Add<VirtualCamera>();
    types.Add<CameraList::Entry>("CameraList.Entry");
    types.Add<CameraList>();
    types.Add<CameraPath::Unit>("CameraPath.Unit");
    types.Add<CameraPath>();
    types.Add<CameraCart>();
    types.Add<CameraShaker>();
    types.Add<CameraBrain>();
    types.Add<Director>();
    types.Add<Track>();
    types.Add<TrackClip>();
    types.Add<ActivationTrack>();
    types.Add<ActivationClip>();
    types.Add<AnimationTrack>();
    types.Add<AnimationTrackClip>();
    types.Add<AudioTrack>();
    types.Add<AudioTrackClip>();
    types.Add<CameraTrack>();
    types.Add<CameraShot>();
}

}  // namespace engine
