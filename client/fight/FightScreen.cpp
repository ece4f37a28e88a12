/*
 * Plays the effects of a fight action on the whole picture and on time. Each Play method hands a
 * routine to the player: shakes and slow motion run until any reset, tones and blurs until a full
 * one. Shake curves have to be loaded by OnInitShakeCurve first, into a dictionary that belongs to
 * the run and is shared with the shake routines. Opened tones are counted, so that GiveBack can
 * close just as many, while Reset clears blur and tones without regard to the count.
 */
#include "client/fight/FightScreen.h"

#include <algorithm>
#include <utility>

#include "client/camera/CameraManager.h"
#include "client/camera/CameraShake.h"
#include "client/core/CurveSriptable.h"
#include "client/core/GameSetting.h"
#include "client/core/TimeScaleMgr.h"
#include "client/field/RoundFightCamera.h"
#include "client/fight/FightAction.h"
#include "client/render/CameraStackManager.h"
#include "client/render/EffectManager.h"
#include "engine/base/Log.h"

namespace client {
namespace {

// The pointers lead into the given shake, so the array must not outlive it.
auto Directions(const ShakeParentData& shake) {
    return std::array{&shake.HorizontalShakeData, &shake.VerticalShakeData, &shake.RotateShakeData,
                      &shake.FovShakeData};
}

// The callback holds both arguments by reference, so they must live until the load is done. A
// failed load still leaves an entry, an empty one: OnInitShakeCurve then doesn't try that name
// again for this run, and RunShake has to test for it.
LoadTicket OnLoadShakeCure(ShakeCurves& curves, const std::string& name) {
    return LoadTicket::Now("CurveScripable/" + name, [&](const std::shared_ptr<engine::Asset>& asset) {
        if (!asset) engine::LogError("OnLoadShakeCure resObj is null ; bundle:CurveScripable/" + name);
        curves[name] = std::dynamic_pointer_cast<CurveSriptable>(asset);
    });
}

}  // namespace

// Shakes.

void FightScreen::OnInitShakeCurve() {
    // Shakes of attacker and defender lists go into the same dictionary, so a curve named in both
    // is loaded once. Each new run starts with an empty dictionary and asks again; the tickets in
    // mCurves stay from run to run.
    const FightRun& run = mAction.Run();
    const auto load = [&](const auto& lists) {
        for (const auto& [key, shakes] : lists)
            for (const ShakeParentData& shake : shakes)
                for (const auto* direction : Directions(shake))
                    if (const std::string& name = direction->CurveName;
                        !name.empty() && !run.shakeCurveDic->contains(name))
                        mCurves[name] = OnLoadShakeCure(*run.shakeCurveDic, name);
    };
    load(run.fightActionData->shakeList);
    load(run.fightActionData->defShakeList);
}

void FightScreen::PlayShake(const ShakeParentData& shake, const std::shared_ptr<const ShakeCurves>& curves) {
    if (!GameSetting::Instance || !GameSetting::Instance->CameraShakeEnable) return;
    // Up to four routines run side by side, one for each direction. A time of 0 marks a direction
    // that is not used. The routine gets its own copy of the direction, as the shake may be gone
    // after the delay.
    for (const auto* direction : Directions(shake))
        if (direction->gTime != 0) mAction.Order(FightAction::Until::AnyReset, RunShake(*direction, curves));
}

engine::Routine FightScreen::RunShake(ShakeChildData shake, std::shared_ptr<const ShakeCurves> curves) {
    co_await engine::Seconds(shake.gDelay);
    // The camera is looked up after the delay, since another one may be current by then.
    const auto cameras = CameraManager::Instance;
    if (!cameras || !cameras->GetCurCameraEnableState()) co_return;
    const auto component = cameras->GetCurCameraShakeComponent();
    if (!component) co_return;
    engine::Curve curve;
    // Only the custom range needs a curve. If it was not found or failed to load, the empty curve
    // is passed on.
    if (shake.gRangeType == static_cast<int>(RangeType::Custom))
        if (const auto found = curves->find(shake.CurveName); found != curves->end() && found->second)
            curve = found->second->curve;
    EffectManager::Instance().ShakeCamera(*component, shake.gDoubleDirection, shake.gRangeType, curve, shake.gTime,
                                          static_cast<int>(shake.gShakeType), shake.gNumber, shake.gRange,
                                          [] { EffectManager::Instance().IsCameraShaking = false; });
}

// The picture.

void FightScreen::PlayACES(const ACESData& data) {
    mAction.Order(FightAction::Until::FullReset, RunACES(mAction.shared_from_this(), mAction.CurrentRun(), data));
}

engine::Routine FightScreen::RunACES(std::shared_ptr<FightAction> action, Run run, ACESData data) {
    if (data.delay > 0) co_await engine::Seconds(data.delay);
    if (run->phase == FightRun::Phase::Left) co_return;
    int& open = action->screen.mOpenTones;
    // Two openings and one closing leave 1, for which GiveBack sends one more closing. A closing
    // with nothing open keeps the count at 0 but still reaches the camera.
    open = std::max(open + (data.mState ? 1 : -1), 0);
    if (const auto camera = RoundFightCamera::Intance)
        camera->OnSetVolumeMode(data.mState ? "Open" : "Close", data.fuseTime);
}

void FightScreen::PlayRadialBlur(const RadialBlurData& data) {
    mAction.Order(FightAction::Until::FullReset, RunRadialBlur(mAction.CurrentRun(), data));
}

engine::Routine FightScreen::RunRadialBlur(Run run, RadialBlurData data) {
    if (data.delay > 0) co_await engine::Seconds(data.delay);
    if (run->phase == FightRun::Phase::Left) co_return;
    const auto play = [&](float fuse, float radius) {
        if (const auto stack = CameraStackManager::Instance)
            stack->OnPlayRadialBlur(fuse, radius, data.StartWidth, data.StartPosX, data.StartPosY);
    };
    play(data.startFuse, data.Intensity);
    // After this wait the run is not checked again: a blur that has begun must be taken back even
    // if the unit has left. The duration includes the fade at the start.
    co_await engine::Seconds(data.duration);
    play(data.endFuse, 0);
}

void FightScreen::GiveBack() {
    const auto camera = RoundFightCamera::Intance;
    // The count is set to 0 first, so a second call sends nothing. Without a camera the open tones
    // are simply forgotten.
    for (int open = std::exchange(mOpenTones, 0); open > 0 && camera; --open)
        camera->OnSetVolumeMode("Close", ACESData().fuseTime);
}

void FightScreen::Reset() {
    // The camera drops all tones below, so a later GiveBack must not send closings for them.
    mOpenTones = 0;
    if (const auto stack = CameraStackManager::Instance) stack->OnResetRadialBlur();
    if (const auto camera = RoundFightCamera::Intance) camera->OnClearAcesOperation();
}

// Time.

void FightScreen::PlaySlowDown(const SlowDownData& data) {
    mAction.Order(FightAction::Until::AnyReset, RunSlowDown(data));
}

// The wait runs in slowed time: at a speed of 0.25 and a duration of 2 it asks for 0.5 seconds,
// which take 2 real ones. Afterwards the scale is 1, whatever it was before.
engine::Routine FightScreen::RunSlowDown(SlowDownData data) {
    if (data.Delay != 0) co_await engine::Seconds(data.Delay);
    TimeScaleMgr::Instance.SetFightScale(data.Speed);
    // The slowed time of so many real seconds.
    co_await engine::Seconds(data.Duration * data.Speed);
    TimeScaleMgr::Instance.SetFightScale(1);
}

}  // namespace client
