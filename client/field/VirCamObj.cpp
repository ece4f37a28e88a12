/*
 * Shows a sequence of virtual cameras on one real camera: cur is the one that shows, next the one
 * that waits. The public Play stores a camera with its delay and blend, and the private one makes
 * the switch, at once or when Update has counted the delay down. While the brain's node is
 * inactive the camera stays in next with a delay of zero, and Update tries again.
 */
#include "client/field/VirCamObj.h"

#include <algorithm>
#include <array>

#include "client/core/GameLayer.h"
#include "client/field/SplitScreenCameraMgr.h"
#include "client/field/VirCamManager.h"
#include "engine/base/Numbers.h"
#include "engine/cinema/CameraBrain.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/run/Clock.h"

namespace client {

using engine::CameraBlend;
using engine::Node;
using engine::Ref;

bool VirCamObj::CheckBaseCam(std::string_view name) {
    constexpr std::array<std::string_view, 6> names = {FIGHTVCAM::ChooseEnemy, FIGHTVCAM::LastHit, FIGHTVCAM::DEFULT,
                                                       FIGHTVCAM::READY,       FIGHTVCAM::WIN,     FIGHTVCAM::OPERATE};
    return std::ranges::find(names, name) != names.end();
}

bool VirCamObj::CheckCurIsBaseCame() const {
    return cur && CheckBaseCam(cur->Name()) && !Shows(FIGHTVCAM::LastHit);
}

bool VirCamObj::Shows(std::string_view name) const {
    return cur && cur->Name() == name;
}

bool VirCamObj::Waits(std::string_view name) const {
    return next && next->Name() == name;
}

// A negative delay counts as zero, and then the switch happens inside this call.
void VirCamObj::Play(Ref<Node> camera, float newDelay, std::string blend) {
    next = camera;
    delay = std::max(0.0f, newDelay);
    setStr = std::move(blend);
    if (delay == 0) Play();
}

void VirCamObj::Show(Node& camera) const {
    camera.SetLayerBelow(GAMELAYER::Number(eType == VirCamType::ONE ? GAMELAYER::VirCam1 : GAMELAYER::VirCam2));
    camera.SetActive(true);
}

void VirCamObj::Begin(Ref<Node> camera) {
    Show(*camera);
    cur = camera;
}

void VirCamObj::Update() {
    // What could not show while the real camera was off, as under a cut-scene, shows when it is back.
    const bool isBack = delay == 0 && next && Brain() && Brain()->GetNode().ActiveInHierarchy();
    if (delay == 0 && !isBack) return;
    // A switch that was put off has a delay of zero already. The subtraction leaves it at zero, so
    // Play gets another try.
    delay = std::max(0.0f, delay - engine::Time().delta);
    if (delay == 0) Play();
}

void VirCamObj::Play() {
    // A request for the camera that already shows is dropped here, so it is neither restarted nor
    // blended.
    if (cur && cur == next) next = nullptr;
    // The first last hit of a fight may fall under the camera of a skill: its own one is not there yet.
    if (next && mManager.OnGetIsLastHitStateValue() && next->Name() == FIGHTVCAM::DEFULT)
        if (const Ref<Node> near = mManager.GetVirCam(FIGHTVCAM::LastHit, true)) next = near;
    // The camera may have gone with its scene while it waited.
    if (!next) return;
    if (next->Name() == FIGHTVCAM::LastHit) LookAtLastHit();
    // The old camera goes even if the new one can't show yet, so cur may be null until the brain
    // is back.
    Retire();
    SetVirCamBlend(next->Name());
    const Ref<engine::CameraBrain> brain = Brain();
    if (!brain || !brain->GetNode().ActiveInHierarchy()) return;
    Show(*next);
    brain->UpdateNow();
    cur = std::exchange(next, nullptr);
    if (cur->Name() != FIGHTVCAM::DEFULT) return;
    // The list is emptied before its actions run, so what they add waits for the next showing.
    for (const auto& action : std::exchange(mActions, {})) engine::Guarded(mManager, action);
}

void VirCamObj::LookAtLastHit() {
    const glm::vec3 place = mManager.GetLastHitPos();
    if (const auto camera = next->Get<engine::VirtualCamera>())
        camera->lookAt = camera->follow = mManager.GetCellGameObj(place.x, place.z, 0);
    // This replaces the blend given to Play, so it must come before SetVirCamBlend reads it.
    setStr = "-1;0";
}

void VirCamObj::Stop() {
    Retire();
    next = nullptr;
    delay = 0;
}

void VirCamObj::Retire() {
    if (!cur || !cur->Active()) return;
    cur->SetActive(false);
    if (!CheckBaseCam(cur->Name())) {
        // The name leaves the manager's map before the node is destroyed, so that the map does not
        // keep a dead camera.
        mManager.OnDeleteVirCamera(cur->Name());
        engine::Destroy(cur);
    }
    cur = nullptr;
}

Ref<engine::CameraBrain> VirCamObj::Brain() {
    const auto screens = SplitScreenCameraMgr::Instance;
    if (virCamBrain || !screens) return virCamBrain;
    const auto camera = eType == VirCamType::ONE ? screens->MainCamera : screens->SecondCamera;
    if (camera) virCamBrain = camera->GetNode().Get<engine::CameraBrain>();
    return virCamBrain;
}

// From "6;0.3" come style 6 and 0.3 seconds, set as the one custom blend, for switches to this
// name. Text without a semicolon, or with an unreadable number, leaves the brain's blends as they
// were.
void VirCamObj::SetVirCamBlend(const std::string& name) {
    const Ref<engine::CameraBrain> brain = Brain();
    const auto mark = setStr.find(';');
    const auto style = engine::ParseInt32(std::string_view(setStr).substr(0, mark));
    if (!brain || !style || mark == std::string::npos) return;
    if (*style == -1) return brain->customBlends.clear();
    const auto time = engine::ParseReal(std::string_view(setStr).substr(mark + 1));
    if (!time || *style < 0 || *style > static_cast<int>(CameraBlend::Style::Custom)) return;
    const CameraBlend blend{static_cast<CameraBlend::Style>(*style), static_cast<float>(*time)};
    brain->customBlends = {{.to = name, .blend = blend}};
}

}  // namespace client
