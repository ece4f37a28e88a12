#include "client/render/ScriptFunctions.h"

#include "client/lua/HostTable.h"
#include "client/render/EffectManager.h"

namespace client {
namespace {

Id CreateInScene(int effectId, glm::vec3 place) {
    return {EffectManager::Instance().CreateEffect(effectId, {}, glm::vec3(0), place, 1, 1)};
}

}  // namespace

const HostTable EffectFunctions = {
    "FightFunction",
    OnError::Swallow,
    {
        // effect = FightFunction.CreateEffectForScene(row, x, z, [y]): 0 when there is no such row
        {"CreateEffectForScene",
         [](int row, float x, float z, float y) {
             return CreateInScene(row, {x, y, z});
         }},
        // effect = FightFunction.TryCreateEffectForScene(effect, row, x, z, [y]): again, elsewhere, or a new one
        {"TryCreateEffectForScene",
         [](std::uint64_t id, int row, float x, float z, float y) {
             const auto effect = EffectManager::Instance().TryGet(id);
             if (!effect) return CreateInScene(row, {x, y, z});
             effect->ChangePostion({x, y, z});
             effect->Reset();
             return Id{id};
         }},
        // FightFunction.RemoveEffect(effect): after it has lingered
        {"RemoveEffect", [](std::uint64_t id) { EffectManager::Instance().DestroyEffect(id, false); }},
        // FightFunction.SetEffectScale(effect, scale, withShape)
        {"SetEffectScale",
         [](HostCall& call, std::uint64_t id, float scale, bool withShape) {
             EffectManager::Instance().SetEffectScale(id, scale, withShape);
             return call.LastArgument();
         }},
    }};

}  // namespace client
