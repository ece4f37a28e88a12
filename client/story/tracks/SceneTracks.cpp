#include "client/story/tracks/SceneTracks.h"

#include "client/render/CameraStackManager.h"
#include "engine/animate/Animator.h"
#include "engine/object/Node.h"

namespace client::TarvoTimeline {

using engine::Director;
using engine::MixerInput;
using engine::Node;
using engine::Ref;

namespace {

void CoverScene(float alpha) {
    if (CameraStackManager::Instance) CameraStackManager::Instance->OverlaySkyboxAlpha = alpha;
}

void SetMemoryFormat(bool on) {
    if (CameraStackManager::Instance) CameraStackManager::Instance->SetMemoryFormatEnable(on);
}

}  // namespace

void TL_HideSceneMixerBehaviour::OnProcess(Director&, Ref<Node>, std::span<const MixerInput> clips) {
    CoverScene(std::ranges::any_of(clips, [](const MixerInput& clip) { return clip.weight > 0; }) ? 1 : 0);
}

void TL_HideSceneMixerBehaviour::OnStop() {
    CoverScene(0);
}

void TL_MemoryFormatMixerBehaviour::OnProcess(Director&, Ref<Node>, std::span<const MixerInput> clips) {
    ForEach<TL_MemoryFormatBehaviour>(clips, [](const TL_MemoryFormatBehaviour& clip, float weight) {
        if (weight == 1) SetMemoryFormat(clip.state);
    });
}

void TL_MemoryFormatMixerBehaviour::OnStop() {
    SetMemoryFormat(false);
}

void TL_AnimatorLayerWeightMixerBehaviour::OnProcess(Director&, Ref<Node> bound, std::span<const MixerInput> clips) {
    const auto animator = bound ? bound->Get<engine::Animator>() : nullptr;
    if (!animator) return;
    std::string name;
    float sum = 0;
    ForEach<TL_AnimatorLayerWeightBehaviour>(clips, [&](const TL_AnimatorLayerWeightBehaviour& clip, float weight) {
        if (weight > 0) name = clip.LayerName;
        sum += weight * clip.weight;
    });
    if (const int layer = animator->LayerIndex(name); layer > 0) animator->SetLayerWeight(layer, sum);
}

}  // namespace client::TarvoTimeline
