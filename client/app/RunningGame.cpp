/*
 * Sets up the game's managers and then drives them, frame by frame, in a fixed order of steps.
 * Just one object acts as the game at a time: the frame steps and the clean-up of shared state are
 * skipped by an object that is not Instance. Leaving the game, by logout or after a dropped
 * update, goes through BeginAgain, which destroys the node and asks for the start-up scene.
 */
#include "client/app/RunningGame.h"

#include "client/core/EventSystem.h"
#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/core/TimeScaleMgr.h"
#include "client/input/InputManagerEx.h"
#include "client/lists/UITarvoGridLua.h"
#include "client/lists/UITarvoIrregularityIndexGridLua.h"
#include "client/lists/UITarvoRoundGridLua.h"
#include "client/lists/UITarvoRoundScaleGridLua.h"
#include "client/lists/UITarvoRoundSectorGridLua.h"
#include "client/lua/LuaManager.h"
#include "client/objects/AniHeightManager.h"
#include "client/objects/ObjManagerEx.h"
#include "client/platform/PlatformHelper.h"
#include "client/render/CameraStackManager.h"
#include "client/render/EffectManager.h"
#include "client/render/TarvoScene.h"
#include "client/resources/AndroidHelper.h"
#include "client/resources/ComplexObjectPool.h"
#include "client/resources/vessa/Assets.h"
#include "client/resources/vessa/WebBundle.h"
#include "client/scenes/SceneLoader.h"
#include "client/scenes/SceneQueue.h"
#include "client/scenes/SceneSets.h"
#include "client/sound/LipMgr.h"
#include "client/story/TimelineMgr.h"
#include "client/tracks/TrackManager.h"
#include "client/ui/UIRootLua.h"
#include "client/update/GameStart.h"
#include "engine/asset/Scenes.h"
#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/object/World.h"
#include "engine/platform/Plugin.h"
#include "engine/widget/WidgetEventDelegate.h"

namespace client {
namespace {

/// Runs one step of a frame. An exception in it does not keep the next step from running.
void Do(const char* step, const auto& work) {
    try {
        work();
    } catch (...) {
        // The exception ends here as an error line with the step's name, such as "lists: ...", and
        // the step is tried again in the next frame.
        Logger::Error("{0}: {1}", step, engine::CaughtText());
    }
}

}  // namespace

// An object that cannot become the instance stops before it adds any manager or touches shared
// state. The statics reset below outlive a game, so each new one has to put them back itself.
void RunningGame::OnCreate() {
    if (!BecomeInstance()) return;
    // The game before may have ended in a fight at double speed.
    TimeScaleMgr::Instance = {};
    TimeScaleMgr::Instance.SetTimeScale();
    vessa::WebBundle::ClearCache();
    mMgrList = {&EffectManager::Instance()};
    managerObj->Add<LuaManager>();
    managerObj->Add<InputManagerEx>();
    managerObj->Add<SceneLoader>();
    managerObj->Add<SceneSets>();
    managerObj->Add<SceneQueue>();
    GetNode().Add<TrackManager>();
    CameraStackManager::RuntimeInitializeModule();
    // Registered with this object as the key, by which OnDestroy takes it out again. Without that,
    // the static event would keep an entry for a game that is gone.
    TarvoScene::onShadowReset.Add(this, [] { ObjManagerEx::Instance().ResetBlobShadow(); });
    PlatformHelper::Initialize();
}

void RunningGame::OnStart() {
    // Without settings the log level stays as it was.
    if (GameSetting::Instance) Logger::LogLevel = GameSetting::Instance->LogLevel;
}

void RunningGame::OnFrame() {
    // A second root object must not drive the shared managers twice in a frame.
    if (Instance != *this) return;
    if (engine::Input::Current().IsPressed(engine::Key::Escape)) Do("exit", PlatformHelper::Exit);
    Do("orientation", [this] { TellOrientation(); });
    Do("managers", [this] { TickManagers(); });
    Do("lists", UITarvoGridLua::DoUpdate);
    Do("drums", UITarvoRoundGridLua::DoUpdate);
    Do("scaled drums", UITarvoRoundScaleGridLua::DoUpdate);
    Do("fans", UITarvoRoundSectorGridLua::DoUpdate);
    Do("objects", [] { ObjManagerEx::Instance().Update(); });
    Do("touches", [] { InputManagerEx::Instance->DoUpdate(); });
    Do("scaled lists", UITarvoIrregularityIndexGridLua::DoUpdate);
    Do("lip sync", [] { LipMgr::Instance().UpdateLip(); });
    // What the start needs is dropped at once, by StartupLogic.
    if (!GameStart::Instance) Do("updates", vessa::Assets::RenewDamagedUpdates);
}

void RunningGame::TellOrientation() {
    const engine::Orientation now = engine::ThisDevice().orientation;
    // The exchange stores the new value and compares the old one, so a turn is told once and not
    // in each frame. mOrientation starts with the device's own orientation, so the first frame
    // tells nothing unless it has changed since.
    if (std::exchange(mOrientation, now) != now)
        EventSystem::Instance().PushEvent(EventID::Event_OrientationChange, static_cast<std::int32_t>(now));
}

void RunningGame::OnLate() {
    // The same guard as in OnFrame, since these steps work on shared managers too.
    if (Instance != *this) return;
    Do("objects", [] { ObjManagerEx::Instance().LateUpdate(); });
    Do("model heights", [] { AniHeightManager::Instance().Update(); });
    Do("clicks", engine::WidgetEventDelegate::RunClicks);
}

void RunningGame::OnDestroy() {
    TarvoScene::onShadowReset.Remove(this);
    // Only the acting game may clear the shared objects, pools and questions; a surplus object
    // would otherwise empty them under the running one.
    if (Instance == *this) {
        ObjManagerEx::Instance().RemoveEverything();
        // The next game may begin with an update, which the instances there would not show.
        ComplexObjectPool::ChangeSceneClearPool();
        engine::Plugin::Current().CloseQuestions();
    }
    Game::OnDestroy();
}

// The way back for a signed-in player: logout and the timeline's end come before BeginAgain, which
// destroys the game they belong to.
void RunningGame::EnterStartup() {
    PlatformHelper::UserLogout();
    // While the scripts still hear of it.
    if (TimelineMgr::Instance) TimelineMgr::Instance->Close();
    BeginAgain();
}

// Needs a living Instance, which it does not check. StartupLogic also calls it directly, without a
// logout, after dropping damaged updates.
void RunningGame::BeginAgain() {
    engine::DestroyNow(Instance->GetNode());
    // Its windows outlive their scene, and would stand behind the updater's.
    if (UIRootLua::Instance) engine::Destroy(UIRootLua::Instance->GetNode());
    // The scene is only asked for here, so the caller still runs to its end. Single mode has it
    // replace the open scenes.
    engine::LoadSceneLater("Scene/Startup", engine::SceneMode::Single);
}

void RunningGame::openDownload() {
    // The flag is set before the platform is called, and closeDownload() mirrors this order.
    isOpenDownload = true;
    AndroidHelper::LBOpenDownload();
}

void RunningGame::closeDownload() {
    isOpenDownload = false;
    AndroidHelper::LBCloseDownload();
}

}  // namespace client
