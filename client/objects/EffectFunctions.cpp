#include "client/core/Logger.h"
#include "client/lua/HostTable.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/objects/ScriptFunctions.h"
#include "client/render/EffectManager.h"
#include "client/tables/Table.h"

namespace client {
namespace {

Id CreateOn(std::uint64_t objectId, int row, float scale) {
    ObjBaseEx* object = ObjManagerEx::Instance().GetObj(objectId);
    if (!object || !Table::Effect.Get(row)) return {Effect::INVALID_ID};
    return {object->AddEffect(row, object->GetPosition(), 1, scale)};
}

}  // namespace

const HostTable ObjectEffectFunctions = {
    "FightFunction",
    OnError::Swallow,
    {
        // effect = FightFunction.CreateEffectForPlayer(row, object, scale): 0 when there is no such row or object
        {"CreateEffectForPlayer",
         [](int row, std::uint64_t object, float scale) { return CreateOn(object, row, scale); }},
        // effect = FightFunction.TryCreateEffectForPlayer(effect, row, object, scale): the same one while it lives
        {"TryCreateEffectForPlayer",
         [](std::uint64_t effect, int row, std::uint64_t object, float scale) {
             const bool isPossible = ObjManagerEx::Instance().GetObj(object) && Table::Effect.Get(row);
             if (isPossible && EffectManager::Instance().Contains(effect)) return Id{effect};
             return CreateOn(object, row, scale);
         }},
        // FightFunction.RemoveEffectForPlayer(effect, object): after it has lingered
        {"RemoveEffectForPlayer",
         [](std::uint64_t effect, std::uint64_t object) {
             if (ObjManagerEx::Instance().GetObj(object)) EffectManager::Instance().DestroyEffect(effect, false);
         }},
        // FightFunction.SetEffectOrientation(effect, target, mount): towards a place on another object
        {"SetEffectOrientation",
         [](HostCall& call, std::uint64_t effect, std::uint64_t target, int mount) {
             if (const ObjBaseEx* object = ObjManagerEx::Instance().GetObj(target))
                 EffectManager::Instance().SetEffectOrientation(effect, object->GetMountPoint(mount));
             else
                 Logger::Error("targetObjId Obj Missing : {0}", target);
             return call.LastArgument();
         }},
    }};

}  // namespace client
