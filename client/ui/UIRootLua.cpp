/*
 * Opens, hides and destroys windows by name, and runs the masks, the UI camera and the touch
 * effects around them. Each name has an entry in UIFrames with two states: State is what the
 * scripts want, resState how far the window has come. ShowUiByType brings a hidden window back or
 * builds a new one through Open and PutUp; CloseUI hides or destroys it. Scripts and signal
 * listeners run in the middle of these steps and may call back in, so the code checks State and UI
 * again after them.
 */
#include "client/ui/UIRootLua.h"

#include <filesystem>
#include <stdexcept>

#include "client/camera/CameraManager.h"
#include "client/core/GameLayer.h"
#include "client/core/Logger.h"
#include "client/core/TTF.h"
#include "client/lua/LuaCall.h"
#include "client/resources/ComplexObjectPool.h"
#include "client/scenes/SceneSets.h"
#include "client/ui/fit/ScreenFits.h"
#include "engine/animate/NodeTween.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/widget/WidgetButton.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetEvents.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetRoot.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTweens.h"

namespace client {

using engine::Node;
using engine::Ref;
using engine::Search;

namespace {

/// Where hidden windows wait.
constexpr glm::vec3 maxVec3{10000, 10000, 10000};

void SetPanelAlpha(const Node& window, float alpha) {
    if (const auto panel = window.Get<engine::WidgetPanel>()) panel->SetAlpha(alpha);
}

/// It stays alive, far away and transparent.
void PutAway(Node& window) {
    window.SetLocalPosition(maxVec3);
    SetPanelAlpha(window, 0);
}

/// Logs what should hear touches, but that no finger can reach.
void TellDeaf(const Node& window) {
    for (const auto& button : window.GetAllBelow<engine::WidgetButton>(Search::All))
        if (!button->GetNode().Get<engine::Collider>())
            Logger::Error("{0}: the button needs a collider to be pressed", button->GetNode().Path());
    for (const auto& collider : window.GetAllBelow<engine::Collider>(Search::All)) {
        const Node& node = collider->GetNode();
        if (node.Layer() != GAMELAYER::Number(GAMELAYER::UI) && engine::HearsTouches(node))
            Logger::Error("{0}: what is touched must be on the layer \"UI\"", node.Path());
    }
}

/// Logs what is never drawn.
void TellUnseen(const Node& window) {
    const bool hasWidgets =
        window.GetBelow<engine::WidgetBasicSprite>(Search::All) || window.GetBelow<engine::WidgetLabel>(Search::All);
    if (hasWidgets && !window.Get<engine::WidgetPanel>())
        Logger::Error("{0}: its root needs a WidgetPanel, or nothing of the window is drawn", window.Path());
    // A tester may have switched off what all cameras draw.
    if (window.GetBelow<engine::Camera>(Search::All) || CameraManager::UICamera->cullingMask == 0) return;
    for (const auto& panel : window.GetAllBelow<engine::WidgetPanel>(Search::All))
        if (!engine::WidgetCamera::Shows(*CameraManager::UICamera, panel->GetNode()))
            Logger::Error("{0}: a panel must be on the layer \"UI\", or nothing of it is drawn",
                          panel->GetNode().Path());
}

/// Running tweens would bring the window back from where it is hidden.
void EndTweens(Node& window) {
    // Only one-shot tweens that are still running are brought to their end. Finishing one may set
    // off handlers that destroy another in the list, hence the check of each.
    for (const auto& tween : window.GetAll<engine::WidgetTweener>())
        if (tween && tween->Enabled() && tween->style == engine::WidgetTweener::Style::Once) tween->Finish();
    engine::FinishTweens(window);
}

void CloseSceneCamera() {
    const auto cameras = CameraManager::Instance;
    if (cameras && cameras->HasCurCamera()) cameras->CloseCurCamera(true);
}

/// Opens the camera that "Scene", "Fight" or "Timeline" stands for.
void OpenSceneCamera(const std::string& cameraType) {
    // The name stays empty for an unknown type, or for "Scene" while no scene is shown; then no
    // camera is opened.
    std::string name;
    const auto sets = SceneSets::Instance;
    if (cameraType == "Scene" && sets && sets->GetNowShow()) name = sets->GetNowShow()->ScenPath;
    if (cameraType == "Fight") name = CameraManager::FightCameraName;
    if (cameraType == "Timeline") name = CameraManager::TimelineCameraName;
    if (!name.empty() && CameraManager::Instance) CameraManager::Instance->OpenCamera(name);
}

}  // namespace

void UIRootLua::OnCreate() {
    // The windows of a game that was left for the start-up scene.
    if (Instance) engine::Destroy(Instance->GetNode());
    // Set after the old root was given up and before anything below uses it. The UI camera must be
    // known before the first window opens, because TellUnseen reads it.
    Instance = this;
    CameraManager::UICamera = GetUICamara();
    engine::World::Current().KeepThroughLoads(GetNode());
    ComplexObjectPool::UIRoot = GetNode();
    mTouchEffects.Load(ParticleRoot, particleBackgroundWidget);
    if (PopMask) PopMask->SetActive(true);
    if (!UIRoot) Logger::Error("root not find");
    if (!GetNode().Get<engine::WidgetPanel>())
        Logger::Error("{0}: the root of the windows needs a WidgetPanel, or none fits the screen", GetNode().Path());
}

// Windows.

void UIRootLua::ShowUiByType(int type, const std::string& uiName, int x, int y, int z, int swallow, int isShowBg,
                             int isHideSceneCam, int uiId) {
    // The mask follows each call, even one for a window that is already open and returns below.
    ReferenceBgColider(type, swallow, isShowBg);
    Logger::RecordUpdateBindingDataCount("开启了：" + uiName);
    // Makes the entry on first use. Entries are not erased, and a std::map keeps references valid
    // when others are added, so this one holds while scripts open more windows.
    UIObject& window = UIFrames[uiName];
    if (window.State == UIState::Open) return;
    // Checked before State becomes Open, or a later call with a valid layer would return as if the
    // window were already there. A hidden window skips the check: it stays below its old parent.
    if (!window.UI && (type < 0 || type >= static_cast<int>(list.size())))
        throw std::out_of_range(engine::Format("{0}: there is no layer {1}", {uiName, type}));

    window.State = UIState::Open;
    // A script closed the window while it was being built and now wants it again. Setting State
    // back is enough, as Open reads it at the end; the position and uiId of the first request stay
    // in force.
    if (window.resState == ResState::Loading) return;
    window.request = {type, {x, y, z}, isHideSceneCam == 1, uiId};
    if (window.UI) {
        if (isHideSceneCam == 1) CloseSceneCamera();
        window.UI->SetLocalPosition(window.request.position);
        SetPanelAlpha(*window.UI, 1);
        window.UI->SetActive(true);
        LuaCall::Do(LuaFunc::UiManagerOnShow, uiName, uiId);
    } else {
        Open(uiName, window);
    }
}

// Builds a window that does not exist yet. State is already Open here, and a window that cannot be
// built goes back to Close, so that the next ShowUiByType tries again.
void UIRootLua::Open(const std::string& uiName, UIObject& window) {
    std::shared_ptr<engine::Asset> asset;
    // Held locally until the window stands: on an early return the ticket ends with this call,
    // otherwise window.load keeps it until DestroyWindow.
    LoadTicket load = LoadTicket::Now(uiName, [&](const auto& loaded) { asset = loaded; });
    const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
    const Ref<Node> dad = list.at(window.request.type);
    if (!source)
        Logger::Error(asset ? "{0}, goRes is null" : "{0}, resObj is null", uiName);
    else if (!dad)
        engine::LogError("dad is null, uiName:" + uiName);
    if (!source || !dad) {
        window.State = UIState::Close;
        return;
    }

    // Until the window stands, the scripts only change what is wanted of it.
    window.resState = ResState::Loading;
    const Ref<Node> instance = PutUp(*source, dad, window.request.position, source->Root().LocalRotation());
    // Nothing that the listeners throw may get past this point: resState would stay Loading, and
    // later calls of ShowUiByType would return without opening anything.
    engine::Guarded(*this, [&] {
        ResolutionFix(*instance);
        TellDeaf(*instance);
        TellUnseen(*instance);
        onWindowBuilt(*instance);
    });
    window.UI = instance;
    window.load = std::move(load);
    window.resState = ResState::Finish;
    // CloseUI found no UI during the build and could only set State. The window is then destroyed,
    // even if the script asked to hide it. UI has to be set before this, as DestroyWindow uses it.
    if (window.State == UIState::Close) return DestroyWindow(uiName, window);

    // Done this late so that the scene stays visible until the window covers it, and a window
    // closed during its build leaves the scene camera alone.
    if (window.request.isHideSceneCam) CloseSceneCamera();
    const auto camera = instance->GetBelow<engine::Camera>();
    window.HaveCamera = camera && CameraManager::Instance;
    // Registered under the name of the window, by which DestroyWindow removes it.
    if (window.HaveCamera) CameraManager::Instance->AddCamera(uiName, camera, false);
    LuaCall::Do(LuaFunc::UiManagerOnShow, uiName, window.request.uiId);
}

// The root takes the given position and rotation and a scale of 1, whatever the template had. The
// texts are set in the same step, before any script can read or change them.
Ref<Node> UIRootLua::PutUp(const engine::Template& source, Ref<Node> dad, glm::vec3 position, glm::quat rotation) {
    // Before its components wake: the first values of the scripts may be places in the world, or replace these texts.
    const Ref<Node> instance = engine::Instantiate(source.Root(), dad, [&](Node& node) {
        node.SetLocalPosition(position);
        node.SetLocalRotation(rotation);
        node.SetLocalScale(glm::vec3(1));
        InitDictionaryLable(node);
    });
    instance->SetActive(true);
    if (!dad->ActiveInHierarchy()) {
        // Below a hidden node its components would not wake: they do while it stands alone.
        instance->SetParent(nullptr);
        instance->SetParent(dad);
    }
    return instance;
}

// The scene camera comes back even when no window of that name is known. A hidden window can be
// closed again with cleanRes 1, which destroys it.
void UIRootLua::CloseUI(const std::string& uiName, int, int cleanRes, int isHideSceneCamera,
                        const std::string& cameraType) {
    if (isHideSceneCamera == 1) OpenSceneCamera(cameraType);
    Logger::RecordUpdateBindingDataCount("关闭了：" + uiName);
    const auto found = UIFrames.find(uiName);
    if (found == UIFrames.end()) return;
    UIObject& window = found->second;
    // Set before the check of UI, because this is how Open learns that a window still being built
    // is no longer wanted.
    window.State = UIState::Close;
    if (!window.UI) return;
    cleanRes == 1 ? DestroyWindow(uiName, window) : HideWindow(window);
}

void UIRootLua::CloseUI() {
    engine::Start(*this, EndLoading());
}

// Changes nothing itself: the listeners of onLoadingOver do the hiding, 0.3 s after the call.
engine::Routine UIRootLua::EndLoading() {
    co_await engine::Seconds(0.3);
    onLoadingOver();
}

// Each step may run scripts, so the wish is checked anew after each. If letting go of a button
// makes a script call ShowUiByType, State is Open again, and going on would move a window away
// that was just shown.
void UIRootLua::HideWindow(UIObject& window) {
    // Scripts hear of what ends here, and may open the window again or destroy it.
    const auto isWanted = [&] { return window.State == UIState::Close && window.UI; };
    engine::WidgetCamera::LetGo(*window.UI);
    if (isWanted()) onWindowHides(*window.UI);
    if (isWanted()) EndTweens(*window.UI);
    if (!isWanted()) return;
    PutAway(*window.UI);
}

// Listeners of onWindowGoes still find the whole window. Afterwards UI is null and resState None,
// so the next ShowUiByType builds it afresh through Open.
void UIRootLua::DestroyWindow(const std::string& uiName, UIObject& window) {
    // The flag is cleared along with the test, so the camera is removed once even if a listener
    // leads back here.
    if (std::exchange(window.HaveCamera, false) && CameraManager::Instance)
        CameraManager::Instance->RemoveCamera(uiName);
    onWindowGoes(*window.UI);
    // It goes at the end of the frame, and another window may take its place before.
    if (window.UI) PutAway(*window.UI);
    engine::Destroy(window.UI);
    window.UI = nullptr;
    window.load = {};
    window.resState = ResState::None;
}

// Looks up with find, because operator[] would add an entry for a name that was merely asked
// about.
const UIRootLua::UIObject* UIRootLua::GetUIFrame(const std::string& uiName) const {
    const auto found = UIFrames.find(uiName);
    return found == UIFrames.end() ? nullptr : &found->second;
}

// Only types 0 and 1 touch the mask, and type 0 switches both parts off. For type 1 the collider
// is on when swallow is 0, so swallow 0 with isShowBg 0 stops touches without darkening anything.
void UIRootLua::ReferenceBgColider(int type, int swallow, int isShowBg) {
    if (!PopMask || (type != 0 && type != 1)) return;
    PopMask->Get<engine::BoxCollider>()->SetEnabled(type == 1 && swallow == 0);
    PopMask->Get<engine::WidgetSprite>()->SetEnabled(type == 1 && isShowBg == 1);
}

// The order matters: the fits change sizes, the anchors follow those sizes, and the colliders are
// cut to the widgets that result. Of each kind of fit, one component is used.
void UIRootLua::ResolutionFix(Node& trans) {
    const std::initializer_list<Ref<ScreenFit>> fits = {
        trans.GetBelow<CallPanelResolution>(Search::All), trans.GetBelow<BackGroundResolution>(),
        trans.GetBelow<ContentResolution>(Search::All), trans.GetBelow<ContentSizeResolution>(Search::All)};
    for (const auto& fit : fits)
        if (fit) fit->Fix();
    engine::WidgetRect::AnchorAll(trans.GetAllBelow<engine::WidgetRect>(Search::All));
    for (const auto& widget : trans.GetAllBelow<engine::Widget>(Search::All))
        if (widget->autoResizeBoxCollider) widget->ResizeCollider();
}

void UIRootLua::InitDictionaryLable(Node& trans) {
    for (const auto& label : trans.GetAllBelow<engine::WidgetLabel>(Search::All)) label->InitDictionary();
}

// Masks over the whole screen.

void UIRootLua::ShowNetBlcok(bool isShow) {
    NetBlock->SetActive(isShow);
    // Hides the image in both cases, so ShowBlcokImage has to come after this call to have an
    // effect.
    BlockImage->SetActive(false);
}

void UIRootLua::ShowBlcokImage() {
    BlockImage->SetActive(true);
}

// A result also proves that CavaSwitchMask is set, which the callers rely on when they switch it
// on.
Ref<engine::WidgetTweenAlpha> UIRootLua::SwitchTween() const {
    return CavaSwitchMask ? CavaSwitchMask->Get<engine::WidgetTweenAlpha>() : nullptr;
}

void UIRootLua::BeginKnightSceneSwitch(int state) {
    const auto tween = SwitchTween();
    if (!tween) return;
    TimeDispatcher& timers = TimeInstance::instance();
    // A hide still pending from an earlier fade-out would otherwise switch the mask off in the
    // middle of the new fade.
    timers.UnregisterTimedEvent(std::exchange(closeSwitchMask, nullptr));
    if (state != 0) {
        tween->PlayReverse();
        const auto hide = [mask = CavaSwitchMask] {
            if (mask) mask->SetActive(false);
        };
        // The mask goes off after half the duration: with a tween of 1 s, after 0.5 s. The
        // callback holds its own Ref to the mask and not this root, which may be gone by then.
        closeSwitchMask = timers.RegisterTimedEvent(std::chrono::duration<double>(tween->duration * 0.5), hide);
    } else {
        tween->ResetForPlay();
        tween->PlayForward();
    }
    CavaSwitchMask->SetActive(true);
}

void UIRootLua::StopKnightSceneSwitch() {
    if (CavaSwitchMask) CavaSwitchMask->SetActive(false);
}

// Puts the mask at the end of its fade-in without playing it. The factor of 1 makes a later
// fade-out start from there, and the disabled tween no longer changes the value.
void UIRootLua::ImmediatelyBeginKnightSceneSwitch() {
    const auto tween = SwitchTween();
    if (!tween) return;
    TimeInstance::instance().UnregisterTimedEvent(std::exchange(closeSwitchMask, nullptr));
    tween->SetCurrentValueTo();
    tween->SetTweenFactor(1);
    tween->SetEnabled(false);
    CavaSwitchMask->SetActive(true);
}

// The camera.

Ref<engine::Camera> UIRootLua::GetUICamara() const {
    return UiCamera ? UiCamera->Get<engine::Camera>() : nullptr;
}

void UIRootLua::OnChangeUICameraVertical(bool state) {
    // An absolute angle, so repeated calls don't add up.
    if (UiCamera) UiCamera->SetLocalEuler({0, 0, state ? -90 : 0});
}

// Scales the pixels so that the height becomes the active height of the root. A screen of 1920 by
// 1080 with an active height of 720 gives 1280 by 720. Zero without a UIRoot.
glm::vec2 UIRootLua::ScreenSize() const {
    const glm::vec2 pixels = engine::WidgetCamera::ScreenSize();
    return UIRoot ? pixels * static_cast<float>(UIRoot->ActiveHeight()) / pixels.y : glm::vec2(0);
}

// The UI camera gives a viewport position from 0 to 1, and taking off 0.5 moves the origin to the
// middle. On a screen of 1280 by 720 units, (0.75, 0.5) becomes (320, 0). The depth is passed on
// unscaled.
glm::vec3 UIRootLua::ToScreen(glm::vec3 worldPoint) {
    if (!Instance) return glm::vec3(0);
    const glm::vec3 view = Instance->GetUICamara()->WorldToViewport(worldPoint);
    return {(glm::vec2(view) - 0.5f) * Instance->ScreenSize(), view.z};
}

// Debugging.

double UIRootLua::GetResourceSize(const std::string& path) {
    const std::string folder = engine::AppFolders().packaged.string(), file = folder + "/" + path;
    // Both paths are logged before the check, so they can be read for a missing file too.
    engine::LogError("[Error] streamingPath:  " + folder);
    engine::LogError("[Error] streamingCellPath:  " + file);
    std::error_code error;
    // The overload with an error code does not throw; a folder gives -1 as well.
    if (!std::filesystem::is_regular_file(file, error)) return -1;
    const double kilobytes = TTF::GetFileSize(file);
    Logger::Error("resourceSize:{0}", kilobytes);
    return kilobytes;
}

}  // namespace client
