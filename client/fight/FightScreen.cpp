// What actions do to the whole picture and to time: shakes, tone mapping, blurs, slow motion.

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

auto Directions(const ShakeParentData& shake) {
    return std::array{&shake.HorizontalShakeData, &shake.VerticalShakeData, &shake.RotateShakeData,
                      &shake.FovShakeData};
}

LoadTicket OnLoadShakeCure(ShakeCurves& curves, const std::string& name) {
    return LoadTicket::Now("CurveScripable/" + name, [&](const std::shared_ptr<engine::Asset>& asset) {
        if (!asset) engine::LogError("OnLoadShakeCure resObj is null ; bundle:CurveScripable/" + name);
        curves[name] = std::dynamic_pointer_cast<CurveSriptable>(asset);
    });
}

}  // namespace

// Shakes.

void FightPresentation::OnInitShakeCurve() {
    const FightRun& run = mAction.Run();
    std::vector<LoadTicket> loads;
    const auto load = [&](const auto& lists) {
        for (const auto& [key, shakes] : lists)
            for (const ShakeParentData& shake : shakes)
                for (const auto* direction : Directions(shake))
                    if (const std::string& name = direction->CurveName;
                        !name.empty() && !run.shakeCurveDic->contains(name))
                        loads.push_back(OnLoadShakeCure(*run.shakeCurveDic, name));
    };
    load(run.fightActionData->shakeList);
    load(run.fightActionData->defShakeList);
    mCurves = std::move(loads);
}

void FightPresentation::PlayShake(const ShakeParentData& shake, const std::shared_ptr<const ShakeCurves>& curves) {
    if (!GameSetting::Instance || !GameSetting::Instance->CameraShakeEnable) return;
    for (const auto* direction : Directions(shake))
        if (direction->gTime != 0) mAction.Order(FightAction::Until::AnyReset, RunShake(*direction, curves));
}

engine::Routine FightPresentation::RunShake(ShakeChildData shake, std::shared_ptr<const ShakeCurves> curves) {
    co_await engine::Seconds(shake.gDelay);
    const auto cameras = CameraManager::Instance;
    if (!cameras || !cameras->GetCurCameraEnableState()) co_return;
    const auto component = cameras->GetCurCameraShakeComponent();
    if (!component) co_return;
    engine::Curve curve;
    if (shake.gRangeType == static_cast<int>(RangeType::Custom))
        if (const auto found = curves->find(shake.CurveName); found != curves->end() && found->second)
            curve = found->second->curve;
    EffectManager::Instance().ShakeCamera(*component, shake.gDoubleDirection, shake.gRangeType, curve, shake.gTime,
                                          static_cast<int>(shake.gShakeType), shake.gNumber, shake.gRange,
                                          [] { EffectManager::Instance().IsCameraShaking = false; });
}

// The picture.

engine::Routine FightPresentation::RunACES(ACESData data) {
    if (data.delay > 0) co_await engine::Seconds(data.delay);
    if (const auto camera = RoundFightCamera::Intance)
        camera->OnSetVolumeMode(data.mState ? "Open" : "Close", data.fuseTime);
}

engine::Routine FightPresentation::RunRadialBlur(RadialBlurData data) {
    if (data.delay > 0) co_await engine::Seconds(data.delay);
    const auto play = [&](float fuse, float radius) {
        if (const auto stack = CameraStackManager::Instance)
            stack->OnPlayRadialBlur(fuse, radius, data.StartWidth, data.StartPosX, data.StartPosY);
    };
    play(data.startFuse, data.Intensity);
    co_await engine::Seconds(data.duration);
    play(data.endFuse, 0);
}

engine::Routine FightPresentation::RunSlowDown(SlowDownData data) {
    if (data.Delay != 0) co_await engine::Seconds(data.Delay);
    TimeScaleMgr::Instance.SetFightScale(data.Speed);
    // The slowed time of so many real seconds.
    co_await engine::Seconds(data.Duration * data.Speed);
    TimeScaleMgr::Instance.SetFightScale(1);
}

}  // namespace client
