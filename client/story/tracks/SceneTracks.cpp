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

void CoverScene(float alpha) {
    if (CameraStackManager::Instance) CameraStackManager::Instance->OverlaySkyboxAlpha = alpha;
}

void SetMemoryFormat(bool on) {
    if (CameraStackManager::Instance) CameraStackManager::Instance->SetMemoryFormatEnable(on);
}

}  // namespace

void TL_SkyBoxMixerBehaviour::OnProcess(Director&, Ref<Node> bound, std::span<const MixerInput> clips) {
    const auto sky = bound ? bound->Get<engine::MeshRenderer>() : nullptr;
    if (!sky) return;
    sky->SetEnabled(true);
    engine::Color color{0, 0, 0, 0};
    float exposure = 0;
    std::string name;
    ForEach<TL_SkyBoxBehaviour>(clips, [&](const TL_SkyBoxBehaviour& clip, float weight) {
        color = AddWeighted(color, clip.color, weight);
        exposure += weight * clip.Exposure;
        if (weight > 0) name = clip.MaterialName();
    });
    const auto shown = sky->SharedMaterial();
    const auto scene = TimelineMgr::Shown();
    if (scene && !name.empty() && (!shown || shown->AssetName() != name))
        if (const auto material = scene->GetMaterial(name)) sky->SetSharedMaterial(material);
    sky->Block().SetColor("_Tint", color);
    sky->Block().SetFloat("_Exposure", exposure);
    CoverScene(color.a);
}

void TL_SkyBoxMixerBehaviour::OnStop() {
    CoverScene(0);
}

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
