/*
 * Keeps the virtual cameras of a fight by name and switches between them. Load finds a camera in
 * VirtualCams or builds it from its prefab, and Play hands it to virCamOne or virCamTwo, which
 * OnFrame updates. The phases of a fight rest on these two: they move a camera into place first
 * and then play it with a blend. A change of scene destroys the cameras for which StaysWithScenes
 * is false, and all anchors in CellGameobjs.
 */
#include "client/field/VirCamManager.h"

#include "client/camera/CameraManager.h"
#include "client/field/FightCellSelectMgr.h"
#include "client/field/RoundFightCamera.h"
#include "client/lua/LuaCall.h"
#include "client/scenes/SceneLoader.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/cinema/CameraList.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/math/Space.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"

namespace client {

using engine::Node;
using engine::Ref;
using engine::VirtualCamera;

namespace {

std::string PathOf(const std::string& name) {
    return "Camera/Prefab/" + name + ".prefab";
}

// The camera of the last hit counts as passing even if it is a base camera, so each scene loads it
// afresh.
bool StaysWithScenes(const std::string& name) {
    return VirCamObj::CheckBaseCam(name) && name != FIGHTVCAM::LastHit;
}

}  // namespace

void VirCamManager::OnCreate() {
    // The manager of a game that was left for the start-up scene.
    if (Instance) engine::Destroy(Instance->GetNode());
    Instance = this;
    engine::World::Current().KeepThroughLoads(GetNode());
    SceneLoader::onChangeScene.Add(this, [this] { ChangeScnenClean(); });
}

void VirCamManager::OnDestroy() {
    SceneLoader::onChangeScene.Remove(this);
}

void VirCamManager::OnStart() {
    for (const Ref<Node> camera : GetNode().Children()) {
        // The camera for choosing an enemy keeps the field of view from its prefab.
        if (StaysWithScenes(camera->Name()) && camera->Name() != FIGHTVCAM::ChooseEnemy) TakeFov(*camera);
        camera->SetActive(false);
        VirtualCams[camera->Name()] = camera;
        if (camera->Name() == FIGHTVCAM::DEFULT) virCamOne.Begin(camera);
    }
}

void VirCamManager::OnFrame() {
    virCamOne.Update();
    virCamTwo.Update();
}

// Cameras by name.

Ref<Node> VirCamManager::OnGetVirCameraObj(const std::string& name) const {
    const auto found = VirtualCams.find(name);
    return found == VirtualCams.end() ? nullptr : found->second;
}

Ref<Node> VirCamManager::Load(const std::string& name, bool bStart, bool sync) {
    // A known camera comes back untouched, so `bStart` and `sync` matter only for the first load
    // of a name.
    if (const Ref<Node> known = OnGetVirCameraObj(name); known || name.empty()) return known;
    if (!sync) {
        mLoads[name] = LoadTicket(PathOf(name), [this, name](const auto& asset) {
            // A synchronous Load of the same name may have registered the camera while this one
            // was under way; a second copy would replace it in the map.
            if (!OnGetVirCameraObj(name)) Register(name, asset);
        });
        return nullptr;
    }
    Ref<Node> camera;
    // The callback writes to a local by reference and the result is read right after, so this
    // relies on Now calling it before it returns.
    mLoads[name] = LoadTicket::Now(PathOf(name), [&](const auto& asset) { camera = Register(name, asset); });
    if (camera)
        Place(*camera, bStart);
    else
        engine::LogError("虚拟摄像机名 = " + name);
    return camera;
}

Ref<Node> VirCamManager::Register(const std::string& name, const std::shared_ptr<engine::Asset>& asset) {
    const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
    if (!source) {
        engine::LogError("VirCam resObj is null ; bundle:" + PathOf(name));
        return nullptr;
    }
    // Below an inactive parent nothing of it shows or begins before its time.
    const Ref<Node> cradle = engine::NewNode("Cradle");
    cradle->SetActive(false);
    const Ref<Node> camera = engine::Instantiate(source->Root(), cradle);
    camera->SetName(name);
    // Switched off before it leaves the cradle, or the move to an active parent would start it.
    camera->SetActive(false);
    camera->SetParent(GetNode());
    camera->SetPosition(glm::vec3(0));
    // Only after the camera has moved out, since children are destroyed with their parent.
    engine::Destroy(cradle);
    VirtualCams[name] = camera;
    return camera;
}

void VirCamManager::Place(Node& camera, bool bStart) {
    const bool isChoice = camera.Name() == FIGHTVCAM::ChooseEnemy;
    if (!isChoice && !bStart) return;
    // This calls Load from within Load, but goes no deeper: for the ready camera with `bStart`
    // false, the nested Place returns at its first check.
    if (const Ref<Node> ready = Load(FIGHTVCAM::READY, false, true)) camera.SetPosition(ready->Position());
    const auto list = camera.Get<engine::CameraList>();
    if (!list) return;
    const auto turn = [&](std::size_t entry, Ref<Node> target) {
        if (entry < list->entries.size() && list->entries[entry].camera) list->entries[entry].camera->lookAt = target;
    };
    if (isChoice) {
        const glm::vec3 cell = FightCellSelectMgr::Instance().GetCellPostion(1, 1);
        return turn(0, GetCellGameObj(cell.x, cell.z, 0));
    }
    // The last shot of an introduction looks where the fight will be.
    if (list->entries.size() > 1) turn(0, GetCellGameObj(-9999, -9999, 0));
    // With two or more entries, the first looks at the middle anchor and the second at the fight
    // camera. A single entry looks at the fight camera.
    if (RoundFightCamera::Intance) turn(list->entries.size() > 1 ? 1 : 0, &RoundFightCamera::Intance->GetNode());
}

Ref<Node> VirCamManager::GetCellGameObj(float x, float z, float y) {
    // Anchors are shared by x and z alone. `y` is no height but an angle in degrees, and a later
    // call for the same place with another angle gets the first anchor unchanged. The pair -9999,
    // -9999 stands for the fixed point (36, 0, 30.5), without a turn.
    Ref<Node>& anchor = CellGameobjs[{x, z}];
    if (anchor) return anchor;
    anchor = engine::NewNode(engine::ToText(x) + "_" + engine::ToText(y), GetNode());
    const bool isMiddle = x == -9999 && z == -9999;
    anchor->SetPosition(isMiddle ? glm::vec3(36, 0, 30.5f) : glm::vec3(x, 0, z));
    anchor->SetRotation(engine::FromEuler({0, isMiddle ? 0 : y, 0}));
    return anchor;
}

void VirCamManager::ChangeScnenClean() {
    std::erase_if(VirtualCams, [](const auto& entry) {
        if (StaysWithScenes(entry.first)) return false;
        engine::DestroyNow(entry.second);
        return true;
    });
    // Tickets go by the same rule as the cameras, so a camera that stays also keeps its ticket.
    std::erase_if(mLoads, [](const auto& entry) { return !StaysWithScenes(entry.first); });
    // The exchange empties the map before the first anchor is destroyed, so no entry is left
    // pointing to a dead node.
    for (const auto& [place, anchor] : std::exchange(CellGameobjs, {})) engine::DestroyNow(anchor);
}

// Switching.

void VirCamManager::Play(const std::string& name, float delay, const std::string& blend, bool bStart, VirCamType type) {
    // Loads synchronously, as the camera is needed at once. If that fails, the present view stays.
    const Ref<Node> camera = Load(name, bStart, true);
    if (!camera) return;
    camera->SetParent(GetNode());
    (type == VirCamType::ONE ? virCamOne : virCamTwo).Play(camera, delay, blend);
}

void VirCamManager::HidDefaultVirtualCamera() {
    // A view that is still to come would show in the next fight.
    engine::StopRoutines(this);
    if (RoundFightCamera::Intance) RoundFightCamera::Intance->Reset();
    virCamOne.Stop();
}

void VirCamManager::PlayeDefaultVirtualCam() {
    Play(FIGHTVCAM::DEFULT, 0, "-1;0", false, VirCamType::ONE);
}

void VirCamManager::PlayFightOperateCam(int nType) {
    if (nType != 0)
        Play(FIGHTVCAM::ChooseEnemy, 0, "6;0.2", false, VirCamType::ONE);
    else
        Play(FIGHTVCAM::DEFULT, 0, "6;0.3", false, VirCamType::ONE);
}

// The phases of a fight.

Ref<Node> VirCamManager::PlaceAtSceneCamera(const std::string& name) {
    const Ref<Node> camera = Load(name, false, true);
    const auto scene = CameraManager::Instance;
    // Without a scene camera the result is still the loaded camera, only not moved, so callers
    // must not take it as proof of a new place.
    if (!camera || !scene) return camera;
    camera->SetPosition(scene->GetCurCameraWorldPosition());
    camera->SetRotation(scene->GetCurCameraRotate());
    return camera;
}

void VirCamManager::TakeFov(const Node& camera) {
    const auto fight = RoundFightCamera::Intance;
    if (const auto view = fight ? camera.Get<VirtualCamera>() : nullptr) view->fieldOfView = fight->Fov;
}

void VirCamManager::InitFightReady() {
    // Only sets the camera up; OnStartReady plays it later.
    if (const Ref<Node> camera = PlaceAtSceneCamera(FIGHTVCAM::READY)) TakeFov(*camera);
}

void VirCamManager::StartBeforeReadyCam(const std::string& name) {
    if (name.empty())
        OnStartReady();
    else
        Play(name, 0, "0;0", true, VirCamType::ONE);
}

void VirCamManager::OnStartReady() {
    Play(FIGHTVCAM::READY, 0, "-1;0", false, VirCamType::ONE);
    LuaCall::Do(LuaFunc::FightStartReady);
}

void VirCamManager::InitFightStart() {
    SetFightStartCam();
    Play(FIGHTVCAM::DEFULT, 0, "6;0.3", false, VirCamType::ONE);
}

void VirCamManager::InitFightWin() {
    PlaceAtSceneCamera(FIGHTVCAM::WIN);
    Play(FIGHTVCAM::WIN, 0, "6;1", false, VirCamType::ONE);
}

void VirCamManager::InitFightLastCameraParam(glm::vec3 targetPos, glm::vec3 targetRot, int fov) {
    const Ref<Node> ready = Load(FIGHTVCAM::READY, false, true);
    const Ref<Node> standard = Load(FIGHTVCAM::DEFULT, false, true);
    if (!ready || !standard) return;
    // The glide needs two cameras. The ready camera takes over the present pose of the standard
    // one and is played in its stead, the standard one jumps to the new pose unseen, and PlayDelay
    // then blends back to it. Moving the standard camera before this copy would lose the start of
    // the glide.
    ready->SetPosition(standard->Position());
    ready->SetRotation(standard->Rotation());
    Play(FIGHTVCAM::READY, 0, "0;0", false, VirCamType::ONE);
    standard->SetPosition(targetPos);
    standard->SetRotation(engine::FromEuler(targetRot));
    if (const auto camera = standard->Get<VirtualCamera>()) camera->fieldOfView = static_cast<float>(fov);
    engine::Start(this, PlayDelay("6;0.3"));
}

// Takes the text by value, because the routine runs on after the caller's temporary is gone.
// HidDefaultVirtualCamera stops it if the fight is left during the wait.
engine::Routine VirCamManager::PlayDelay(std::string blend) {
    co_await engine::Seconds(0.2);
    Play(FIGHTVCAM::DEFULT, 0, blend, false, VirCamType::ONE);
}

void VirCamManager::ChangeCameraFov(float value) {
    // Only looks the camera up; one that is not loaded yet is not fetched for this.
    const Ref<Node> node = OnGetVirCameraObj(FIGHTVCAM::DEFULT);
    if (const auto camera = node ? node->Get<VirtualCamera>() : nullptr) camera->fieldOfView = value;
}

// The last hit.

void VirCamManager::OpenLastHit(float fovFactor, glm::vec3 target) {
    // Taken before Play can make another camera the current one, since the factor is meant for the
    // view shown until now.
    const Ref<Node> before = GetCurVirCam();
    if (!before) return;
    LastHitPos = target;
    IsLastHitState = true;
    LastHitFov = fovFactor;
    // The last hit's own camera is near enough.
    if (virCamOne.Shows(FIGHTVCAM::LastHit)) return;
    if (IsDefaultCam()) Play(FIGHTVCAM::LastHit, 0, "-1;0", false, VirCamType::ONE);
    SetCurVirFov(*before);
}

void VirCamManager::SetCurVirFov(const Node& camera) {
    for (const Ref<VirtualCamera> view : camera.GetAllBelow<VirtualCamera>(engine::Search::All))
        if (mFovsBefore.emplace(view, view->fieldOfView).second) view->fieldOfView *= LastHitFov;
}

void VirCamManager::CloseLastHit() {
    IsLastHitState = false;
    for (const auto& [camera, fov] : std::exchange(mFovsBefore, {}))
        if (camera) camera->fieldOfView = fov;
    // If another camera shows by now, it stays; only the last hit's own view gives way to the
    // default one.
    if (virCamOne.Shows(FIGHTVCAM::LastHit)) Play(FIGHTVCAM::DEFULT, 0, "6;0.3", false, VirCamType::ONE);
}

}  // namespace client
