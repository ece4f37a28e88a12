/*
 * Starts the client headless and follows it from its options and recorded touches to the point
 * where scripts take over. The scene tests run the demo content as it is, while the fixture
 * Starting copies it, puts in scripts that record their calls, and can place an update beside the
 * packed files. There a test prepares its files, calls Open, steps the loop with
 * StepThroughLoading and then reads Calls or the shown progress. The world, the assets and the
 * instances are shared by the process, so a test that opens an application also clears
 * vessa::Assets at its end. The demo is found by relative paths, which fixes the working
 * directory.
 */
#include <gmock/gmock.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>

#include "client/app/Application.h"
#include "client/app/StartupLogic.h"
#include "client/app/Touches.h"
#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "client/core/TimeScaleMgr.h"
#include "client/inspector/RuntimeHierarchy.h"
#include "client/lua/LuaManager.h"
#include "client/lua/ScriptValues.h"
#include "client/platform/PlatformListener.h"
#include "client/resources/vessa/Assets.h"
#include "client/tables/ProtoTableFiles.h"
#include "client/tables/TableDataMangaer.h"
#include "client/ui/UIRootLua.h"
#include "client/update/AutoUpdateLogic.h"
#include "client/update/GameStart.h"
#include "engine/asset/Packer.h"
#include "engine/base/Files.h"
#include "engine/object/World.h"
#include "engine/platform/SimulatedPlugin.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetButton.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetProgressBar.h"
#include "tests/engine/gui/Tester.h"

using namespace client;
using testing::ElementsAre;
using testing::StartsWith;
namespace fs = std::filesystem;

namespace {

// Puts a program name in front, since ReadOptions takes a count and an array as main does:
// {"--frames"} arrives as {"game", "--frames"} with a count of 2. The list is taken by value, so
// the caller's stays as it was.
std::optional<Options> Read(std::vector<const char*> arguments) {
    arguments.insert(arguments.begin(), "game");
    return ReadOptions(static_cast<int>(arguments.size()), arguments.data());
}

TEST(ProgramOptions, AreReadOrRefusedWhole) {
    const auto options = Read({"--size", "640x360", "--frames", "5", "--log", "info", "--headless", "--seed", "7"});
    ASSERT_TRUE(options);
    EXPECT_EQ(options->width, 640);
    EXPECT_EQ(options->height, 360);
    EXPECT_EQ(options->frames, 5);
    EXPECT_EQ(options->seed, 7u);
    EXPECT_TRUE(options->headless);
    EXPECT_EQ(options->logLevel, Logger::LogLevelType::Info);
    // One case for each way to be wrong: a size without its height, a missing value, a negative
    // count, an unknown level and a word that is no option. A single bad argument must leave no
    // options at all.
    for (const std::vector<const char*>& bad :
         {std::vector<const char*>{"--size", "640"}, {"--frames"}, {"--frames", "-1"}, {"--log", "loud"}, {"extra"}})
        EXPECT_FALSE(Read(bad)) << bad[0];
}

TEST(ScenesByThemselves, HaveNoFaults) {
    std::vector<std::string> errors;
    // The callback writes into errors, which is declared first and so outlives the subscription.
    // The list is not emptied between scenes: after a fault the later scenes fail too, and the
    // first one named is the one to look at.
    const engine::LogSubscription subscription([&](const engine::LogEntry& entry) {
        if (entry.kind >= engine::LogKind::Error) errors.push_back(entry.text);
    });
    Options options;
    options.loose = "demo/content";
    options.headless = true;
    options.width = 640;
    options.height = 360;
    options.touches = testing::TempDir() + "gallery.txt";
    // The exhibits of the gallery stand below each other in its panel.
    std::string touches;
    // Ten taps, 0.2 seconds apart and 0.1 long, each 28 pixels below the last: the first goes down
    // at 0.2 on y 80, the tenth at 2.0 on y 332, still inside the height of 360.
    for (int i = 1; i < 11; ++i) {
        const std::string place = " 472 " + std::to_string(52 + 28 * i) + "\n";
        touches += std::to_string(i * 0.2) + " 0 down" + place + std::to_string(i * 0.2 + 0.1) + " 0 up" + place;
    }
    engine::WriteFile(options.touches, touches);
    for (const char* scene : {"Gallery", "Cameras", "Muster", "EffectTestScene", "Workshop"}) {
        options.scene = scene;
        Application application(options);
        // 46 steps of 0.05 make 2.3 seconds, enough for the last tap, which ends at 2.1.
        for (int frame = 0; frame < 46; ++frame) application.GetLoop().Step(0.05f);
        EXPECT_THAT(errors, ElementsAre()) << scene;
        const bool showsOverdraw =
            application.GetDisplay().Pipeline().TraceText().find("Overdraw") != std::string::npos;
        // The same touches are played in all five scenes, but only the trace of Gallery may name
        // Overdraw, and it has to.
        EXPECT_EQ(showsOverdraw, options.scene == "Gallery");
    }
    vessa::Assets::Clear();
}

TEST(ScenesByThemselves, ArePaintedThroughTheInspector) {
    Options options;
    options.loose = "demo/content";
    options.headless = true;
    options.scene = "Workshop";
    // Nothing but this recording works the inspector here. That it hit its marks shows in the
    // selected crate and in the material, which goes from white to nearly pure red.
    options.touches = "demo/Workshop.touches";
    Application application(options);
    const auto crate = engine::World::Current().Find("Workshop/Crate");
    const auto material = crate->Get<engine::Renderer>()->SharedMaterial();
    // Read before the first step, while no touch has been played yet.
    const auto before = material->GetColor("_Color");
    // As on a slow machine.
    for (int frame = 0; frame < 50; ++frame) application.GetLoop().Step(0.2f);
    const auto inspector = engine::World::Current().FindAll<RuntimeHierarchy>().front();
    EXPECT_EQ(inspector->Selected(), crate);
    const auto after = material->GetColor("_Color");
    EXPECT_EQ(before, engine::Color(1, 1, 1, 1));
    EXPECT_GT(after.r, 0.8f);
    EXPECT_LT(after.g, 0.2f);
    vessa::Assets::Clear();
}

TEST(ScenesByThemselves, ShowWhatIsTypedIntoTheInspectorWhileTheGameStandsStill) {
    Options options;
    options.loose = "demo/content";
    options.headless = true;
    options.scene = "Workshop";
    Application application(options);
    // Set after the application is there and before the first step, so all that follows has to
    // work without game time passing.
    engine::Time().scale = 0;
    GuiTester tester(application.GetLoop());
    const engine::World& world = engine::World::Current();
    tester.Step();
    world.FindAll<RuntimeHierarchy>().front()->ShowWindows();
    tester.Step(2);
    // Rows are tapped from the outside in, as Sign can be reached only when the rows above it are
    // unfolded. The labels must match what is shown, arrow and spaces included.
    tester.Tap("►  Scene : Workshop");
    tester.Tap("► Windows");
    tester.Tap("Sign");
    const auto sign = world.Find("Windows/Sign")->Get<engine::WidgetLabel>();
    // Taken before typing: the label has to take over the text and also measure itself anew while
    // time stands still.
    const int width = sign->Width();
    tester.TypeAfter("mText", "A workshop by the sea");
    EXPECT_EQ(sign->ProcessedText(), "A workshop by the sea");
    EXPECT_GT(sign->Width(), width);

    tester.Tap("SceneCamera");
    tester.TypeAfter("Field Of View", "70");
    EXPECT_EQ(world.Find("SceneCamera")->Get<engine::Camera>()->fieldOfView, 70);
    vessa::Assets::Clear();
}

TEST(RecordedTouches, ThatCannotBeReadAreToldWithTheirLine) {
    const fs::path file = testing::TempDir() + "touches.txt";
    for (const char* bad : {"0.5 0 jump 1 2", "0.5 0 down 1", "soon 0 down 1 2", "0.5 0 down 1 2 3"}) {
        engine::WriteFile(file, std::string("0.1 0 down 1 2\n") + bad + "\n");
        try {
            // The constructor itself must throw; getting past it is the failure.
            Touches(file, 100);
            ADD_FAILURE() << bad;
        } catch (const std::runtime_error& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr("touches.txt:2: ")) << bad;
        }
    }
}

/// Writes down who was called with what.
constexpr std::string_view RecordingScripts = R"(
calls = ''
local function Record(name)
    return function(...)
        calls = calls .. name
        for i = 1, select('#', ...) do calls = calls .. ' ' .. tostring(select(i, ...)) end
        calls = calls .. '\n'
    end
end
for _, name in ipairs{'LoadTable', 'LoadFight', 'LoadLogic', 'LoadMain', 'GameStart', 'GameInit', 'OnGetPushToken',
                      'OnGetPackageName'} do
    _G[name] = Record(name)
end
function GameUpdata() calls = calls .. 'GameUpdata\n' end
GameSetting = {SetVersion = Record('SetVersion')}
)";

/// The demo's windows with scripts of the test's own.
class Starting : public testing::Test {
protected:
    // Removes what an earlier process with the same id may have left. The demo's scripts are taken
    // out of the copy, so only those that a test writes can run.
    void SetUp() override {
        engine::SetLogToConsole(false);
        fs::remove_all(folder);
        fs::create_directories(folder);
        fs::copy("demo/content/Assets", folder / "Assets", fs::copy_options::recursive);
        fs::remove_all(folder / "Assets/Res/Lua");
    }
    // The application ends before its assets are cleared and its folder goes; the loops in the
    // tests that open several clients keep this order too. Console logging is switched for the
    // whole process and has to be turned on again.
    void TearDown() override {
        application.reset();
        vessa::Assets::Clear();
        fs::remove_all(folder);
        engine::SetLogToConsole(true);
    }

    // Packed reads bundles made from the folder, Loose reads the folder itself. The version files
    // lie in "packed" in both cases.
    enum class Files { Packed, Loose };
    // Writes the scripts as Main, packs the folder as it is now, and starts a client on it.
    // Changes to scenes or scripts therefore have to be made before this call. The data folder is
    // kept from one call to the next within a test, so a later client finds the updates that an
    // earlier one left.
    void Open(std::string_view scripts, Files files = Files::Packed) {
        ASSERT_TRUE(engine::WriteFile(folder / "Assets/Res/Lua/Global/Main.lua.bytes", scripts));
        ASSERT_TRUE(files == Files::Loose || engine::Pack(folder, folder / "packed"));
        ASSERT_TRUE(engine::WriteFile(folder / "packed/Game.ver", "Cn,Android,Demo,1.2.3,7"));
        ASSERT_TRUE(engine::WriteFile(folder / "packed/SVN.ver", "99"));
        Options options;
        options.content = folder / "packed";
        if (files == Files::Loose) options.loose = folder;
        options.data = folder / "data";
        options.width = 320;
        options.height = 180;
        options.headless = true;
        application.emplace(options);
        // Notes the bar once per change, not per frame: twenty frames at 0.3 give one entry. The
        // handler is added to the loop of this application, so each newly opened one needs its
        // own.
        application->GetLoop().Add(engine::Phase::Render, [this] {
            if (!StartupLogic::Instance) return;
            const float value = StartupLogic::Instance->loadingProgress->Value();
            if (shown.empty() || value != shown.back()) shown.push_back(value);
        });
    }

    /// The builds of this channel wait for the player's agreement.
    void AwaitAgreement() {
        const fs::path scene = folder / "Assets/Res/Scene/Startup.scene";
        const std::string deployment = "\"Deployment\": {";
        std::string changed = *engine::ReadFile(scene);
        ASSERT_NE(changed.find(deployment), std::string::npos);
        // Goes in right behind the opening brace, with a comma for the members that follow. "Demo"
        // is the channel that Open writes into Game.ver; with another one the builds would not
        // match.
        changed.insert(changed.find(deployment) + deployment.size(), R"("agreementChannel": "Demo",)");
        engine::WriteFile(scene, changed);
    }

    /// Steps until the scripts have taken over.
    void StepThroughLoading() {
        shown.clear();
        // Goes on until the bar has shown something and GameStart is gone. The first condition
        // keeps the loop from ending before loading has begun, the limit of 300 frames ends it
        // when a start fails or waits for the player.
        for (int frame = 0; frame < 300 && (shown.empty() || GameStart::Instance); ++frame) {
            // Set before every step, so that it also holds for an instance that the previous step
            // has put in place.
            GameSetting::Instance->UpdateEnable = false;
            application->GetLoop().Step();
        }
    }

    // Gives one entry per call: the name, then a space before each argument. A call with one empty
    // text thus ends in a space, as "OnGetPushToken " does. Without a text in the global the list
    // is empty.
    static std::vector<std::string> Calls() {
        lua_State* lua = LuaManager::State()->Current();
        const StackGuard guard(lua);
        lua_getglobal(lua, "calls");
        std::vector<std::string> calls;
        std::istringstream text(ToText(lua, -1).value_or(""));
        for (std::string line; std::getline(text, line);) calls.push_back(line);
        return calls;
    }

    /// The two files of stored records: the table "Hero" with these texts.
    static std::pair<std::string, std::string> Records(const std::vector<std::string>& texts) {
        TableFile::Tables tables;
        std::string data;
        for (const std::string& text : texts) {
            objectDictionary2 record;
            record.strList = {text};
            const std::string bytes = TableFile::WriteValue(record);
            // The id is the number of records so far, and the position is the length of data
            // before these bytes are added, so the append has to come last. Of two records, the
            // first gets id 0 at position 0, the second id 1 at the length of the first.
            tables["Hero"].Add(static_cast<std::int32_t>(tables["Hero"].Ids().size()),
                               {static_cast<std::int32_t>(data.size()), static_cast<std::int32_t>(bytes.size())});
            data += bytes;
        }
        return {TableFile::WriteIndex(tables), data};
    }

    // The process id keeps test programs that run at the same time out of each other's files.
    const fs::path folder = fs::temp_directory_path() / ("client-starting-" + std::to_string(getpid()));
    // Where the client looks for a downloaded update below options.data. It is built from folder,
    // which therefore has to be declared before it.
    const fs::path updates = folder / "data/Android/data/game-client/files/temporaryCacheRes";
    // Optional, so that a test can end one client and open the next within the same process.
    std::optional<Application> application;
    /// Progress shown by the bar.
    std::vector<float> shown;
};

TEST_F(Starting, ScriptsTakeOverAfterTheLoadingStepsAndAgainAfterEachReturn) {
    Open(RecordingScripts);
    for (int run = 0; run < 3; ++run) {
        StepThroughLoading();
        // Compares the whole list, so a step that is left out, repeated or out of order fails in
        // each run.
        EXPECT_THAT(shown, ElementsAre(0.15f, 0.3f, 0.45f, 0.6f, 0.7f, 0.75f, 0.8f, 0.85f, 0.9f, 0.95f, 0.975f, 1.0f));
        // The record has to begin anew in each run: scripts that survived the return would show
        // the calls of the earlier runs as well. SetVersion gets the five fields of Game.ver and
        // then the 99 of SVN.ver.
        EXPECT_THAT(Calls(), ElementsAre("LoadTable", "LoadFight", "LoadLogic", "LoadMain", "GameUpdata", "GameUpdata",
                                         "GameStart", "SetVersion Cn Android Demo 1.2.3 7 99",
                                         StartsWith("GameInit 6."), "OnGetPushToken ", "OnGetPackageName game-client"));
        // A changed speed, to see below that the return to the start sets it back to 1.
        TimeScaleMgr::Instance.SetFightScale(2);
        Game::Instance->EnterStartup();
        const auto& platform = dynamic_cast<const engine::SimulatedPlugin&>(engine::Plugin::Current());
        // The logout is expected at once, before the next step, and as the last call to the
        // platform.
        EXPECT_EQ(platform.Calls().back().function, "doLogout");
        application->GetLoop().Step();
        EXPECT_EQ(engine::Time().scale, 1);
        EXPECT_FALSE(UIRootLua::Instance) << "old windows stand behind the updater's";
    }
}

TEST_F(Starting, ADamagedUpdateIsDroppedIfTheStartNeedsTheFile) {
    // The later definition replaces the recording LoadLogic, so the start really needs a file of
    // the logic bundle.
    const auto scripts = std::string(RecordingScripts) + "\nfunction LoadLogic() require 'Logic/Rest' end";
    engine::WriteFile(folder / "Assets/Res/Lua/Global/Main.lua.bytes", scripts);
    engine::WriteFile(folder / "Assets/Res/Lua/Logic/Rest.lua.bytes", "rest = 'here'");
    const auto [index, data] = Records({"first"});
    for (const char* place : {"packed", "update"}) {
        engine::WriteFile(folder / place / "ProtoTableDicKey.dat", index);
        engine::WriteFile(folder / place / "ProtoTableDicData.dat", data);
    }
    ASSERT_TRUE(engine::Pack(folder, folder / "update"));

    // Two kinds of damage: a file cut to half its length, and one flipped bit that leaves the
    // length as it was, so a comparison of sizes cannot find it. The flip relies on the script's
    // text being readable in the bundle.
    const auto halve = [](std::string& bytes) { bytes.resize(bytes.size() / 2); };
    const auto flip = [](std::string& bytes) { bytes[bytes.find("GameUpdata")] ^= 1; };
    const struct {
        const char* file;
        std::function<void(std::string&)> damage;
        const char* version;
    } cases[] = {
        {"table.bundle", halve, "7"},           {"camera.bundle", halve, "7"},
        {"material_skybox.bundle", halve, "7"}, {"ui2_fightui.bundle", halve, "7"},
        {"ProtoTableDicKey.dat", halve, "7"},   {"ProtoTableDicData.dat", halve, "7"},
        {"lua_logic.bundle", halve, "7"},       {"lua_global.bundle", halve, "7"},
        {"lua_global.bundle", flip, "7"},       {"sound_talk.bundle", halve, "8"},
    };
    // Version 7 in a case means that the update was dropped and the packed files are used; 8 means
    // that it stays. Only the damaged sound_talk.bundle is expected to leave it in place, as the
    // start gets by without that file.
    for (const auto& [file, damage, version] : cases) {
        fs::remove_all(updates);
        // Only the parent is made here; copy creates the last folder itself.
        fs::create_directories(updates.parent_path());
        fs::copy(folder / "update", updates);
        std::string bytes = *engine::ReadFile(updates / file);
        damage(bytes);
        engine::WriteFile(updates / file, bytes);
        engine::WriteFile(updates / "Game.ver", "Cn,Android,Demo,1.2.3,8");
        // The second start works on the data that the first one left, and has to come to the same
        // version.
        for (int start = 0; start < 2; ++start) {
            Open(scripts);
            StepThroughLoading();
            EXPECT_THAT(Calls(), testing::Contains(std::string("SetVersion Cn Android Demo 1.2.3 ") + version + " 99"))
                << file << start;
            application.reset();
            vessa::Assets::Clear();
        }
    }
}

TEST_F(Starting, AnAgreementThatIsToldAgainStartsNothingTwice) {
    for (const bool isAwaited : {true, false}) {
        if (isAwaited) AwaitAgreement();
        Open(RecordingScripts);
        // Pairs of an answer and the frames that follow it: a refusal told again with no frame in
        // between, then an agreement told twice. The updater may stand there at most once after
        // each frame.
        for (const auto& [isAgreed, frames] : {std::pair(false, 2), {false, 0}, {false, 5}, {true, 5}, {true, 5}}) {
            PlatformListener::onAgreement(isAgreed);
            for (int frame = 0; frame < frames; ++frame) {
                GameSetting::Instance->UpdateEnable = false;
                application->GetLoop().Step(0.3f);
                EXPECT_LE(engine::World::Current().FindAll<AutoUpdateLogic>().size(), 1u);
            }
        }
        StepThroughLoading();
        EXPECT_EQ(std::ranges::count(Calls(), "GameStart"), 1) << isAwaited;
        application.reset();
        vessa::Assets::Clear();
        // Puts the unchanged scenes back, so the second round starts without waiting for an
        // agreement.
        fs::copy("demo/content/Assets/Res/Scene", folder / "Assets/Res/Scene", fs::copy_options::overwrite_existing);
    }
}

TEST_F(Starting, WithoutADamagedUpdateTheAgreementOfThePlayerStillCounts) {
    AwaitAgreement();
    engine::WriteFile(folder / "Assets/Res/Lua/Global/Main.lua.bytes", RecordingScripts);
    ASSERT_TRUE(engine::Pack(folder, updates));
    // Damaged after packing and only in the update; the files that Open packs from the folder stay
    // whole.
    engine::WriteFile(updates / "lua_global.bundle", "damaged");
    engine::WriteFile(updates / "Game.ver", "Cn,Android,Demo,1.2.3,8");
    Open(RecordingScripts);
    application->GetLoop().Step();
    // Told only once. Falling back from version 8 to the packed 7 must not make the client ask
    // again.
    PlatformListener::onAgreement(true);
    StepThroughLoading();
    ASSERT_FALSE(GameStart::Instance) << "it waits for the agreement again";
    EXPECT_THAT(Calls(), testing::Contains("SetVersion Cn Android Demo 1.2.3 7 99"));
}

TEST_F(Starting, ScriptsReadTheRecordsOfTheLastUpdate) {
    const auto write = [this](const std::vector<std::string>& texts) {
        const auto [index, data] = Records(texts);
        engine::WriteFile(updates / "ProtoTableDicKey.dat", index);
        engine::WriteFile(updates / "ProtoTableDicData.dat", data);
    };
    const auto read = [](int id) {
        const auto record = TableDataMangaer::GetValue("Hero", id);
        // A missing id gives no record, which the comparison shows as "nothing". Records puts
        // exactly one text into each record.
        return record ? record->strList[0] : "nothing";
    };
    engine::WriteFile(updates / "Game.ver", "Cn,Android,Demo,1.2.3,8");
    write({"old"});
    Open(RecordingScripts);
    StepThroughLoading();
    EXPECT_EQ(read(0), "old");
    Game::Instance->EnterStartup();
    // Replaces index and data while the client runs. Id 1 is new, and the longer first text moves
    // what follows it, so neither the old index nor the old data would give the right answer.
    write({"something longer", "new"});
    StepThroughLoading();
    EXPECT_EQ(read(1), "new");
}

TEST_F(Starting, TheFirstSceneComesFromTheUpdatesThatStay) {
    const fs::path scene = folder / "Assets/Res/Scene/Startup.scene";
    const std::string old = *engine::ReadFile(scene);
    std::string changed = old;
    // Adds an object as the first element of the scene's list; whether it can be found later tells
    // which scene was loaded.
    changed.insert(changed.find('[') + 1, R"({"name": "News"},)");
    engine::WriteFile(scene, changed);
    ASSERT_TRUE(engine::Pack(folder, folder / "new"));
    // Back to the old text before Open packs the folder, so "News" is in the update alone.
    engine::WriteFile(scene, old);
    const std::string news = *engine::ReadFile(folder / "new/scene_startup.bundle");

    const struct {
        std::string version, bundle;
        // The packed version is 1.2.3. An update for 1.2.2 is passed over although its last
        // number, 8, is higher than the packed 7, and a damaged scene gives way to the packed one.
        bool isShown;
    } cases[] = {{"1.2.3", news, true}, {"1.2.2", news, false}, {"1.2.3", "damaged", false}};
    for (const auto& [version, bundle, isShown] : cases) {
        engine::WriteFile(updates / "Game.ver", "Cn,Android,Demo," + version + ",8");
        engine::WriteFile(updates / "scene_startup.bundle", bundle);
        Open(RecordingScripts);
        // Looked up before any step, so the update has to be chosen while the application is being
        // created.
        EXPECT_EQ(engine::World::Current().Find("News") != nullptr, isShown) << version << bundle.size();
        StepThroughLoading();
        EXPECT_THAT(Calls(), testing::Contains(StartsWith("GameInit")));
        application.reset();
        vessa::Assets::Clear();
    }
}

TEST_F(Starting, ScriptsTakeOverWithoutBundlesToo) {
    Open(RecordingScripts, Files::Loose);
    for (int run = 0; run < 2; ++run) {
        StepThroughLoading();
        // Even without bundles the numbers come from the version files in "packed".
        EXPECT_THAT(Calls(), testing::Contains("SetVersion Cn Android Demo 1.2.3 7 99"));
        Game::Instance->EnterStartup();
    }
}

TEST_F(Starting, AFailureIsShownAndNotWaitedOutForEver) {
    Open("error('broken')");
    StepThroughLoading();
    // Still there after the last step, so the scripts have not taken over and the failure can be
    // shown.
    ASSERT_TRUE(StartupLogic::Instance);
    EXPECT_TRUE(StartupLogic::Instance->failure->Active());
    StartupLogic::Instance->Quit();
    EXPECT_TRUE(application->GetLoop().IsQuitting());
}

TEST_F(Starting, AFailureIsDrawnAtTheUsualPace) {
    for (const bool hasBundles : {true, false}) {
        Open("error('broken')");
        // Damaged only after Open, when the application exists already and has yet to make its
        // first step.
        if (!hasBundles) engine::WriteFile(folder / "packed/manifest.bundle", "damaged");
        StepThroughLoading();
        const auto begin = std::chrono::steady_clock::now();
        application->Run(10);
        // More than 200 milliseconds for ten is over 20 for each on average; a loop that did not
        // wait would be through much sooner. The steady clock is not moved by changes of the
        // system time.
        EXPECT_GT(std::chrono::steady_clock::now() - begin, std::chrono::milliseconds(200)) << hasBundles;
        application.reset();
        vessa::Assets::Clear();
    }
}

TEST_F(Starting, WithoutItsBundlesTheClientCanBeLeft) {
    Open("");
    ASSERT_TRUE(engine::WriteFile(folder / "packed/manifest.bundle", "damaged"));
    for (int frame = 0; frame < 20; ++frame) application->GetLoop().Step();
    ASSERT_TRUE(GameStart::Instance->quitButton->Active());
    // The press is followed by one step before the loop is asked, while Quit in the test of a
    // failure above has to count at once.
    GameStart::Instance->quitButton->Get<engine::WidgetButton>()->OnClick();
    application->GetLoop().Step();
    EXPECT_TRUE(application->GetLoop().IsQuitting());
}

}  // namespace
