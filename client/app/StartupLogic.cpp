/*
 * Takes the game from the start-up scene to running scripts, one step at a time, while a progress
 * bar follows. Load walks the list of steps as a coroutine; a step that loads assets raises
 * mPending, and Load waits until the callbacks have brought it back to 0. Errors end up in
 * mFailure and signs of broken files in mIsDamaged, both looked at after each step. Damage is
 * answered by dropping the updates and starting over, other failures by a message that stops the
 * start.
 */
#include "client/app/StartupLogic.h"

#include "client/app/RunningGame.h"
#include "client/codec/TarvoProtocol.h"
#include "client/core/Define.h"
#include "client/core/Game.h"
#include "client/core/Logger.h"
#include "client/core/TTF.h"
#include "client/lua/LuaCall.h"
#include "client/lua/LuaManager.h"
#include "client/lua/ProxyLuaCall.h"
#include "client/platform/PlatformListener.h"
#include "client/render/CameraStackData.h"
#include "client/render/CameraStackManager.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/vessa/Assets.h"
#include "client/tables/Table.h"
#include "client/tables/TableDataMangaer.h"
#include "client/tables/TableHelper.h"
#include "client/tables/TableProtocol.h"
#include "client/ui/UIRootLua.h"
#include "client/update/GameStart.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetProgressBar.h"

namespace client {
namespace {

constexpr const char* Path = "UI2/Startup";
// Ids of localized texts: the first is shown by Begin, the second when LoadTables has finished.
constexpr int LoadingText = 671014, LoadedText = 671026;

}  // namespace

/// Work, the line for what it cost, and what the progress bar shows afterwards.
struct StartupLogic::Step {
    // Called with the object itself, so that pointers to member functions and the script lambdas
    // fit the same field.
    std::function<void(StartupLogic&)> work;
    // Null for steps that need no line from Load; those that load assets time and log themselves.
    const char* cost;
    float progress;
};

// The order matters. The script calls need the state that StartScripts sets up, and LoadTables
// comes last because it shows the closing text. Progress values must not fall from one row to the
// next, or the bar would run backwards. The list is built once, on the first call.
const std::vector<StartupLogic::Step>& StartupLogic::Steps() {
    const auto script = [](const char* name) { return [name](StartupLogic&) { ProxyLuaCall().Call(name); }; };
    static const std::vector<Step> steps = {
        {&StartupLogic::Begin, nullptr, 0.15f},
        {&StartupLogic::StartTimer, nullptr, 0.3f},
        {&StartupLogic::LoadTimeline, nullptr, 0.45f},
        {&StartupLogic::LoadUIRoot, nullptr, 0.6f},
        {&StartupLogic::LoadFightCamera, nullptr, 0.6f},
        {&StartupLogic::LoadFightWindow, nullptr, 0.7f},
        {&StartupLogic::LoadCameraStack, nullptr, 0.7f},
        {&StartupLogic::Preload, nullptr, 0.7f},
        {&StartupLogic::CopyTables, "Copy ProtoTableDicData", 0.75f},
        {&StartupLogic::StartScripts, "Load Global\\Main", 0.8f},
        {script("LoadTable"), "Load Table", 0.85f},
        {script("LoadFight"), "Load FightTable", 0.9f},
        {script("LoadLogic"), "Load Logic", 0.95f},
        {&StartupLogic::ResolveScripts, "Load LuaMain", 0.975f},
        {&StartupLogic::LoadTables, "Load Other", 1},
    };
    return steps;
}

void StartupLogic::OnStart() {
    versionLabel->SetText(Define::VersionText());
    engine::Start(this, Load());
}

// A newer object may already be the Instance, which must then stay. The bundle manager can be gone
// by now, hence the check.
void StartupLogic::OnDestroy() {
    if (Instance == *this) Instance = nullptr;
    if (MBundleManager::Instace) MBundleManager::Instace->Unload(Path);
}

// Writes to the same bar and line as the steps do, so whichever wrote last is what the player
// sees.
void StartupLogic::OnEventLoadOverProgress(const std::string& info, float progress) {
    loadingProgress->SetValue(progress);
    loadingInfo->SetText(info);
}

// Runs across many frames. It ends early in two cases, a fresh start after damage or a shown
// failure, and in both the scripts' game start is not called.
engine::Routine StartupLogic::Load() {
    for (const Step& step : Steps()) {
        if (step.cost) StartTimer();
        // An exception becomes mFailure and sets mPending to 0, so the wait that follows cannot
        // hang on a step that broke off.
        Try([&] { step.work(*this); });
        while (mPending > 0) co_await engine::NextFrame();
        // Comes before the failure check, because a missing asset sets both mIsDamaged and
        // mFailure. The message is shown only when there were no updates to drop.
        if (BeginAgainIfDamaged()) co_return;
        if (!mFailure.empty()) {
            ShowFailure();
            co_return;
        }
        if (step.cost) LogCost(step.cost);
        loadingProgress->SetValue(step.progress);
        // Gives the frame a chance to show the new progress before the next step, which may block
        // for a while.
        co_await engine::EndOfFrame();
    }
    // Once GameStart is gone, RunningGame begins to renew damaged updates in its frames.
    if (GameStart::Instance) engine::Destroy(GameStart::Instance->GetNode());
    // The object must outlast this call for the rest of the routine, as BeginAgainIfDamaged still
    // reads mIsDamaged.
    engine::Destroy(GetNode());
    CallGameStart();
    // Catches damage that came to light only while the scripts began.
    BeginAgainIfDamaged();
}

bool StartupLogic::BeginAgainIfDamaged() {
    // DropUpdates() is reached only when there is damage, from this object's own flag or from the
    // assets. When it returns false, starting over would meet the same files, so the caller goes
    // on to its failure check.
    if ((!mIsDamaged && !vessa::Assets::HasDamagedUpdates()) || !vessa::Assets::DropUpdates()) return false;
    // Has to come before the restart, so that the agreement is kept for the next start.
    GameStart::KeepAgreement();
    RunningGame::BeginAgain();
    return true;
}

void StartupLogic::Begin() {
    // An unknown text id leaves the line blank.
    loadingInfo->SetText(TTF::getLocalText(LoadingText).value_or(""));
}

void StartupLogic::LoadTimeline() {
    LoadNeeded({"UI2/TimelineMgr", "Timeline", "TimelineMgr resObj is null; bundle:UI2/TimelineMgr"},
               [this](const auto& asset) { Place(asset, "TimelineMgr"); });
}

void StartupLogic::LoadUIRoot() {
    LoadNeeded({"UI2/UIRootLua", "UIRootLua", "UIRootLua resObj is null ; bundle:UI2/UIRootLua"},
               [this](const auto& asset) { UIRootLua::InitDictionaryLable(*Place(asset, "UIRootLua")); });
}

void StartupLogic::LoadFightCamera() {
    LoadNeeded({"Camera/RoundFightCamera", "RoundFightCamera",
                "RoundFightCamera resObj is null ; bundle:Camera/RoundFightCamera"},
               [this](const auto& asset) { Place(asset, "RoundFightCamera"); });
}

// Nothing is placed; the window is only loaded ahead of its use. It is still needed, so its
// absence stops the start like that of the others.
void StartupLogic::LoadFightWindow() {
    LoadNeeded({"UI2/FightUI/RoundFightNew.prefab", "RoundFightNew",
                "RoundFightNew is null ; bundle:UI2/FightUI/RoundFightNew.prefab"},
               [](const auto&) {});
}

void StartupLogic::LoadCameraStack() {
    LoadNeeded({"Camera/CameraStackData.asset", "CameraStackData",
                "开始加载CameraStackData resObj is null; bundle:Camera / CameraStackData.asset"},
               [](const auto& asset) {
                   if (CameraStackManager::Instance)
                       CameraStackManager::Instance->FillResources(std::dynamic_pointer_cast<CameraStackData>(asset));
               });
}

/// A missing file does not hold up the others.
void StartupLogic::Preload() {
    // The full count is set before the first request, since a callback may come at once. Each
    // callback takes one off, also for a missing file: with three paths and one missing it goes 3,
    // 2, 1, 0 and the start continues. An empty list means no wait.
    mPending = static_cast<int>(PreloadRes.size());
    const engine::Ref<StartupLogic> self = this;
    for (const std::string& path : PreloadRes)
        MBundleManager::Instace->LoadAsync(path, [self, path](const std::shared_ptr<engine::Asset>& asset) {
            if (!asset) Logger::Error("{0}加载失败", path);
            if (!self) return;
            --self->mPending;
            self->LogCost("PreloadRes");
        });
}

void StartupLogic::CopyTables() {
    TTF::CopyLuaDatabase("ProtoTableDicData.dat");
    TTF::CopyLuaDatabase("ProtoTableDicKey.dat");
    // An update may have replaced them since the last start.
    TableProtocol::DestroyInstance();
    TableDataMangaer::Close();
    // Load reads this flag right after the step, so damaged tables lead to a fresh start before
    // any script runs.
    mIsDamaged = TableDataMangaer::IsDamaged();
}

void StartupLogic::StartScripts() {
    // Relies on the LuaManager that RunningGame::OnCreate has added.
    LuaManager::Instance->InitLua();
    LuaState* state = LuaManager::State();
    // Try in Load catches this and turns it into the failure message.
    if (!state) throw std::runtime_error("there is no script state");
    state->DoFile("Global\\Main.lua");
}

void StartupLogic::ResolveScripts() {
    // LoadMain runs first, so that its scripts are there when LuaCall::Init follows. CallGameStart
    // uses LuaCall afterwards.
    ProxyLuaCall().Call("LoadMain");
    LuaCall::Init();
}

void StartupLogic::LoadTables() {
    Table::Init();
    TableHelper::InitDictionary();
    TarvoProtocol::Instance().Init();
    Game::Instance->BeforeStartLoading();
    loadingInfo->SetText(TTF::getLocalText(LoadedText).value_or(""));
}

// Runs after all steps, outside Try. The scripts hear of the start first, then get the version,
// the clock with the screen size, and the platform's details.
void StartupLogic::CallGameStart() {
    LuaCall::Do(LuaFunc::GameStart);
    ProxyLuaCall().Call("GameSetting.SetVersion", Define::language, Define::platform, Define::channel,
                        Define::bigVersion, Define::smallVersion, Define::svnVersion);
    const glm::ivec2 screen = engine::ScreenSize();
    LuaCall::Do(LuaFunc::GameInit, LuaManager::GetNowTick(), screen.x, screen.y);
    LuaCall::Do(LuaFunc::OnGetPushToken, PlatformListener::platformPushToken);
    // The persistent folder is ".../PACKAGE/files".
    LuaCall::Do(LuaFunc::OnGetPackageName, engine::AppFolders().persistent.parent_path().filename().string());
}

// Loads one asset without which the game cannot start. Only one such load may be under way,
// because mPending is set to 1 and not counted up. The given function runs only with an asset that
// is there.
void StartupLogic::LoadNeeded(const Needed& needed,
                              const std::function<void(const std::shared_ptr<engine::Asset>&)>& loaded) {
    StartTimer();
    // Set before the request: if the callback came during LoadAsync, setting it afterwards would
    // leave Load waiting for good.
    mPending = 1;
    const engine::Ref<StartupLogic> self = this;
    const auto arrive = [self, needed, loaded](const std::shared_ptr<engine::Asset>& asset) {
        // The object may have been destroyed while the file was loading.
        if (!self) return;
        self->mPending = 0;
        if (!asset) {
            // A missing needed file counts as damage, so Load first tries to start over without
            // the updates.
            self->mIsDamaged = true;
            return self->Fail(needed.missing);
        }
        // The callback runs outside the Try in Load, so it needs its own to turn an exception into
        // mFailure.
        self->Try([&] { loaded(asset); });
        self->LogCost(needed.cost);
    };
    MBundleManager::Instace->LoadAsync(needed.path, arrive);
}

void StartupLogic::Try(const std::function<void()>& work) {
    try {
        work();
    } catch (...) {
        Fail(engine::CaughtText());
    }
}

engine::Ref<engine::Node> StartupLogic::Place(const std::shared_ptr<engine::Asset>& asset, const char* name) {
    // Throws std::bad_cast for an asset that is no template, which the Try around the callback
    // catches. The asset must not be null; LoadNeeded has checked that.
    const auto& source = dynamic_cast<const engine::Template&>(*asset);
    const engine::Ref<engine::Node> node = engine::Instantiate(source.Root());
    node->SetLocalPosition(glm::vec3(0));
    node->SetName(name);
    return node;
}

// Only records the failure and ends the wait. Load shows it once it runs on, and a later failure
// in the same step replaces the text.
void StartupLogic::Fail(const std::string& line) {
    Logger::Error("{0}", line);
    mFailure = line;
    mPending = 0;
}

// Stops GameStart from going on, then shows the message. Both widgets are optional, so a layout
// without them leaves just the log line.
void StartupLogic::ShowFailure() {
    if (GameStart::Instance) GameStart::Instance->isGoingOn = false;
    if (failureText) failureText->SetText(mFailure);
    if (failure) failure->SetActive(true);
}

void StartupLogic::Quit() {
    Game::Instance->QuitGame();
}

// There is one start time for all measurements, so a new call gives up the one before.
void StartupLogic::StartTimer() {
    t1 = engine::Time().Real();
}

void StartupLogic::LogCost(std::string_view label) const {
    // The clock counts in seconds: from 2.0 to 2.5 gives 500 ms, and fractions of a millisecond
    // are cut off.
    Logger::Debug("[Startup Loading]->{0} cost: {1}ms", label,
                  static_cast<std::int64_t>((engine::Time().Real() - t1) * 1000));
}

}  // namespace client
