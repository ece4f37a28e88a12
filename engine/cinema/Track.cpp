#include "engine/cinema/Track.h"

#include "engine/base/Log.h"
#include "engine/object/Node.h"

namespace engine {

std::vector<Ref<TrackClip>> Track::Clips() const {
    return GetNode().GetAll<TrackClip>();
}

void Track::Bind(Ref<Node> node) {
    mBound = node;
    ++sChanges;
}

void Track::SetMuted(bool muted) {
    mMuted = muted;
    ++sChanges;
}

void Track::OnCreate() {
    // Tracks of a director stand below an inactive node, and never come here.
    LogError(Description() + ": a track stands below the inactive node that its director names");
}

}  // namespace engine
