/*
 * Owns the effects of one object and passes changes on to them by number. Add puts an effect into
 * effList and starts it, Update advances each step once a frame, and an effect that ends reports
 * back through OnEffectDestroy. From there it rests in mRemoved until the next Update, so that it
 * outlives its own running step.
 */
#include "client/fight/FightEffects.h"

#include <algorithm>
#include <utility>

#include "client/core/Logger.h"
#include "client/fight/FightAction.h"
#include "client/fight/FightEffect.h"
#include "client/fight/FightMove.h"
#include "engine/run/Clock.h"

namespace client {

FightEffects::FightEffects(FightAction& action) : mAction(action) {}

FightEffects::~FightEffects() = default;

int FightEffects::PlayEffect(int id, int multi) {
    return Add(id, multi, false);
}

void FightEffects::PlayDefEffect(int id, int multi) {
    Add(id, multi, true);
}

bool FightEffects::LeaveToScripts(const FightEffectRecord& row) {
    if (row.isOpenLightningChain != 1) return false;
    mAction.Tell(LuaFunc::PlayChainLightningEffect, row.LightningChainGap, row.Id);
    return true;
}

int FightEffects::Add(int id, int multi, bool isBullet) {
    const auto effect = std::make_shared<FightEffect>(id, mAction, multi, isBullet);
    // Listed before Init, which may already remove the effect; OnEffectDestroy has to find it
    // then. The number returned may thus be one that GetEffect no longer knows.
    effList.push_back(effect);
    mAction.Wake();
    effect->Init();
    return effect->ID;
}

std::shared_ptr<FightEffect> FightEffects::GetEffect(int id) const {
    const auto found = std::ranges::find(effList, id, &FightEffect::ID);
    return found == effList.end() ? nullptr : *found;
}

void FightEffects::SetEffectOrientation(int effectId, std::uint64_t targetObjId, int mountId) {
    if (const auto effect = GetEffect(effectId)) return effect->ChangeEffectOrientation(targetObjId, mountId);
    Logger::Error("SetEffectOrientation effectId is Missing : {0}", effectId);
}

void FightEffects::SetEffectScale(int effectId, float scale, bool needShape) {
    if (const auto effect = GetEffect(effectId)) return effect->ChangeEffectScale(scale, needShape);
    Logger::Error("SetEffectScale effectId is Missing : {0}", effectId);
}

void FightEffects::Update() {
    // Those removed since the last frame can go now, before any step runs.
    mRemoved.clear();
    const float seconds = engine::Time().delta;
    // From the end, since each may remove itself; the scripts that one calls may remove them all.
    for (std::size_t i = effList.size(); i-- > 0;)
        if (i < effList.size()) effList[i]->Update(seconds);
}

void FightEffects::OnSetEffectLoop(MoveActionType moveType) {
    for (const auto& effect : effList) {
        // Type 1 ends with a move Forword, 2 with one Back, 3 with either; other types loop on.
        const int loop = effect->data ? effect->data->EffectLoopType : -1;
        if (loop == 3 || (loop == 1 && moveType == MoveActionType::Forword) ||
            (loop == 2 && moveType == MoveActionType::Back))
            effect->OnSetParticleLoopState(false);
    }
}

void FightEffects::SetSlowdownSpeed(float speed) {
    for (const auto& effect : effList)
        if (effect->data && effect->data->SlowdownType == 1) effect->SetSlowdownSpeed(speed);
}

// Called by RemoveSelf, after the effect has cleared itself.
void FightEffects::OnEffectDestroy(int id) {
    const auto found = std::ranges::find(effList, id, &FightEffect::ID);
    if (found == effList.end()) return;
    // Its step may be running just now.
    mRemoved.push_back(std::move(*found));
    effList.erase(found);
}

// Ends because RemoveSelf takes the effect out of effList through OnEffectDestroy.
void FightEffects::RemoveAll() {
    while (!effList.empty()) effList.back()->RemoveSelf();
}

}  // namespace client
