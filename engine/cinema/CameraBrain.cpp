#include "engine/cinema/CameraBrain.h"

#include <algorithm>

#include "engine/cinema/CameraShaker.h"
#include "engine/cinema/ViewSource.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/run/Loop.h"

namespace engine {

void CameraBrain::OnEnable() {
    // What it showed before it was disabled goes on only if it is still the one to show.
    const Ref<Camera> camera = GetNode().Get<Camera>();
    if (!camera || ViewSource::Newest(camera->cullingMask) != mShown) mShown = nullptr;
}

void CameraBrain::UpdateNow() {
    const Ref<Camera> camera = GetNode().Get<Camera>();
    if (!camera || !IsRunning()) return;
    const Ref<ViewSource> newest = ViewSource::Newest(camera->cullingMask);
    if (newest != mShown) SwitchTo(newest);
    if (!newest) return;
    mView = newest->View();
    if (IsBlending()) mView = Mix(mFrom, mView, mBlend.At(Time().game - mBlendStart));
    Write(*camera);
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
    mFrom = mView;
    mShown = source;
    mShownName = name;
}

void CameraBrain::Write(Camera& camera) const {
    GetNode().SetPosition(mView.position);
    GetNode().SetRotation(mView.rotation);
    camera.fieldOfView = mView.fieldOfView;
    camera.nearPlane = mView.nearPlane;
    camera.farPlane = mView.farPlane;
    if (const Ref<CameraShaker> shaker = GetNode().Get<CameraShaker>()) shaker->Displace(camera);
}

}  // namespace engine
