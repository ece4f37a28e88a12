/*
 * Keeps the running effects in a map by id and drives them once a frame. The calls from outside
 * look up their effect with TryGet and pass the work on to it. Tick calls the step that the
 * effect's Update points to, and the effect moves itself on by changing that pointer. One that is
 * no longer enabled, or has no step, leaves the map there.
 */
#include "client/render/EffectManager.h"

#include <utility>

#include "client/camera/CameraShake.h"
#include "client/core/Logger.h"
#include "engine/base/Log.h"

namespace client {

std::uint64_t EffectManager::CreateEffect(int effectId, GetMountDelegate getMount, glm::vec3 dir,
                                          std::optional<glm::vec3> pos, float speed, float scale) {
    if (!Effect::IsUsable(dir) || (pos && !Effect::IsUsable(*pos)) || !Effect::IsUsable(glm::vec3(scale)))
        return Effect::INVALID_ID;
    const auto effect = std::make_shared<Effect>(effectId, std::move(getMount), dir, pos, speed, scale);
    // An effect without a valid id is not stored and ends with this function; the caller gets
    // INVALID_ID.
    if (effect->GUID != Effect::INVALID_ID) mDict.emplace(effect->GUID, effect);
    return effect->GUID;
}

bool EffectManager::DestroyEffect(std::uint64_t id, bool Immediate) {
    const auto effect = TryGet(id);
    if (effect) effect->Destroy(Immediate);
    return effect != nullptr;
}

std::shared_ptr<Effect> EffectManager::TryGet(std::uint64_t id) const {
    const auto found = mDict.find(id);
    return found == mDict.end() ? nullptr : found->second;
}

void EffectManager::SetEffectOrientation(std::uint64_t effectDicId, engine::Ref<engine::Node> target) {
    if (const auto effect = TryGet(effectDicId))
        effect->ChangeEffectOrientation(target);
    else
        Logger::Error("effectDicId is Missing : {0}", effectDicId);
}

void EffectManager::SetEffectScale(std::uint64_t effectDicId, float scale, bool needShape) {
    if (const auto effect = TryGet(effectDicId))
        effect->ChangeEffectScale(scale, needShape);
    else
        Logger::Error("effectDicId is Missing : {0}", effectDicId);
}

void EffectManager::SetAllCellEffectVisible(std::uint64_t guid, bool isShow) {
    if (const auto effect = TryGet(guid)) effect->SetEffectVisible(isShow);
}

void EffectManager::ShakeCamera(CameraShake& shake, bool vLoseState, int vRangeType,
                                const engine::Curve& vAnimationCurve, float vAllTime, int shakeType, int numberOfShakes,
                                float distance, std::function<void()> callback) {
    IsCameraShaking = true;
    // The comparisons become 0 or 1: shakeType 0 gives shakeAmount {0, 1, 0}, and 2 leaves that at
    // zero but gives rotationAmount {0, 0, 1}. A value outside 0 to 3 leaves all the amounts at
    // zero.
    shake.Shake({.vLoseState = vLoseState,
                 .vRangeType = vRangeType,
                 .vAnimationCurve = vAnimationCurve,
                 .vAllTime = vAllTime,
                 .shakeType = ShakeType::LocalPosition,
                 .numberOfShakes = numberOfShakes,
                 .shakeAmount = {shakeType == 1, shakeType == 0, 0},
                 .rotationAmount = {0, 0, shakeType == 2},
                 .fovAmount = shakeType == 3 ? 1.0f : 0.0f,
                 .distance = distance,
                 .uiShakeModifier = 1},
                std::move(callback));
}

void EffectManager::StopAllEffect() {
    // The map is emptied before the first Destroy, so a lookup made meanwhile finds none of these
    // effects, and a change to mDict cannot upset the loop.
    for (const auto& [id, effect] : std::exchange(mDict, {})) effect->Destroy(true);
}

void EffectManager::Tick(float) {
    // The steps run from a copy, so they may add to or empty mDict without breaking the loop, and
    // the shared pointers keep each effect alive through its own step. An effect created by a step
    // gets its first one in the next Tick.
    for (const auto& [id, effect] : mDict) mTicked.push_back(effect);
    for (const auto& effect : mTicked) {
        if (!effect->Enable || !effect->Update) {
            mDict.erase(effect->GUID);
            continue;
        }
        // An exception ends the step of this one effect; the others still get theirs, and mTicked
        // is still cleared.
        try {
            (*effect.*effect->Update)();
        } catch (...) {
            engine::LogCaught("effect");
        }
    }
    mTicked.clear();
}

}  // namespace client
