/*
 * Runs the fight's camera from opening to closing and fades its tone mapping. The static calls act
 * on the one instance in Intance, which is kept through scene loads. InitCameraParam goes back to
 * the remembered pose, then InitPhase takes a new one and turns to RoundFightCamera_N for key
 * poses and to VirCamManager for the virtual cameras. OnSetVolumeMode only sets up a fade; OnFrame
 * carries it out, and closing the fight cancels it.
 */
#include "client/field/RoundFightCamera.h"

#include <algorithm>
#include <cmath>

#include "client/camera/CameraManager.h"
#include "client/core/TimeScaleMgr.h"
#include "client/field/RoundFightCamera_N.h"
#include "client/field/VirCamManager.h"
#include "client/render/CameraStackManager.h"
#include "client/scenes/SceneLoader.h"
#include "client/scenes/SceneSets.h"
#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/render/Tonemapping.h"
#include "engine/run/Clock.h"

namespace client {

namespace {

/// A fade without a length still takes a moment.
constexpr float ShortestFade = 0.01f;

}  // namespace

void RoundFightCamera::OnCreate() {
    // The camera of a game that was left for the start-up scene must be gone before the new one takes its name.
    if (Intance) engine::DestroyNow(Intance->GetNode().Root());
    Intance = this;
    // The first argument is the key under which OnDestroy takes the handler away again. The
    // handler itself calls the static Close, which acts on whatever Intance holds then.
    SceneLoader::onSceneGivesWay.Add(this, [] { Close(); });
}

void RoundFightCamera::OnDestroy() {
    SceneLoader::onSceneGivesWay.Remove(this);
}

void RoundFightCamera::OnStart() {
    if (CameraStackManager::Instance) CameraStackManager::Instance->SetMemoryFormatEnable(false);
    if (mainCamera) CameraManager::Instance->AddCamera(mCameraManagerName, mainCamera, false);
    CameraManager::FightCameraName = mCameraManagerName;
    engine::World::Current().KeepThroughLoads(GetNode());
    InitVolume();
}

// Opening and closing.

void RoundFightCamera::Open() {
    if (RoundFightCamera_N::Intance) RoundFightCamera_N::Intance->ResetEdge();
    if (Intance) CameraManager::Instance->OpenCamera(mCameraManagerName);
    ResetFov();
    Intance->SetEnabled(true);
    Intance->SetWeight(0);
}

void RoundFightCamera::Close() {
    if (Intance) Intance->CloseFight();
}

void RoundFightCamera::CloseFight() {
    TimeScaleMgr::Instance.RevertScale();
    if (const auto cameras = VirCamManager::Instance) {
        // Whoever opened it may be gone.
        cameras->CloseLastHit();
        cameras->HidDefaultVirtualCamera();
    }
    onClose();
    // A skill that was cut short closes it no more.
    OnClearAcesOperation();
    if (autoCamera) SavePlace();
    const auto cameras = CameraManager::Instance;
    cameras->CloseCurCamera(true);
    const SceenNode* scene = SceneSets::Instance ? SceneSets::Instance->GetNowShow() : nullptr;
    // The scene's camera goes by the path of the scene. Without a scene on show, none is opened in
    // place of the fight's.
    if (scene) cameras->OpenCamera(scene->ScenPath);
}

void RoundFightCamera::SavePlace() const {
    engine::Preferences& kept = engine::Preferences::Current();
    kept.SetFloat("FightCameraPosX", objTarget->LocalPosition().x);
    kept.SetFloat("FightCameraY", mainCamera->GetNode().LocalPosition().y);
    kept.SetFloat("FightCameraPosZ", objTarget->LocalPosition().z);
    kept.SetFloat("FightCameraRotY", objTarget->LocalEuler().y);
    kept.SetFloat("FightCameraDis", Distance);
}

bool RoundFightCamera::IsActive() {
    return Intance && Intance->GetNode().Active();
}

// Phases.

void RoundFightCamera::InitCameraParam(bool autoCamera, int ready, glm::vec3 targetPos, glm::vec3 camloc,
                                       glm::vec3 camrot) {
    RoundFightCamera& camera = *Intance;
    // Goes back to the old start pose before bInit is cleared, since Reset does nothing without
    // it. In the first fight there is no such pose yet, and the camera stays where it is.
    camera.Reset();
    camera.bInit = false;
    camera.objTarget->SetLocalPosition(targetPos);
    camera.objTarget->SetLocalRotation(engine::FromEuler({0, 0, 0}));
    camera.autoCamera = autoCamera;
    camera.InitPhase(static_cast<Phase>(ready), camloc, camrot);
    camera.bInit = true;
}

void RoundFightCamera::InitPhase(Phase phase, glm::vec3 camloc, glm::vec3 camrot) {
    RoundFightCamera_N& zones = *RoundFightCamera_N::Intance;
    VirCamManager& cameras = *VirCamManager::Instance;
    // After a won fight the camera returns to where the fight was seen from.
    if (phase != Phase::Won) CaptureStartPose();
    switch (phase) {
        case Phase::Before:
            zones.RestCam(0);
            return cameras.InitFightReady();
        case Phase::Start:
            zones.RestCam(2);
            return cameras.InitFightStart();
        case Phase::Orders:
            return cameras.InitFightOperate();
        case Phase::Won:
            zones.RestCam(camloc, camrot);
            return cameras.InitFightWin();
        case Phase::ReadyAgain:
            zones.RestCam(2);
            return cameras.InitFightReady();
        case Phase::OwnPlace:
            zones.RestCam(camloc, camrot);
            cameras.SetFightStartCam();
            return cameras.InitFightReady();
    }
}

void RoundFightCamera::CaptureStartPose() {
    startPosition = CameraManager::Instance->GetCurCameraPosition();
    startRotation = CameraManager::Instance->GetCurCameraEulerAngles();
    _Distance = Distance;
}

void RoundFightCamera::InitLastCameraParam(glm::vec3 camloc, glm::vec3 camrot, int fov) {
    VirCamManager::Instance->InitFightLastCameraParam(camloc, camrot, fov);
}

void RoundFightCamera::Reset() {
    if (!bInit) return;
    CameraManager::Instance->SetCurCameraPosition(startPosition, mCameraManagerName);
    CameraManager::Instance->SetCurCameraEulerAngles(startRotation, mCameraManagerName);
    Distance = _Distance;
    // The field of view is not part of the start pose: this restores the last value given to
    // SetFov, not the one from the beginning of the phase.
    ResetFov();
}

void RoundFightCamera::ResetFov() {
    if (Intance) CameraManager::Instance->SetCurCameraFOV(Intance->Fov, mCameraManagerName);
}

void RoundFightCamera::SetFov(float value) {
    Fov = value;
    if (VirCamManager::Instance) VirCamManager::Instance->ChangeCameraFov(value);
}

void RoundFightCamera::ChangeDefaultCamera() {
    // While a virtual camera other than the default one shows, the pose on screen is not the
    // fight's own and must not be remembered.
    if (!bInit || !VirCamManager::Instance || !VirCamManager::Instance->IsDefaultCam()) return;
    if (!CameraManager::Instance->HasCurCamera()) return;
    CaptureStartPose();
    SetFov(CameraManager::Instance->GetCurCameraFOV());
    VirCamManager::Instance->SetFightStartCam();
}

void RoundFightCamera::SetNoDragState(bool state) {
    RoundFightCamera_N::Intance->isNoDrag = state;
}

void RoundFightCamera::SetCameraFixPos(int index) {
    // 1 selects the same key pose as 0. The new pose becomes the one to return to before the
    // scripts are told of it.
    RoundFightCamera_N::Intance->RestCam(index == 1 ? 0 : index);
    Intance->ChangeDefaultCamera();
    RoundFightCamera_N::Intance->CallLuaCameraParam();
}

// Tone mapping.

void RoundFightCamera::InitVolume() {
    if (const auto tones = volume->sharedProfile ? volume->sharedProfile->Find<engine::Tonemapping>() : nullptr) {
        tones->mode.value = engine::TonemappingMode::ACES;
        // Full strength for the effect itself; how much of it shows is governed by the weight of
        // the volume, which starts at 0.
        tones->ACESWeight.Override(1);
    }
    SetWeight(0);
}

float RoundFightCamera::ACSEWeight() const {
    return volume->weight;
}

void RoundFightCamera::SetWeight(float weight) {
    volume->weight = weight;
}

void RoundFightCamera::OnSetVolumeMode(std::string_view type, float sumTime) {
    VolumeChangeConstTime = sumTime;
    const bool opens = type == "Open";
    if (!opens && type != "Close") return;
    // Opens and closes are counted, so with two skills holding it the first Close returns below
    // and only the second fades out. The floor of 0 keeps a surplus Close from eating up a later
    // Open.
    currentACESOpenAction = std::max(currentACESOpenAction + (opens ? 1 : -1), 0);
    if (!opens && currentACESOpenAction > 0) return;
    if (sumTime == 0) VolumeChangeConstTime = ShortestFade;
    // The fade goes on from the present weight.
    const float part = ACSEWeight() / VolumeChangeConstWeight;
    // A weight of 0.25 and a fade of 2 seconds give 1.5 seconds still to go for "Open" and -0.5
    // for "Close". When the weight is already at its goal the result is 0, and OnFrame has nothing
    // to do.
    VolumeChangeTime = VolumeChangeConstTime * (opens ? 1 - part : -part);
}

void RoundFightCamera::OnClearAcesOperation() {
    VolumeChangeTime = 0;
    currentACESOpenAction = 0;
    SetWeight(0);
}

void RoundFightCamera::OnFrame() {
    if (VolumeChangeTime == 0) return;
    // Read before the time moves on, because at 0 the sign no longer tells the direction.
    const bool comes = VolumeChangeTime > 0;
    // Another fade may have set the length to 0.
    VolumeChangeTime = VolumeChangeConstTime > 0 ? engine::MoveTowards(VolumeChangeTime, 0, engine::Time().delta) : 0;
    const float left = VolumeChangeTime == 0 ? 0 : engine::Clamp01(std::abs(VolumeChangeTime) / VolumeChangeConstTime);
    // With 1.5 of 2 seconds left, fading in gives 1 - 0.75 = 0.25, the weight it started from, so
    // nothing jumps. Fading out with 0.5 seconds left gives 0.25 as well.
    SetWeight((comes ? 1 - left : left) * VolumeChangeConstWeight);
}

}  // namespace client
