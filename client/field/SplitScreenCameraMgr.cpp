/*
 * Replaces the scene of a fight with a tinted sky while a shield is on, and turns the light of the
 * fighters for a time. Shield sets the start and the target look, and OnLate moves between them
 * frame by frame until Recover starts the fade-out, which finishes in EndShield. What MainCamera
 * draws follows from its culling mask, set anew in each frame while `run` holds and `suspend` does
 * not. The light runs apart from all this, in a routine that raises the weight of replaceVolume
 * and drops it to 0 again.
 */
#include "client/field/SplitScreenCameraMgr.h"

#include <stdexcept>

#include "client/render/CameraStackManager.h"
#include "client/render/VolumeComponents.h"
#include "client/tables/FightActionData.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Volume.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

float Number(const std::string& text) {
    const auto number = engine::ParseReal(text);
    if (!number) throw std::invalid_argument("\"" + text + "\" is no number");
    return static_cast<float>(*number);
}

}  // namespace

// The shield.

void SplitScreenCameraMgr::Shield(const ShieldData& data) {
    // At the end of a shield the parameter holds the seconds of the fade-out; text that is no
    // number counts as 0 and ends it at once.
    if (!data.isShield) return Recover(static_cast<float>(engine::ParseReal(data.param).value_or(0)));
    // "r,g,b" or "r,g,b,exposure"; without a colour the sky is black.
    const std::vector<std::string> parts = engine::Split(data.param, ',');
    const bool hasColor = parts.size() >= 3;
    Look look;
    // The numbers are read into a local look before any member changes, so a throw leaves a
    // running shield alone. "255,51,0" gives the tint 1, 0.2, 0 and keeps the exposure of 1.
    if (parts.size() >= 4) look.exposure = Number(parts[3]);
    if (hasColor) look.color = {Number(parts[0]) / 255, Number(parts[1]) / 255, Number(parts[2]) / 255, 1};

    run = true;
    bMove = false;
    mFrom = SkyLook();
    // An earlier fade-out may have left the sky half transparent; the new shield starts opaque.
    mFrom.color.a = 1;
    mTarget = look;
    CurFuseTime = 0;
    FuseTime = hasColor ? data.fuseTime : 0;
    // Must come before SetSky, since OnSetOverlaySkyboxAlpha ignores a renderer that is off.
    if (skybox) skybox->SetEnabled(true);
    SetSky(FuseTime > 0 ? mFrom : mTarget);
    mSky = {};
    if (hasColor) LoadSky(data.skyBoxName);
    Push();
}

void SplitScreenCameraMgr::Recover(float seconds) {
    // Keeps RecoverTime from being 0, by which FadeOut divides.
    if (seconds == 0) return EndShield();
    RecoverTime = seconds;
    bMove = true;
    time = 0;
}

void SplitScreenCameraMgr::EndShield() {
    run = bMove = false;
    suspend = true;
    mSky = {};
    if (skybox) skybox->SetEnabled(false);
    // Written directly, because the skybox is already off and OnSetOverlaySkyboxAlpha would skip
    // it.
    if (CameraStackManager::Instance) CameraStackManager::Instance->OverlaySkyboxAlpha = 0;
    DisableCamStack();
}

void SplitScreenCameraMgr::Push() {
    suspend = false;
    if (run) EnableCamStack();
}

void SplitScreenCameraMgr::EnableCamStack() {
    MainCamera->GetNode().SetActive(true);
    ShowLayers(l_role | l_cam1 | l_skybox);
}

void SplitScreenCameraMgr::DisableCamStack() {
    ShowLayers(l_scene | l_role | l_cam1 | l_skybox);
}

void SplitScreenCameraMgr::ShowLayers(std::uint32_t layers) {
    if (SecondCamera) SecondCamera->GetNode().SetActive(false);
    MainCamera->cullingMask = layers;
    MainCamera->clear = engine::Camera::Clear::Skybox;
}

// Its sky.

void SplitScreenCameraMgr::LoadSky(const std::string& name) {
    const std::string path = "Material/SkyBox/" + name + ".mat";
    mSky = LoadTicket(path, [this, path](const std::shared_ptr<engine::Asset>& asset) {
        if (const auto material = std::dynamic_pointer_cast<engine::Material>(asset))
            return OnLoadSkyBoxBack(*material);
        engine::LogError("UIEffectInstance resObj is null ; bundle:" + path);
    });
}

void SplitScreenCameraMgr::OnLoadSkyBoxBack(const engine::Material& loaded) {
    // The load may finish after the shield has ended; the sky is then no longer wanted.
    if (!skybox || !skybox->Enabled()) return;
    skybox->SetSharedMaterial(std::make_shared<engine::Material>(loaded));
    // The new material brings a tint and exposure of its own, so the target look is written over
    // them. A fade still under way sets its mixture again in the next OnLate.
    SetSky(mTarget);
}

SplitScreenCameraMgr::Look SplitScreenCameraMgr::SkyLook() const {
    const auto material = skybox ? skybox->SharedMaterial() : nullptr;
    return material ? Look{material->GetColor("_Tint"), material->GetFloat("_Exposure")} : Look{};
}

void SplitScreenCameraMgr::SetSky(const Look& look) {
    OnSetOverlaySkyboxAlpha(look.color.a);
    const auto material = skybox ? skybox->OwnMaterial() : nullptr;
    if (!material) return;
    material->SetColor("_Tint", look.color);
    material->SetFloat("_Exposure", look.exposure);
}

void SplitScreenCameraMgr::OnSetOverlaySkyboxAlpha(float alpha) {
    if (skybox && skybox->Enabled() && CameraStackManager::Instance)
        CameraStackManager::Instance->OverlaySkyboxAlpha = alpha;
}

void SplitScreenCameraMgr::OnLate() {
    if (FuseTime > 0) FadeColor(engine::Time().delta);
    // The scene layers return when the fade-out begins, not when it ends, so that the scene is
    // there while the alpha falls.
    if (run && !suspend) MainCamera->cullingMask = l_role | l_cam1 | l_skybox | (bMove ? l_scene : 0);
    if (bMove) FadeOut(engine::Time().delta);
}

void SplitScreenCameraMgr::FadeColor(float seconds) {
    CurFuseTime += seconds;
    const float part = engine::Clamp01(CurFuseTime / FuseTime);
    // Cleared only after `part` was worked out with it. Past the end `part` is clamped to 1, so
    // the last step lands exactly on the target.
    if (CurFuseTime > FuseTime) FuseTime = 0;
    SetSky({engine::Lerp(mFrom.color, mTarget.color, part), engine::Lerp(mFrom.exposure, mTarget.exposure, part)});
}

void SplitScreenCameraMgr::FadeOut(float seconds) {
    time += seconds;
    if (time >= RecoverTime) return EndShield();
    Look look = SkyLook();
    // Tint and exposure stay; only the alpha falls. With a RecoverTime of 2 and 0.5 seconds gone
    // it is 0.75.
    look.color.a = (RecoverTime - time) / RecoverTime;
    SetSky(look);
}

// The light of the fighters.

void SplitScreenCameraMgr::ChangeLight(const LightData& data) {
    const auto profile = replaceVolume ? replaceVolume->ShownProfile() : nullptr;
    if (profile && profile->Find<RoleLight>())
        LightCoroutine = engine::Start(this, TurnLight(data.Delay, data.Rot, data.Time));
}

engine::Routine SplitScreenCameraMgr::TurnLight(float delay, glm::vec3 rotation, float duration) {
    co_await engine::Seconds(delay);
    replaceVolume->weight = 1;
    replaceVolume->Profile()->Find<RoleLight>()->LightRotation.Override(rotation);
    co_await engine::Seconds(duration);
    StopChangeLight();
}

void SplitScreenCameraMgr::OnClearLight() {
    // The routine has to stop first, or it could wake from its delay and raise the weight again.
    LightCoroutine.Stop();
    StopChangeLight();
}

void SplitScreenCameraMgr::StopChangeLight() {
    if (replaceVolume) replaceVolume->weight = 0;
}

}  // namespace client
