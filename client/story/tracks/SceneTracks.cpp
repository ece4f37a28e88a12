/*
 * Drives the sky, the look of memories and the layer weights of an animator from the clips of a
 * cut-scene. Where there is something to bring back, OnPlay notes it; OnProcess applies the clips
 * by their weights, and OnStop undoes the change. The sky and hide-scene mixers write the same
 * OverlaySkyboxAlpha, so where both run, the later call counts.
 */
#include "client/story/tracks/SceneTracks.h"

#include "client/render/CameraStackManager.h"
#include "client/story/TimelineMgr.h"
#include "engine/animate/Animator.h"
#include "engine/object/Node.h"
#include "engine/render/Renderer.h"

namespace client::TarvoTimeline {

using engine::Director;
using engine::MixerInput;
using engine::Node;
using engine::Ref;

namespace {

// Does nothing while there is no camera stack, so the mixers need not check for one.
void CoverScene(float alpha) {
    if (CameraStackManager::Instance) CameraStackManager::Instance->OverlaySkyboxAlpha = alpha;
}

void SetMemoryFormat(bool on) {
    if (CameraStackManager::Instance) CameraStackManager::Instance->SetMemoryFormatEnable(on);
}

}  // namespace

bool TL_SkyBoxMixerBehaviour::Fits(Ref<Node> node) {
    return node && node->Get<engine::MeshRenderer>();
}

void TL_SkyBoxMixerBehaviour::OnPlay(Director&, Ref<Node> bound) {
    SkyBox = bound ? bound->Get<engine::MeshRenderer>() : nullptr;
    if (!SkyBox) return;
    // OnProcess changes the enabled state, the material and the block, so all three are noted
    // before its first call.
    mWasEnabled = SkyBox->Enabled();
    mMaterial = SkyBox->SharedMaterial();
    mBlock = SkyBox->Block();
}

void TL_SkyBoxMixerBehaviour::OnProcess(Director&, Ref<Node>, std::span<const MixerInput> clips) {
    if (!SkyBox) return;
    SkyBox->SetEnabled(true);
    engine::Color color{0, 0, 0, 0};
    float exposure = 0;
    std::string name;
    ForEach<TL_SkyBoxBehaviour>(clips, [&](const TL_SkyBoxBehaviour& clip, float weight) {
        color = AddWeighted(color, clip.color, weight);
        exposure += weight * clip.Exposure;
        // Materials do not blend: the last clip with weight names the one to show, even if its
        // name is empty and an earlier clip had one.
        if (weight > 0) name = clip.MaterialName();
    });
    const auto shown = SkyBox->SharedMaterial();
    const auto scene = TimelineMgr::Shown();
    // The scene is asked for a material only when another one is shown, not on each frame. If it
    // has none of that name, the sky keeps its present one.
    if (scene && !name.empty() && (!shown || shown->AssetName() != name))
        if (const auto material = scene->GetMaterial(name)) SkyBox->SetSharedMaterial(material);
    SkyBox->Block().SetColor("_Tint", color);
    SkyBox->Block().SetFloat("_Exposure", exposure);
    // The summed alpha is also the cover: a lone clip of alpha 1 at weight 0.5 covers half.
    CoverScene(color.a);
}

void TL_SkyBoxMixerBehaviour::OnStop() {
    // Comes before the check, so the cover goes away even without a sky to restore.
    CoverScene(0);
    if (!SkyBox) return;
    SkyBox->SetEnabled(mWasEnabled);
    SkyBox->SetSharedMaterial(mMaterial);
    SkyBox->Block() = mBlock;
}

void TL_HideSceneMixerBehaviour::OnProcess(Director&, Ref<Node>, std::span<const MixerInput> clips) {
    // There is no fade: any weight above 0 covers the scene fully.
    CoverScene(std::ranges::any_of(clips, [](const MixerInput& clip) { return clip.weight > 0; }) ? 1 : 0);
}

void TL_HideSceneMixerBehaviour::OnStop() {
    CoverScene(0);
}

void TL_MemoryFormatMixerBehaviour::OnProcess(Director&, Ref<Node>, std::span<const MixerInput> clips) {
    ForEach<TL_MemoryFormatBehaviour>(clips, [](const TL_MemoryFormatBehaviour& clip, float weight) {
        // Clips that are still blending are passed over. With no clip at full weight nothing is
        // called, so the last state holds until another clip reaches 1 or OnStop switches it off.
        if (weight == 1) SetMemoryFormat(clip.state);
    });
}

void TL_MemoryFormatMixerBehaviour::OnStop() {
    SetMemoryFormat(false);
}

bool TL_AnimatorLayerWeightMixerBehaviour::Fits(Ref<Node> node) {
    return node && node->Get<engine::Animator>();
}

void TL_AnimatorLayerWeightMixerBehaviour::OnPlay(Director&, Ref<Node> bound) {
    mAnimator = bound ? bound->Get<engine::Animator>() : nullptr;
    mWeightsBefore.clear();
}

void TL_AnimatorLayerWeightMixerBehaviour::OnProcess(Director&, Ref<Node>, std::span<const MixerInput> clips) {
    if (!mAnimator) return;
    std::string name;
    float sum = 0;
    ForEach<TL_AnimatorLayerWeightBehaviour>(clips, [&](const TL_AnimatorLayerWeightBehaviour& clip, float weight) {
        if (weight > 0) name = clip.LayerName;
        sum += weight * clip.weight;
    });
    const int layer = mAnimator->LayerIndex(name);
    // The exchange stores the name and yields the previous one, so a missing layer is logged once
    // and not on each frame.
    if (layer < 0 && !name.empty() && name != std::exchange(mMissing, name))
        Logger::Error("{0}: its controller has no layer {1}", mAnimator->Description(), name);
    // Below 0 the layer is missing, and 0 is the first layer, which is left alone.
    if (layer <= 0) return;
    // Must come before the new weight is set. try_emplace keeps the first entry: if a layer
    // weighed 0.2 and is set to 0.7, the next frame reads 0.7 but the map still holds 0.2 for
    // OnStop.
    mWeightsBefore.try_emplace(layer, mAnimator->LayerWeight(layer));
    mAnimator->SetLayerWeight(layer, sum);
}

void TL_AnimatorLayerWeightMixerBehaviour::OnStop() {
    if (!mAnimator) return;
    for (const auto& [layer, weight] : mWeightsBefore) mAnimator->SetLayerWeight(layer, weight);
}

}  // namespace client::TarvoTimeline
