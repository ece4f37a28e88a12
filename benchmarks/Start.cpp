/*
 * Times how long the client takes to its first window, once through Run with its pacing and once
 * by bare steps of the loop. Both sides read one freshly packed copy of the demo content, and a
 * new Application is made for each measurement.
 */
#include <unistd.h>

#include <filesystem>

#include "benchmarks/Road.h"
#include "client/app/Application.h"
#include "client/core/GameSetting.h"
#include "client/resources/vessa/Assets.h"
#include "client/ui/UIRootLua.h"
#include "engine/asset/Packer.h"

using namespace client;

namespace {

/// Seconds from the first frame of the demo to its log-in window.
double SecondsToLogin(const std::filesystem::path& content, const std::function<void(Application&)>& run) {
    Options options;
    options.content = content;
    options.data = content / "data";
    options.headless = true;
    double seconds = 0;
    {
        Application application(options);
        engine::Loop& loop = application.GetLoop();
        loop.Add(engine::Phase::Input, [] { GameSetting::Instance->UpdateEnable = false; });
        // The event is static and outlives the loop, so the handler is taken out again before the
        // block ends.
        UIRootLua::onWindowBuilt.Add(&loop, [&](engine::Node&) { loop.Quit(); });
        // The application is already built here, so its constructor, which opens the scene, stays
        // outside the time.
        seconds = Seconds([&] { run(application); });
        UIRootLua::onWindowBuilt.Remove(&loop);
    }
    // Comes after the application is gone, so that the next measurement opens its bundles anew.
    vessa::Assets::Clear();
    return seconds;
}

const Roads start("start", [] {
    const auto content = std::filesystem::temp_directory_path() / ("client-start-" + std::to_string(getpid()));
    engine::Pack("demo/content", content);
    std::filesystem::copy("demo/content/Game.ver", content);
    CompareTimes(
        "from the first frame to the log-in window", "the same frames without a clock",
        [&] { return SecondsToLogin(content, [](Application& application) { application.Run(0); }); },
        [&] {
            return SecondsToLogin(content, [](Application& application) {
                while (!application.GetLoop().IsQuitting()) application.GetLoop().Step();
            });
        });
    std::filesystem::remove_all(content);
});

}  // namespace
