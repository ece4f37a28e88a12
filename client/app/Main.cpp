#include <chrono>
#include <cstdio>
#include <thread>

#include "client/app/Connections.h"
#include "client/app/Options.h"
#include "client/app/Registration.h"
#include "engine/asset/Bundle.h"
#include "engine/asset/Content.h"
#include "engine/asset/Scenes.h"
#include "engine/audio/AudioDevice.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/gui/Gui.h"
#include "engine/input/Input.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/SimulatedPlugin.h"
#include "engine/render/Display.h"
#include "engine/run/Loop.h"
#include "engine/widget/WidgetCamera.h"

namespace {

using namespace client;
using namespace engine;

constexpr std::string_view ApplicationName = "game-client";
constexpr int HeadlessFrames = 300;
constexpr std::chrono::microseconds FrameTime{1'000'000 / 60};
constexpr const char* StartScene = "Scene/Startup";

void SetFolders(const Options& options) {
    Folders folders = DefaultFolders(options.content, ApplicationName);
    if (!options.data.empty()) {
        folders.persistent = options.data / "Android/data" / ApplicationName / "files";
        folders.cache = options.data / "Android/data" / ApplicationName / "cache";
    }
    SetAppFolders(std::move(folders));
}

/// The scene's own bundle is all that start-up needs before the bundle loader runs.
std::shared_ptr<Bundle> OpenStartScene(const Options& options) {
    if (!options.loose.empty()) {
        Content::Current().SetLooseFolder(options.loose);
        return nullptr;
    }
    return Bundle::Open(options.content / "scene_startup.bundle");
}

/// Where there is no platform SDK, a file that came with the content answers in its place.
void OpenPlugin(const Options& options, Loop& loop) {
    if (const auto answers = ReadFile(options.content / "platform.json"))
        Plugin::SetCurrent(std::make_unique<SimulatedPlugin>(*answers));
    Plugin::DeliverIn(loop);
}

int Run(const Options& options) {
    SetFolders(options);
    RegisterEverything();
    ConnectParts();

    Loop loop;
    Display display(
        loop, {options.headless ? DeviceKind::Headless : DeviceKind::Window, options.width, options.height, "Game"});
    const bool hasWindow = display.Device().Window() != nullptr;
    AudioDevice audio(loop, hasWindow ? AudioDevice::Output::Speakers : AudioDevice::Output::Silent);
    Gui gui(loop);
    Input::Current().RunIn(loop);
    WidgetCamera::RunIn(loop);
    OpenPlugin(options, loop);
    const auto startBundle = OpenStartScene(options);

    const auto scene = LoadSceneLater(StartScene, SceneMode::Single);
    scene->Finish();
    if (!scene->Result().IsLoaded()) return 1;

    const int frames = options.frames || hasWindow ? options.frames : HeadlessFrames;
    loop.FollowMachineClock();
    auto due = std::chrono::steady_clock::now();
    for (int frame = 0; !loop.IsQuitting() && (frames == 0 || frame < frames); ++frame) {
        loop.StepNow();
        due = std::max(due + FrameTime, std::chrono::steady_clock::now() - FrameTime);
        std::this_thread::sleep_until(due);
    }
    Preferences::Current().Save();

    if (!hasWindow) {
        if (!display.SaveLastFrame(options.picture)) return 1;
        std::printf("The last frame is in %s\n", std::filesystem::absolute(options.picture).c_str());
    }
    return 0;
}

}  // namespace

int main(int count, char** arguments) {
    const auto options = ReadOptions(count, arguments);
    if (!options) return count == 2 && std::string_view(arguments[1]) == "--help" ? 0 : 2;
    try {
        return Run(*options);
    } catch (...) {
        LogCaught("start");
        return 1;
    }
}
