#include "client/objects/AniHeightManager.h"

#include "client/core/Logger.h"
#include "client/core/TTF.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"

namespace client {
namespace {

constexpr const char *Pelvis = "Bip001 Pelvis", *Root = "root";

void SetHeight(engine::Node& bone, float height) {
    const glm::vec3 place = bone.Position();
    bone.SetPosition({place.x, height, place.z});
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
    const float scale = model->LocalScale().y;
    if (root && !TTF::IsFloatAEqualB(scale, 1))
        AniDic[model] = {root, pelvis, root->Position().y, pelvis->Position().y, scale};
}

void AniHeightManager::Del(engine::Ref<engine::Node> model) {
    const auto height = AniDic.extract(model);
    if (height && height.mapped().changeTrans) SetHeight(*height.mapped().changeTrans, height.mapped().baseHeight);
}

void AniHeightManager::Update() {
    for (const auto& [model, height] : AniDic) height.Update();
}

void AniHeightManager::AniHeight::Update() const {
    if (!changeTrans || !byTrans) return engine::LogError("Why this Mising AniHeight");
    SetHeight(*changeTrans, baseHeight);
    const float risen = byTrans->Position().y - baseByHeight;
    SetHeight(*changeTrans, baseHeight - (scale - 1) / scale * risen);
}

}  // namespace client
