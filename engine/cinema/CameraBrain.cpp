/*
 * Chooses the newest virtual camera for the real one's layers, blends to it from the last picture,
 * lays the shots of cut-scenes over that and writes the result to node and camera. UpdateNow does
 * this on each late hook or on demand; SwitchTo starts a blend when the choice has changed. mView
 * stays free of shots, so they leave no trace in later blends.
 */
#include "engine/cinema/CameraBrain.h"

#include <algorithm>

#include "engine/cinema/CameraShaker.h"
#include "engine/cinema/ViewSource.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/run/Clock.h"

namespace engine {

void CameraBrain::OnEnable() {
    // The source that showed before the brain was disabled goes on only if it is still the one to show.
    mCamera = GetNode().Get<Camera>();
    mShaker = GetNode().Get<CameraShaker>();
    // With the source cleared, the next UpdateNow goes through SwitchTo even if the newest source
    // is the one from before.
    if (!mCamera || ViewSource::Newest(mCamera->cullingMask) != mShown) mShown = nullptr;
}

void CameraBrain::UpdateNow() {
    if (!mCamera) mCamera = GetNode().Get<Camera>();
    if (!mCamera || !IsRunning()) return;
    const Ref<ViewSource> newest = ViewSource::Newest(mCamera->cullingMask);
    if (newest != mShown) SwitchTo(newest);
    if (newest) {
        mView = newest->View();
        const double passed = Time().game - mBlendStart;
        if (passed < mBlend.Length()) mView = Mix(mFrom, mView, mBlend.At(passed));
    }
    // Of what the shots leave free, the brain's own picture shows.
    float covered = newest ? 1 : 0;
    // One shot of weight 0.25 leaves the brain's picture 0.75.
    for (const Shot& shot : shots)
        if (shot.camera) covered = std::max(0.0f, covered - shot.weight);
    CameraView view = mView;
    for (const Shot& shot : shots) {
        if (!shot.camera || shot.weight <= 0) continue;
        covered += shot.weight;
        // Dividing by the sum so far gives each shot its own weight in the end. Two shots of 0.5
        // leave the brain nothing: the first is mixed in with 0.5 / 0.5 = 1, the second with 0.5 /
        // 1.
        view = Mix(view, shot.camera->View(), shot.weight / covered);
    }
    // With neither a source nor a shot that has weight, the camera keeps its place.
    if (covered > 0) Write(view);
}

bool CameraBrain::IsBlending() const {
    return mShown && Time().game - mBlendStart < mBlend.Length();
}

void CameraBrain::SwitchTo(Ref<ViewSource> source) {
    const std::string name = source ? source->GetNode().Name() : std::string();
    const auto custom = std::ranges::find_if(customBlends, [&](const auto& row) { return row.Fits(mShownName, name); });
    mBlend = custom == customBlends.end() ? defaultBlend : custom->blend;
    // The first one shows at once.
    if (mShown.Id() == 0) mBlend.style = CameraBlend::Style::Cut;
    mBlendStart = Time().game;
    // During a blend this is the half-mixed picture, so a new switch starts without a jump.
    mFrom = mView;
    mShown = source;
    mShaker = GetNode().Get<CameraShaker>();
    mShownName = name;
}

void CameraBrain::Write(const CameraView& view) const {
    Camera& camera = *mCamera;
    GetNode().SetPosition(view.position);
    GetNode().SetRotation(view.rotation);
    camera.fieldOfView = view.fieldOfView;
    camera.nearPlane = view.nearPlane;
    camera.farPlane = view.farPlane;
    if (mShaker) mShaker->Displace(camera);
}

}  // namespace engine
