/*
 * Keeps a registry of cameras by name and a pointer to the entry of the current one, through which
 * the setters and getters reach the engine's camera. Opening and closing move that pointer and
 * switch camera nodes on or off, while OnLate brings the UI camera in line with whatever is
 * current by then. Setters first compare the name that the caller expects with the current one, so
 * a script that has lost its camera cannot move another's. Entries can outlive their cameras,
 * which is why lookups test the camera as well as the entry.
 */
#include "client/camera/CameraManager.h"

#include <cmath>

#include "client/camera/CameraShake.h"
#include "client/core/GameUtils.h"
#include "client/core/Logger.h"
#include "engine/animate/NodeTween.h"
#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"

namespace client {

using engine::Camera;
using engine::CameraPipelineData;
using engine::CameraType;
using engine::Node;
using engine::Ref;
using Part = engine::NodeTween::Part;

namespace {

/// Scripts may have divided by zero: nothing would be seen any more, and no later move would lead back.
bool IsFinite(const char* what, std::initializer_list<float> numbers) {
    // One bad number rejects the whole set: {1, NaN, 0} logs the NaN and gives false, and the
    // callers then leave the camera's present value alone.
    for (const float number : numbers) {
        if (std::isfinite(number)) continue;
        Logger::Error("No {0} for the camera: {1}", what, number);
        return false;
    }
    return true;
}

}  // namespace

void CameraManager::OnCreate() {
    // The manager of a game that was left for the start-up scene.
    if (Instance) engine::Destroy(Instance->GetNode());
    // Only after the test above: set any earlier, Instance would be this manager, and it would
    // destroy its own node.
    Instance = this;
    // The registry thus outlives the scenes whose cameras it lists.
    engine::World::Current().KeepThroughLoads(GetNode());
}

void CameraManager::OnLate() {
    if (!UICamera) return;
    // The windows would vanish with a camera that was hidden with its scene.
    if (const Camera* camera = Current(); camera && camera->IsRunning()) {
        // The pipeline data is added on first need. Assigning leaves exactly one entry in the
        // stack however often this runs, where appending would add the UI camera again each time.
        const auto data = camera->GetNode().GetOrAdd<CameraPipelineData>();
        data->cameraStack.assign(1, UICamera);
        data->cameraType = CameraType::Base;
        SetUICameraRenderType(CameraType::Overlay);
    } else {
        SetUICameraRenderType(CameraType::Base);
    }
}

void CameraManager::SetUICameraRenderType(CameraType type) {
    if (UICamera) UICamera->GetNode().GetOrAdd<CameraPipelineData>()->cameraType = type;
}

// Cameras without pipeline data are passed over. The current camera's stack stays empty only until
// the next OnLate if UICamera is still set and that camera runs, since OnLate fills it again.
void CameraManager::OnCloseUICamera() {
    for (auto& [name, data] : AllCameras)
        if (data.mCamera)
            if (const auto pipeline = data.mCamera->GetNode().Get<CameraPipelineData>()) pipeline->cameraStack.clear();
}

// Registration.

CameraData* CameraManager::Find(const std::string& vName, const std::string& operation) {
    // An entry whose camera was destroyed counts as missing, though it stays in the map. Callers
    // may therefore use mCamera of the result without a test of their own.
    const auto found = AllCameras.find(vName);
    if (found != AllCameras.end() && found->second.mCamera) return &found->second;
    Logger::Warn(operation + "vName = {0} have not camera", vName);
    return nullptr;
}

void CameraManager::AddCamera(const std::string& vName, Ref<Camera> vCamera, bool defaultState) {
    if (!vCamera) return Logger::Warn("AddCamera vCamera is null");
    // A new name creates an empty entry here, which then takes the branch for a missing camera.
    // Growth of an unordered_map does not move its elements, so mCurCameraData stays valid when
    // others are added.
    CameraData& data = AllCameras[vName];
    if (data.mCamera) {
        Logger::Warn("AddCamera vCamera is have!! vName ={0}", vName);
    } else {
        // A camera whose scene has gone does not keep its name from the next one.
        if (mCurCameraData == &data) mCurCameraData = nullptr;
        // The whole entry is replaced, so a callback left over from the old camera's move is
        // dropped with it. Had the current pointer stayed on this entry, OpenCamera would take the
        // new camera for one already open and return without switching it on.
        data = {vName, vCamera, {}};
    }
    if (defaultState)
        OpenCamera(vName);
    else
        CloseCameraByName(vName);
}

void CameraManager::RemoveCamera(const std::string& vName) {
    const auto found = AllCameras.find(vName);
    if (found == AllCameras.end()) return Logger::Warn("RemoveCamera  vName = {0} have not camera", vName);
    // Must come before the erase, which would leave the pointer dangling. The camera's node is not
    // switched off here; it merely stops being known.
    if (&found->second == mCurCameraData) mCurCameraData = nullptr;
    AllCameras.erase(found);
}

void CameraManager::OpenCamera(const std::string& vName) {
    const CameraData* data = Find(vName, "OpenCamera  ");
    if (!data) return;
    if (data == mCurCameraData) return Logger::Warn("OpenCamera  vName = {0} camera is open", vName);
    // Off before on: if two names share one camera, the other order would switch the freshly
    // opened one off again. A last camera that was destroyed is skipped by CameraStateOperation.
    if (mCurCameraData) CameraStateOperation(mCurCameraData, false);
    OpenCameraOperation(vName);
    SetUICameraRenderType(CameraType::Overlay);
}

void CameraManager::OpenCameraOperation(const std::string& vName) {
    CameraData* data = Find(vName, "OpenCameraOperation  ");
    if (!data) return;
    mCurCameraData = data;
    CameraStateOperation(data, true);
}

void CameraManager::CloseCameraByName(const std::string& vName) {
    const CameraData* data = Find(vName, "CloseCameraByName  ");
    if (!data) return;
    // The current camera has to go this way so that the pointer is cleared too. If only its node
    // were switched off, the next OpenCamera for it would be refused as already open. Closing
    // another camera leaves the UI camera's type alone.
    if (data == mCurCameraData) return CloseCurCamera(true);
    CameraStateOperation(data, false);
}

void CameraManager::CloseCurCamera(bool setUICameraBase) {
    // The pointer is cleared before the node is switched off, so whatever reacts to that finds no
    // current camera. With none to begin with, this comes down to a warning, and the UI camera is
    // still set to Base if asked.
    CameraStateOperation(std::exchange(mCurCameraData, nullptr), false);
    if (setUICameraBase) SetUICameraRenderType(CameraType::Base);
}

void CameraManager::CameraStateOperation(const CameraData* vCameraData, bool state) {
    if (!vCameraData) return Logger::Warn("CameraStateOperation --- vCameraData is null");
    if (vCameraData->mCamera) vCameraData->mCamera->GetNode().SetActive(state);
}

// The current camera, if it has the name that the caller expects.

Camera* CameraManager::Expected(const std::string& vCameraName, std::string_view missing,
                                std::string_view other) const {
    // The two texts serve the two failures: `missing` is logged when no camera is current, `other`
    // when its name differs. With "A" current and "B" asked for, the warning ends in "A" and the
    // result is null.
    Camera* camera = Current(missing);
    // A camera from Current() implies that mCurCameraData is set, so its name can be read here
    // without a further test.
    if (!camera || mCurCameraData->mName == vCameraName) return camera;
    Logger::Warn("{0}{1}", other, mCurCameraData->mName);
    return nullptr;
}

void CameraManager::SetCurCameraPosition(glm::vec3 position, const std::string& vCameraName, float duration,
                                         std::function<void()> callback) {
    const Camera* camera = Expected(vCameraName, "SetCurCameraPosition --- mCurCameraData have not data",
                                    "!!!SetCurCameraPosition --- mName disaffinity mCurCameraData.name = ");
    if (!camera) return;
    // Tested only once a camera is found, and kept as a flag because the two paths below treat a
    // bad place differently: the instant one ignores the request, the timed one stays put and
    // still reports its end.
    const bool isPlace = IsFinite("place", {position.x, position.y, position.z});
    // Written as a negation so that a NaN duration counts as none; `duration <= 0` would be false
    // for it. The callback is not run on this path.
    if (!(duration > 0)) {
        if (isPlace) camera->GetNode().SetLocalPosition(position);
        return;
    }
    // Whoever waits for the end of a move to nowhere still hears of it.
    if (!isPlace) position = camera->GetNode().Position();
    // Two moves at once would pull the node to two places. The next line then replaces a callback
    // still waiting on this camera, so that it does not run for the new move.
    curCameraTweener.Stop();
    mCurCameraData->onCurCameraMoveOverBack = std::move(callback);
    // Holds a Ref instead of a bare `this`, because the manager may be destroyed before the move
    // ends; the test on `self` catches that.
    const auto arrive = [self = Ref(this)] {
        if (!self || !self->mCurCameraData) return;
        // The callback may ask for the next move.
        const auto callback = std::exchange(self->mCurCameraData->onCurCameraMoveOverBack, {});
        // The default callback is empty, and calling an empty std::function throws.
        if (callback) callback();
    };
    // The target is in the world, whereas the instant path sets a local position. Under a plain
    // parent at x = 10, a request for x = 3 ends at world x = 13 at once, but at world x = 3 with
    // a duration.
    curCameraTweener = engine::Animate(
        camera->GetNode(), {.part = Part::WorldPosition, .to = position, .seconds = duration, .onEnd = arrive});
}

void CameraManager::SetCurCameraLocalRotation(glm::quat rotation, const std::string& vCameraName) {
    const Camera* camera = Expected(vCameraName, "SetCurCameraLocalRotation --- mCurCameraData have not data",
                                    "!!!SetCurCameraLocalRotation --- vCameraName disaffinity mCurCameraData.name = ");
    if (camera) camera->GetNode().SetLocalRotation(rotation);
}

void CameraManager::SetCurCameraRotate(glm::quat rotation, const std::string& vCameraName) {
    // Comes before the camera is looked up, so bad numbers are logged even when there is no camera
    // to turn.
    if (!IsFinite("direction", {rotation.x, rotation.y, rotation.z, rotation.w})) return;
    const Camera* camera = Expected(vCameraName, "SetCurCameraRotate --- mCurCameraData have not data",
                                    "!!!SetCurCameraRotate --- vCameraName disaffinity mCurCameraData.name = ");
    if (camera) camera->GetNode().SetRotation(rotation);
}

void CameraManager::SetCurCameraEulerAngles(glm::vec3 angles, const std::string& vCameraName, float duration) {
    if (!IsFinite("direction", {angles.x, angles.y, angles.z})) return;
    const Camera* camera = Expected(vCameraName, "SetCurCameraEulerAngles --- mCurCameraData have not data",
                                    "!!!SetCurCameraEulerAngles --- vCameraName disaffinity mCurCameraData.name = ");
    if (!camera) return;
    // A NaN duration counts as none, as in SetCurCameraPosition. The turn's handle is not kept in
    // curCameraTweener, which belongs to moves, so a turn and a move can run side by side.
    if (!(duration > 0))
        camera->GetNode().SetRotation(engine::FromEuler(angles));
    else
        engine::Animate(camera->GetNode(), {.part = Part::WorldRotation, .to = angles, .seconds = duration});
}

void CameraManager::SetCurCameraFOV(float fov, const std::string& vCameraName) {
    if (!IsFinite("field of view", {fov})) return;
    Camera* camera = Expected(vCameraName, "SetCurCameraFOV --- mCurCameraData  == null",
                              "!!!SetCurCameraFOV --- vCameraName disaffinity mCurCameraData.name = ");
    if (camera) camera->fieldOfView = fov;
}

// The current camera, whatever its name.

Camera* CameraManager::Current() const {
    // Stays silent, unlike the overload below, because OnLate and HasCurCamera ask when having no
    // camera is quite normal.
    return mCurCameraData ? mCurCameraData->mCamera.Get() : nullptr;
}

Camera* CameraManager::Current(std::string_view warning) const {
    Camera* camera = Current();
    if (!camera) Logger::Warn(warning);
    return camera;
}

Node* CameraManager::CurrentNode(std::string_view warning) const {
    const Camera* camera = Current(warning);
    return camera ? &camera->GetNode() : nullptr;
}

Ref<Camera> CameraManager::GetCurCamera() const {
    return Current("GetCurCamera --- mCurCameraData  == null");
}
bool CameraManager::CheckCameraIsTrue(const std::string& vCameraName) const {
    // The order matters: the name may be read only after Current() has shown that an entry exists.
    return Current("CheckCameraIsTrue --- mCurCameraData  == null") && mCurCameraData->mName == vCameraName;
}
glm::vec3 CameraManager::GetCurCameraPosition() const {
    const Node* node = CurrentNode("GetCurCameraPosition --- mCurCameraData  == null");
    // Relative to the parent, so it pairs with SetCurCameraPosition without a duration.
    // GetCurCameraWorldPosition pairs with the timed move.
    return node ? node->LocalPosition() : glm::vec3(0);
}
glm::vec3 CameraManager::GetCurCameraWorldPosition() const {
    const Node* node = CurrentNode("GetCurCameraWorldPosition --- mCurCameraData  == null");
    return node ? node->Position() : glm::vec3(0);
}
glm::quat CameraManager::GetCurCameraRotate() const {
    const Node* node = CurrentNode("GetCurCameraRotate --- mCurCameraData have not data");
    // glm's constructor takes w first, so this is the identity, no turn at all.
    return node ? node->Rotation() : glm::quat(1, 0, 0, 0);
}
glm::vec3 CameraManager::GetCurCameraEulerAngles() const {
    const Node* node = CurrentNode("GetCurCameraEulerAngles --- mCurCameraData  == null");
    // Worked out from the rotation, so the angles may differ from those once set and still
    // describe the same direction.
    return node ? engine::ToEuler(node->Rotation()) : glm::vec3(0);
}
glm::vec3 CameraManager::GetCurCameraRight() const {
    const Node* node = CurrentNode("GetCurCameraRight --- mCurCameraData  == null");
    // The zero default is no direction; a caller that normalises it without a test divides by
    // zero. The same holds for up and forward.
    return node ? node->Right() : glm::vec3(0);
}
glm::vec3 CameraManager::GetCurCameraUp() const {
    const Node* node = CurrentNode("GetCurCameraUp --- mCurCameraData  == null");
    return node ? node->Up() : glm::vec3(0);
}
glm::vec3 CameraManager::GetCurCameraForward() const {
    const Node* node = CurrentNode("GetCurCameraForward --- mCurCameraData  == null");
    return node ? node->Forward() : glm::vec3(0);
}
float CameraManager::GetCurCameraFOV() const {
    const Camera* camera = Current("GetCurCameraFOV --- mCurCameraData  == null");
    return camera ? camera->fieldOfView : 0;
}
bool CameraManager::GetCurCameraActiveState() const {
    const Node* node = CurrentNode("GetCurCameraActiveState --- mCurCameraData  == null");
    // Asks about the node, while GetCurCameraEnableState asks about the camera component on it;
    // one may be on while the other is off.
    return node && node->Active();
}
bool CameraManager::GetCurCameraEnableState() const {
    const Camera* camera = Current("GetCurCameraEnableState --- mCurCameraData  == null");
    return camera && camera->Enabled();
}
glm::vec3 CameraManager::CurCameraScreenToWorldPoint(glm::vec3 point) const {
    const Camera* camera = Current("CurCameraScreenToWorldPoint --- mCurCameraData  == null");
    return camera ? camera->ScreenToWorld(point) : glm::vec3(0);
}
glm::vec3 CameraManager::CurCameraWorld2ScreenPoint(glm::vec3 point) const {
    const Camera* camera = Current("CurCameraWorld2ScreenPoint --- mCurCameraData  == null");
    return camera ? camera->WorldToScreen(point) : glm::vec3(0);
}
glm::vec3 CameraManager::CurCameraWorld2ViewportPoint(glm::vec3 point) const {
    const Camera* camera = Current("CurCameraWorld2ViewportPoint --- mCurCameraData  == null");
    return camera ? camera->WorldToViewport(point) : glm::vec3(0);
}
engine::Ray CameraManager::CurCameraScreenPoint2Ray(glm::vec3 point) const {
    const Camera* camera = Current("CurCameraScreenPoint2Ray --- mCurCameraData  == null");
    return camera ? camera->ScreenToRay(point) : engine::Ray{glm::vec3(0), glm::vec3(0)};
}
bool CameraManager::CheckCurCameraLook(glm::vec3 point) const {
    const Camera* camera = Current("CheckCurCameraLook --- mCurCameraData  == null");
    return camera && GameUtils::CheckLook(*camera, point);
}
std::optional<std::array<engine::Plane, 6>> CameraManager::CurCameraCalculateFrustumPlanes() const {
    const Camera* camera = Current("CurCameraCalculateFrustumPlanes --- mCurCameraData  == null");
    if (!camera) return std::nullopt;
    // The product applies the view first and the projection second, taking world points to clip
    // space, so the planes come out in world space. No planes could serve as a harmless default,
    // hence the optional.
    return engine::FrustumPlanes(camera->Projection() * camera->WorldToCamera());
}
Ref<CameraShake> CameraManager::GetCurCameraShakeComponent() const {
    constexpr std::string_view warning = "GetCurCameraShakeComponent --- mCurCameraData  == null";
    const Node* node = CurrentNode(warning);
    if (!node) return nullptr;
    const auto shake = node->Get<CameraShake>();
    // The same text as for a missing camera, so the log does not tell the two cases apart.
    if (!shake) Logger::Warn(warning);
    return shake;
}

// Any registered camera.

glm::vec3 CameraManager::GetCameraPosition(const std::string& vName) {
    const CameraData* data = Find(vName, "GetCameraPosition --- ");
    // Works on cameras that are switched off as well, since Find asks only whether the camera
    // lives.
    return data ? data->mCamera->GetNode().LocalPosition() : glm::vec3(0);
}

void CameraManager::SetCameraPostion(const std::string& vName, glm::vec3 position) {
    const CameraData* data = Find(vName, "SetCameraPostion --- ");
    if (data) data->mCamera->GetNode().SetLocalPosition(position);
}

}  // namespace client
