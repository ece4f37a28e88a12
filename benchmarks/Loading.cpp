/*
 * Plays the demo against a local server from the log-in to the first duel, and compares the
 * processor time of its longest visible frame with a thirtieth of a second. The run first builds a
 * content folder of its own; then Player steps the application at about 60 frames a second while
 * scripts open the duel and make a move. The version address and the environment variable are
 * global, so they are reset at the end, once the application is gone.
 */
#include <time.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <thread>

#include "benchmarks/DriverCalls.h"
#include "benchmarks/Road.h"
#include "client/app/Application.h"
#include "client/core/Define.h"
#include "client/core/GameSetting.h"
#include "client/loading/LoadingLogic.h"
#include "client/lua/LuaManager.h"
#include "client/lua/ScriptValues.h"
#include "client/resources/vessa/Assets.h"
#include "client/ui/UIRootLua.h"
#include "demo/server/GameServer.h"
#include "engine/asset/Packer.h"
#include "engine/base/Files.h"

using namespace client;
namespace fs = std::filesystem;

namespace {

/// What this thread alone has worked, however busy the machine is.
double ProcessorSeconds() {
    timespec spent{};
    // This clock stands still while the thread sleeps, so the pause between frames is not counted.
    // A reading of 2 s and 500,000,000 ns becomes 2.5.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &spent);
    return static_cast<double>(spent.tv_sec) + static_cast<double>(spent.tv_nsec) * 1e-9;
}

/// Plays the demo at the pace of a phone, and keeps the longest frame.
class Player {
public:
    explicit Player(const Options& options) : mApplication(options) { mApplication.GetLoop().FollowMachineClock(); }

    /// Runs frames until a function of the scripts says yes.
    void Await(const char* question) {
        // No script state yet counts as no, so the player keeps stepping until the scripts are up.
        // The question comes before the first step, so a yes at once costs no frame.
        const auto isSo = [question] {
            LuaState* scripts = LuaManager::State();
            return scripts && scripts->Ask(scripts->FindFunction(question), {"{0}: {1}", question});
        };
        while (!isSo()) Step();
    }
    double Longest() const { return mLongest; }

private:
    void Step() {
        // The whole-number division gives 16,666 microseconds. The end is fixed before the work,
        // so a frame that takes longer is followed by no pause.
        const auto due = std::chrono::steady_clock::now() + std::chrono::microseconds(1'000'000 / 60);
        // Repeated in each frame, because the instance may not exist yet in the first ones.
        if (GameSetting::Instance) GameSetting::Instance->UpdateEnable = false;
        const double start = ProcessorSeconds();
        mApplication.GetLoop().StepNow();
        // Asked after the step, so a frame that opens the log-in window counts, while one that
        // raises a loading screen does not.
        if (IsSeen()) mLongest = std::max(mLongest, ProcessorSeconds() - start);
        std::this_thread::sleep_until(due);
    }
    /// From the log-in window on, but for what a loading screen covers.
    bool IsSeen() {
        // Stays true once the window has been there, even after it closes.
        mHasBegun |= UIRootLua::Instance && UIRootLua::Instance->GetUIFrame("UI2/Login");
        const auto screen = LoadingLogic::Instance;
        return mHasBegun && !(screen && screen->GetNode().FindPath("Content")->Active());
    }

    Application mApplication;
    bool mHasBegun = false;
    double mLongest = 0;
};

// Also defines IsMyTurn, so it has to run before Await asks for that.
constexpr const char* Duel = R"(
    require("Logic/Places").Open "Duel"
    function IsMyTurn() return require("Logic/Store").Get "Duel/MayChoose" end)";
constexpr const char* GreatSlash = "UI_Duel.OnAct(2) UI_Duel.OnAim(1)";

const Roads loading("first-duel", [] {
    const fs::path folder = fs::temp_directory_path() / ("client-first-duel-" + std::to_string(getpid()));
    engine::Pack("demo/content", folder);
    for (const char* file : {"Game.ver", "SVN.ver", "platform.json", "Voice.ogg"})
        fs::copy(fs::path("demo/content") / file, folder / file);
    const std::string writer = (engine::DefaultFolders({}, "").application / "prototables").string();
    if (std::system((writer + " demo/content " + folder.string()).c_str()) != 0) return;
    // Port 0 leaves the choice of a free port to the system, so the address is put together from
    // Port() afterwards.
    const demo::GameServer server(0);
    Define::gameVersionAddress = "127.0.0.1:" + std::to_string(server.Port());
    // A player who has just installed the game has no compiled shaders from an earlier run.
    constexpr const char* forgets = "MESA_SHADER_CACHE_DISABLE";
    setenv(forgets, "true", 1);

    Options options;
    options.content = folder;
    options.data = folder / "data";
    options.place = "Main";
    options.headless = true;
    double longest = 0;
    {
        // Declared before the player, so it is still in place while the player is destroyed.
        const NothingDrawn silence;
        Player player(options);
        player.Await("IsPlaceOpen");
        for (const char* script : {Duel, GreatSlash}) {
            LuaManager::State()->DoString(script, "road");
            player.Await("IsMyTurn");
        }
        longest = player.Longest();
    }
    // The decimal point matters: 1 / 30 in whole numbers would be 0.
    CompareSeconds("the longest frame from the log-in to the first duel", "a thirtieth of a second", longest, 1 / 30.0);
    vessa::Assets::Clear();
    Define::gameVersionAddress.clear();
    unsetenv(forgets);
    fs::remove_all(folder);
});

}  // namespace
