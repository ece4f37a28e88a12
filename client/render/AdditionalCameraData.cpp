/*
 * Gathers, for one frame, how many extra passes a camera needs, their settings, and where the blur
 * and the post effects go. Reset comes first; each model or blur added afterwards can only raise
 * the pass count and the two indices.
 */
#include "client/render/AdditionalCameraData.h"

#include <algorithm>

namespace client {

using engine::MostAdditionalForwards;

void AdditionalCameraData::Reset() {
    mForwardsNum = 0;
    for (AddForwardsSettings& settings : mSettings) settings.overrideCamera = settings.clearDepth = false;
    mInsertPostIndex = mFinalPostIndex = -1;
    ScreenMeshMaterial.reset();
}

void AdditionalCameraData::SetOverlaySkyboxAlpha(float alpha) {
    mHasOverlaySkybox = alpha > 0;
}

void AdditionalCameraData::AddCustomSetting(const ICustomForward& model) {
    // Layers count from 1 and passes from 0; a layer out of range is ignored.
    const int number = model.Layering();
    if (number < 1 || number > MostAdditionalForwards) return;
    const auto next = static_cast<std::size_t>(number);
    Grow(number + model.LayeringOffset());
    // Layer 2 fills pass 1 and also sets the depth clearing of pass 2. If a model of layer 3 is
    // added later, its own ClearDepth replaces that, so the order of adding matters.
    if (next < mSettings.size()) mSettings[next].clearDepth = model.ResetDepth();
    AddForwardsSettings& own = mSettings[next - 1];
    own.clearDepth = model.ClearDepth();
    own.overrideCamera = model.OverrideCamera(own);
    if (model.EnablePost()) mFinalPostIndex = std::max(mFinalPostIndex, number - 1);
}

void AdditionalCameraData::InsertBlur(const IInsertPost& blur) {
    const int number = blur.Layer();
    if (number < 1 || number > MostAdditionalForwards) return;
    mInsertPostIndex = std::max(mInsertPostIndex, number - 1);
    Grow(number + blur.LayeringOffset());
}

/// Never fewer than before.
void AdditionalCameraData::Grow(int count) {
    mForwardsNum = std::clamp(count, mForwardsNum, MostAdditionalForwards);
}

}  // namespace client
