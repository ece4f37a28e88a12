/*
 * Works out the view from the game time since the list was switched on, so the only thing kept
 * from frame to frame is that start time.
 */
#include "engine/cinema/CameraList.h"

#include <algorithm>
#include <utility>

#include "engine/cinema/VirtualCamera.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"

namespace engine {

CameraView CameraList::View() const {
    const Entry* before = nullptr;
    const Entry* now = nullptr;
    double start = 0;  // of the entry that shows now
    double next = 0;
    const double time = Time().game - mStart;
    for (const Entry& entry : entries) {
        if (!entry.camera) continue;
        if (now && time < next) break;
        before = std::exchange(now, &entry);
        start = next;
        // A first entry held for 2 s shows until 2. A second one with a 1 s blend and a 3 s hold
        // starts at 2 and ends at 6, so at 2.5 its blend is asked for 0.5.
        next += std::max(0.0f, entry.hold) + (before ? entry.blend.Length() : 0);
    }
    if (!now) return {GetNode().Position(), GetNode().Rotation()};
    const CameraView view = now->camera->View();
    const float share = before ? now->blend.At(time - start) : 1;
    return share < 1 ? Mix(before->camera->View(), view, share) : view;
}

void CameraList::OnEnable() {
    mStart = Time().game;
    ViewSource::OnEnable();
}

}  // namespace engine
