#include "client/app/Application.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <thread>

#include "client/app/Registration.h"
#include "client/core/Define.h"
#include "client/core/GameSetting.h"
#include "client/core/Random.h"
#include "client/inspector/RuntimeHierarchy.h"
#include "client/render/CameraStackFeatures.h"
#include "client/resources/vessa/Assets.h"
#include "client/update/AutoUpdateLogic.h"
#include "client/update/GameStart.h"
#include "engine/asset/Content.h"
#include "engine/asset/Packer.h"
#include "engine/asset/Scenes.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/SpokenClip.h"
#include "engine/base/Files.h"
#include "engine/gui/FramePanel.h"
#include "engine/gui/PlatformBox.h"
#include "engine/input/Input.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/SimulatedPlugin.h"
#include "engine/render/PostEffects.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/Shader.h"
#include "engine/render/Texture.h"
#include "engine/widget/WidgetCamera.h"

namespace client {
namespace {

using namespace engine;

constexpr std::string_view ApplicationName = "game-client";
constexpr const char* StartScene = "Startup";
/// Loading goes on by one step in most frames, and nothing moves yet that would need an even pace.
constexpr std::chrono::microseconds StartFrameTime{4000};
constexpr const char* LevelKeywords[] = {"_RL_HIGH", "_RL_MED", "_RL_LOW"};

/// Plays a recording in place of a microphone.
void LetSpeak(const std::filesystem::path& sound) {
    const auto bytes = ReadFile(sound);
    const auto clip = bytes ? ReadAudioClip(*bytes, sound.string()) : nullptr;
    if (clip && !clip->HasFailed()) Microphone::SetCurrent(std::make_unique<SpokenClip>(clip));
}

/// Where there is no platform SDK, a file that came with the content answers in its place.
void OpenPlugin(const Options& options, Loop& loop) {
    if (const auto answers = ReadFile(options.content / "platform.json")) {
        auto plugin = std::make_unique<SimulatedPlugin>(*answers);
        if (!plugin->Microphone().empty()) LetSpeak(options.content / plugin->Microphone());
        Plugin::SetCurrent(std::move(plugin));
    }
    Plugin::DeliverIn(loop);
}

/// From the moment at which somebody is there, the player answers the questions of the platform. Before that, as on the
/// way to a place that is opened, the first answer counts.
void AskPlayer(Loop& loop, const Visit& visit) {
    loop.Add(Phase::Input, [&visit, box = Ref<Node>()]() mutable {
        if (box || !visit.IsThere()) return;
        box = NewNode("Platform");
        box->Add<PlatformBox>();
        World::Current().KeepThroughLoads(*box);
    });
}

void AnswerUpdater(Loop& loop) {
    loop.Add(Phase::Input, [] {
        const auto updater = AutoUpdateLogic::Instance;
        if (updater && updater->IsAsking()) updater->onClickMessageBoxYes();
    });
}

/// The overlay's buttons grow with the screen, and on a phone their texts would be too small to read otherwise.
float GuiFontSize() {
    constexpr float Least = 18, ItsScreenHeight = 720;
    const auto height = static_cast<float>(std::min(ScreenSize().x, ScreenSize().y));
    return std::max(Least, std::round(Least * height / ItsScreenHeight));
}

/// The client loads, and the player only waits for it. The updater's window may stay for long.
bool IsStarting() {
    return GameStart::Instance && GameStart::Instance->isGoingOn && !AutoUpdateLogic::Instance;
}

/// The engine's own lines know fewer levels.
void LimitConsole(Logger::LogLevelType level) {
    using Level = Logger::LogLevelType;
    if (level == Level::None) return SetLogToConsole(false);
    SetLogToConsole(level >= Level::Error     ? LogKind::Error
                    : level == Level::Warning ? LogKind::Warning
                                              : LogKind::Plain);
}

}  // namespace

Application::Preparation::Preparation(const Options& options) {
    Folders folders = DefaultFolders(options.content, ApplicationName);
    if (!options.data.empty()) {
        folders.persistent = options.data / "Android/data" / ApplicationName / "files";
        folders.cache = options.data / "Android/data" / ApplicationName / "cache";
    }
    // Authors' tools write into the tree that the game reads.
    if (!options.loose.empty()) folders.application = options.loose / "Assets";
    for (const auto& folder : {folders.persistent, folders.cache}) DropUnfinished(folder);
    SetAppFolders(std::move(folders));
    Define::UndoUnfinishedUpdate();
    RegisterEverything();
}

Application::Application(const Options& options)
    : mPreparation(options),
      mDisplay(mLoop,
               {options.headless ? DeviceKind::Headless : DeviceKind::Window, options.width, options.height, "Game"}),
      mHasWindow(mDisplay.Device().Window() != nullptr),
      mAudio(mLoop, mHasWindow ? AudioDevice::Output::Speakers : AudioDevice::Output::Silent),
      mGui(mLoop, GuiFontSize()),
      mVisit(mLoop, options, mHasWindow) {
    Input::Current().RunIn(mLoop);
    WidgetCamera::RunIn(mLoop);
    Preferences::SaveIn(mLoop);
    mDisplay.Pipeline().DefaultRenderer().features.push_back(std::make_shared<EditorFeatures>());
    OpenPlugin(options, mLoop);
    if (options.logLevel) LimitConsole(*options.logLevel);
    GameSetting::StartLogLevel = options.logLevel;
    GameSetting::StartsLoose = !options.loose.empty();
    GameSetting::onChange.Add(this, [this](Setting what, float value) { ApplySetting(what, value); });
    Define::DirectoryPort = options.port.value_or(Define::DirectoryPort);
    if (options.seed) RandomSeed::SetSeed(*options.seed);
    if (options.yes) AnswerUpdater(mLoop);
    OpenScene(options);
    // The overlay would cover the tree of an inspector.
    if (!options.scene.empty() && World::Current().FindAll<RuntimeHierarchy>().empty())
        NewNode("Frame")->Add<FramePanel>();
    if (mHasWindow) AskPlayer(mLoop, mVisit);
}

Application::~Application() {
    GameSetting::onChange.Remove(this);
    // What came after the last frame, when the game was told to end.
    Preferences::Current().Save();
}

void Application::OpenScene(const Options& options) {
    const std::string name = options.scene.empty() ? StartScene : options.scene;
    Content::Current().SetLooseFolder(options.loose);
    const auto open = [&](bool withUpdates) {
        if (options.loose.empty()) vessa::Assets::OpenFirst(BundleOfScene("Scene/" + name), withUpdates);
        const auto scene = LoadSceneLater("Scene/" + name, SceneMode::Single);
        scene->Finish();
        return scene->Result().IsLoaded();
    };
    const bool isUpdated = options.loose.empty() && Define::HasUpdates();
    if (open(isUpdated)) return;
    // An update that is damaged there must not keep the player out for good.
    if (vessa::Assets::HasDamagedUpdates()) vessa::Assets::DropUpdates();
    if (!isUpdated || !open(false)) throw std::runtime_error("The content has no scene " + name);
}

void Application::ApplySetting(Setting what, float value) {
    RenderSettings& render = mDisplay.Pipeline().settings;
    switch (what) {
        case Setting::TargetFrameRate:
            if (value > 0) mFrameTime = std::chrono::microseconds(static_cast<int>(1'000'000 / value));
            break;
        case Setting::VSyncCount:
            mRefreshes = static_cast<int>(value);
            break;
        case Setting::BlendWeights:
            render.boneCount = static_cast<int>(value);
            break;
        case Setting::AnisotropicFiltering:
            Texture::isSharpOnSlopes = value != 0;
            break;
        case Setting::LodBias:
            render.lodBias = value;
            break;
        case Setting::MaximumLODLevel:
            render.maximumLod = static_cast<int>(value);
            break;
        case Setting::PixelLightCount:
            render.pixelLightCount = static_cast<int>(value);
            break;
        case Setting::RenderLevel:
            for (int level = 0; level < 3; ++level)
                SetGlobalKeyword(LevelKeywords[level], level == static_cast<int>(value));
            break;
        case Setting::BloomFrozen:
            Bloom::freeze = value != 0;
            break;
        case Setting::DepthOfFieldFrozen:
            DepthOfField::freeze = value != 0;
            break;
        case Setting::RenderScale:
            mDisplay.Pipeline().renderScale = value;
            break;
        case Setting::PlanarReflection:
            SetGlobalKeyword("K_PLREF", value != 0);
            break;
        case Setting::MultiTouch:
            Input::Current().SetMultiTouch(value != 0);
            break;
        default:
            break;
    }
}

bool Application::Run(int frames) {
    mLoop.FollowMachineClock();
    auto due = std::chrono::steady_clock::now();
    for (int frame = 0; !mLoop.IsQuitting() && (frames == 0 || frame < frames); frame += mVisit.IsThere()) {
        mLoop.StepNow();
        const bool isStarting = IsStarting();
        const auto frameTime = isStarting ? std::min(StartFrameTime, mFrameTime) : mFrameTime;
        mDisplay.Device().WaitForScreen(isStarting ? 0 : mRefreshes);
        // At most one late frame is made up for.
        due = std::max(due + frameTime, std::chrono::steady_clock::now() - frameTime);
        std::this_thread::sleep_until(due);
    }
    // After the last of the wanted frames, too, there may be something to save.
    mLoop.Quit();
    return !mVisit.HasFailed();
}

}  // namespace client
