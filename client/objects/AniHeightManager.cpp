/*
 * Keeps scaled models in a map with their root and pelvis bones, and both heights as measured in
 * the model's own space on adding. Each update puts the root back to its base, sees how far the
 * animation has lifted the pelvis, and shifts the root to make up for the scale. Removal drops the
 * entry and leaves the root at its base height.
 */
#include "client/objects/AniHeightManager.h"

#include "client/core/Logger.h"
#include "client/core/TTF.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"

namespace client {
namespace {

constexpr const char *Pelvis = "Bip001 Pelvis", *Root = "root";

float HeightIn(const engine::Node& model, const engine::Node& bone) {
    return model.ToLocal(bone.Position()).y;
}

void SetHeightIn(const engine::Node& model, engine::Node& bone, float height) {
    const glm::vec3 place = bone.Position();
    bone.SetPosition({place.x, model.ToWorld({0, height, 0}).y, place.z});
}

}  // namespace

void AniHeightManager::Add(engine::Ref<engine::Node> model) {
    if (AniDic.contains(model)) return Logger::Error("Have Add This, Please Check less Del");
    const auto find = [&](const char* name) {
        const auto bone = TTF::FindChildTransform(*model, name);
        if (!bone) Logger::Error("{0} Dont Have {1} For Ani Height", model->Name(), name);
        return bone;
    };
    const auto pelvis = find(Pelvis);
    const auto root = pelvis ? find(Root) : nullptr;
    if (root && !TTF::IsFloatAEqualB(model->LocalScale().y, 1))
        AniDic[model] = {root, pelvis, HeightIn(*model, *root), HeightIn(*model, *pelvis)};
}

void AniHeightManager::Del(engine::Ref<engine::Node> model) {
    const auto height = AniDic.extract(model);
    if (height && height.mapped().changeTrans)
        SetHeightIn(*model, *height.mapped().changeTrans, height.mapped().baseHeight);
}

void AniHeightManager::Update() {
    for (const auto& [model, height] : AniDic) {
        if (height.changeTrans && height.byTrans)
            Follow(*model, height);
        else
            engine::LogError("Why this Mising AniHeight");
    }
}

void AniHeightManager::Follow(const engine::Node& model, const AniHeight& height) {
    const float scale = model.LocalScale().y;
    if (scale == 0) return;
    // The pelvis is measured with the root at its base, or an earlier shift still in place would
    // count as part of the rise.
    SetHeightIn(model, *height.changeTrans, height.baseHeight);
    const float risen = HeightIn(model, *height.byTrans) - height.baseByHeight;
    // At scale 2 a local rise of 1 would be 2 in the world; lowering the root by (2 - 1) / 2 * 1 =
    // 0.5 leaves 0.5 locally, which is 1 in the world.
    SetHeightIn(model, *height.changeTrans, height.baseHeight - (scale - 1) / scale * risen);
}

}  // namespace client
