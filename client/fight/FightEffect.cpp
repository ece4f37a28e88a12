/*
 * Runs one effect from its table row: loads a template, places a copy on a mount or in the scene,
 * and counts down its time. Two things advance independently: mStep goes from Wait through Run to
 * Destroy, and Arrive brings the template. Play takes effect once the delay is over and the copy
 * exists. RemoveSelf ends all of it and has FightEffects drop the effect; scripts may cause that
 * inside Play, so data and mEffectObject need a check afterwards.
 */
#include "client/fight/FightEffect.h"

#include <utility>

#include "client/core/Game.h"
#include "client/core/Logger.h"
#include "client/fight/FightAction.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"
#include "client/render/Effect.h"
#include "client/render/EffectDelay.h"
#include "client/tables/Table.h"
#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/TrailRenderer.h"

namespace client {

std::string EffectPathOf(const std::string& name, int multi) {
    constexpr std::string_view ending = "1_multi";
    std::string chosen = name;
    // For multi 2, "Hit1_multi" loses its last 7 characters and becomes "Hit" + "3" + "_multi".
    // The cut doesn't look at what it removes, so the name has to end in a single digit and
    // "_multi".
    if (multi != -1 && name.find("_multi") != name.npos && name.size() >= ending.size())
        chosen = name.substr(0, name.size() - ending.size()) + std::to_string(multi + 1) + "_multi";
    return "Effect_/Skill/" + chosen + ".prefab";
}

FightEffect::FightEffect(int id, FightAction& action, int multi, bool vIsBullet)
    : ID(++idx), data(Table::FightEffect.Get(id)), mAction(action), multi(multi) {
    if (!data) {
        Logger::Error("特效文件丢失");
        return;
    }
    mMayBreakAway = data->LeftFollowTime > 0 && data->Follow != 0;
    mIsOnTarget = !vIsBullet && data->Target != 0;
    // Fixed at the speed of this moment: a Delay of 1 at speed 2 waits 0.5 seconds.
    delay = data->Delay / action.Speed();
    duration = data->Duration / action.Speed();
    destroyDelay = data->DelayDestroy / action.Speed();
}

// Needs a shared_ptr that already owns the effect, since Arrive calls shared_from_this. The step
// is chosen before the load, whose callback may run at once and clear it. Without a delay and with
// a Duration of -1 there is no step, and the effect stays until it is removed from outside.
void FightEffect::Init() {
    if (!data) return Logger::Error("特效文件丢失2");
    if (delay > 0)
        mStep = &FightEffect::Wait;
    else if (data->Duration != -1)
        mStep = &FightEffect::Run;
    mPath = EffectPathOf(data->Name, multi);
    // The callback may remove the effect, and then there is no load to keep.
    LoadTicket load(mPath, [this](const auto& asset) { Arrive(asset); });
    if (data) mLoad = std::move(load);
}

void FightEffect::Arrive(const std::shared_ptr<engine::Asset>& asset) {
    // Keeps the effect until this call ends, even if it is removed from the list meanwhile.
    const auto alive = shared_from_this();
    const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
    if (!source) {
        engine::LogError("FightEffect resObj is null ; bundle:" + mPath);
        return RemoveSelf();
    }
    mEffectObject = engine::Instantiate(source->Root());
    mParts = EffectParts(*mEffectObject);
    // Before its time the copy stays hidden until Wait plays it; one that comes late plays at
    // once.
    if (delay <= 0)
        Play();
    else
        Stop();
}

// The steps.

void FightEffect::Wait(float seconds) {
    // A delay of 0.05 with frames of 0.03 goes to 0.02, then to -0.01, and the third frame plays.
    if (delay >= 0) {
        delay -= seconds;
        return;
    }
    // Set before Play, where a removal may clear data and mStep; afterwards this line would read a
    // null row and revive the step.
    mStep = data->Duration == -1 ? nullptr : &FightEffect::Run;
    Play();
}

void FightEffect::Run(float seconds) {
    if (duration < 0) {
        mStep = &FightEffect::Destroy;
        return;
    }
    if (mMayBreakAway && data->Duration / data->Speed - duration >= data->LeftFollowTime) BreakAway();
    duration -= seconds;
}

// The effect still shows while it lingers; only RemoveSelf hides it.
void FightEffect::Destroy(float seconds) {
    if (destroyDelay < 0)
        RemoveSelf();
    else
        destroyDelay -= seconds;
}

void FightEffect::Play() {
    if (!mEffectObject) return;
    Bind();
    // Bind may have called scripts that removed the effect, and then data is null too.
    if (!mEffectObject) return;
    // An effect that begins while the object holds still has to stand still with it.
    mParts.SetSpeed(mAction.hitStop.BSlowDown() && data->SlowdownType == 1 ? 0 : mAction.Speed());
    mEffectObject->SetActive(true);
    ForEachLiving(mParts.mTrailRenderers, [](engine::TrailRenderer& trail) {
        trail.SetEnabled(true);
        trail.Clear();
    });
    ForEachLiving(mParts.mDelays, [this](EffectDelay& part) { part.Reset(mAction.Speed()); });
}

void FightEffect::Bind() {
    const glm::vec3 offset(data->PostionX, data->PostionY, data->PostionZ);
    engine::Ref<engine::Node> parent;
    glm::vec3 place;
    glm::quat turn;
    // With Follow the offset and angles are relative to the mount, and the effect moves along.
    // Otherwise it hangs on EffectRoot, at the place that the mount has now. With neither Follow
    // nor a Mount it stays where the template put it.
    if (data->Follow != 0) {
        parent = mIsOnTarget ? mAction.GetTargetPointDefault(data->Mount) : mAction.GetMountPointDefault(data->Mount);
        place = offset;
        turn = engine::FromEuler({data->DirectionX, data->DirectionY, data->DirectionZ});
    } else if (data->Mount != -1) {
        parent = Game::Instance ? Game::Instance->EffectRoot : nullptr;
        place = mEffectObject->LocalPosition();
        if (mIsOnTarget)
            place = mAction.GetTargetPointPositionDefault(data->Mount);
        else if (const auto mount = mAction.GetMountPointDefault(data->Mount))
            place = mount->Position();
        // Authors see fighters that look to the left.
        place += mAction.Player()->Direction().x > 0 ? -offset : offset;
        turn = mAction.GetQuaternion(mIsOnTarget);
    }
    if (!parent) return;
    mEffectObject->SetParent(parent, engine::Keep::LocalPose);
    mEffectObject->SetLocalPosition(place);
    mEffectObject->SetLocalRotation(turn);
    mEffectObject->SetLocalScale(glm::vec3(1));
    // Told last, when the effect is in place, because the scripts may remove it here.
    if (data->isOpenLightningChain == 1) mAction.Tell(LuaFunc::EffectBindCallBack, mAction.Id(), ID);
}

void FightEffect::Stop() {
    if (!mEffectObject) return;
    ForEachLiving(mParts.mDelays, [](EffectDelay& part) { part.Stop(); });
    mEffectObject->SetActive(false);
}

/// Stays where it is, and its mount goes on.
void FightEffect::BreakAway() {
    // Run does this once, and Update can then return to merely counting down.
    mMayBreakAway = false;
    if (mEffectObject && Game::Instance) mEffectObject->SetParent(Game::Instance->EffectRoot);
}

// A second call does no harm: everything is empty by then, and OnEffectDestroy ignores an unknown
// number.
void FightEffect::RemoveSelf() {
    const auto alive = shared_from_this();
    Stop();
    if (mEffectObject) engine::Destroy(std::exchange(mEffectObject, nullptr));
    mLoad = {};
    mStep = nullptr;
    data = nullptr;
    mAction.effects.OnEffectDestroy(ID);
}

// Changes from outside.

void FightEffect::OnSetParticleLoopState(bool state) {
    // Touches only systems that loop, so false lets them run out, and a later true can't bring the
    // loop back.
    ForEachLiving(mParts.mParticleSystems, [=](engine::ParticleSystem& system) {
        if (system.loop) system.loop = state;
    });
}

void FightEffect::ChangeEffectOrientation(std::uint64_t targetObjId, int mountId) {
    const ObjBaseEx* target = ObjManagerEx::Instance().GetObj(targetObjId);
    if (!target) return Logger::Error("targetObjId Obj Missing : {0}", targetObjId);
    const auto point = target->GetMountPoint(mountId);
    if (mEffectObject && point)
        mEffectObject->SetRotation(engine::LookRotation(point->Position() - mEffectObject->Position()));
}

void FightEffect::ChangeEffectScale(float scale, bool needShape) {
    if (Effect::IsUsable(glm::vec3(scale))) mParts.Stretch(scale, needShape);
}

}  // namespace client
