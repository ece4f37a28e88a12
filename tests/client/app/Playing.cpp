/*
 * Plays the whole client without a window against a demo server in the same process, and checks
 * what a player would find. The fixture packs the content anew for each test and fills in the
 * options; the application itself starts later, in LogIn or in the test, so that a test can still
 * change them. From then on time passes only when a test steps the loop. Input goes in as touches,
 * text or Lua snippets, and results are read from labels, nodes, Lua values, the log or the
 * rendered picture.
 */
#include <gmock/gmock.h>

#include <malloc.h>

#include <filesystem>
#include <thread>

#include "client/app/Application.h"
#include "client/app/StartupLogic.h"
#include "client/camera/CameraManager.h"
#include "client/core/Define.h"
#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "client/loading/LoadingLogic.h"
#include "client/lua/LuaManager.h"
#include "client/lua/ScriptValues.h"
#include "client/render/BlobShadow.h"
#include "client/render/ScreenCaptureEffect.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/vessa/Asset.h"
#include "client/resources/vessa/Assets.h"
#include "client/scenes/SceneLoader.h"
#include "client/sound/SoundManager.h"
#include "client/story/CutScene.h"
#include "client/story/TimelineMgr.h"
#include "client/tools/Console.h"
#include "client/tools/DebugHelper.h"
#include "client/ui/UIRootLua.h"
#include "demo/server/GameServer.h"
#include "demo/server/Listener.h"
#include "engine/asset/Packer.h"
#include "engine/base/Files.h"
#include "engine/input/Input.h"
#include "engine/object/Node.h"
#include "engine/platform/Plugin.h"
#include "engine/render/Picture.h"
#include "engine/text/WidgetText.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"
#include "tests/client/core/LogCapture.h"
#include "tests/engine/gui/Tester.h"

using namespace client;
namespace fs = std::filesystem;

namespace {

/// Somebody plays the demo: the packed content with its own scripts, and its server.
class Playing : public testing::Test {
protected:
    void SetUp() override {
        engine::SetLogToConsole(false);
        fs::remove_all(folder);
        const fs::path packed = folder / "packed";
        // A failed assertion leaves SetUp at once, and the test body is then not run.
        ASSERT_TRUE(engine::Pack("demo/content", packed));
        // fs::copy without options throws if its target exists, so Pack must not write these four
        // files itself.
        for (const char* file : {"Game.ver", "SVN.ver", "platform.json", "Voice.ogg"})
            fs::copy(fs::path("demo/content") / file, packed / file);
        // The tables are written by a separate program that stands beside the running one. It
        // needs the packed folder to exist, so it comes after Pack.
        const fs::path writer = engine::AppFolders().application / "prototables";
        ASSERT_EQ(std::system((writer.string() + " demo/content " + packed.string()).c_str()), 0);

        options.content = packed;
        options.data = folder / "data";
        options.width = Width;
        options.height = Height;
        options.headless = true;
        options.seed = 1;
        // The server was constructed with port 0, so the port that it really has must be asked
        // for.
        Define::gameVersionAddress = "127.0.0.1:" + std::to_string(server->Port());
    }
    // The application goes first, as its objects may still hold assets and files of the folder.
    // The address is static and would otherwise reach the next test in this process.
    void TearDown() override {
        application.reset();
        vessa::Assets::Clear();
        Define::gameVersionAddress.clear();
        fs::remove_all(folder);
        engine::SetLogToConsole(true);
    }

    /// Plays on until then; the server has a real second now and then.
    bool Until(const std::function<bool()>& done) {
        // At most 3000 steps of 0.05 seconds, which is 150 seconds of game time. A condition that
        // never comes true thus ends in false and not in a hang.
        for (int frame = 0; frame < 3000; ++frame) {
            // Set again before each step, because the instance may appear only while the loop
            // runs.
            if (GameSetting::Instance) GameSetting::Instance->UpdateEnable = false;
            application->GetLoop().Step(0.05f);
            if (done()) return true;
            if (!StartupLogic::Instance) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    // Tests the time before each step, so any positive time gives at least one frame: 0.05 makes
    // one step and 0.1 makes two.
    void Pass(float seconds) {
        for (float passed = 0; passed < seconds; passed += 0.05f) application->GetLoop().Step(0.05f);
    }

    /// Nothing while it is not open.
    static engine::Ref<engine::Node> Find(const char* window, const char* path) {
        const auto* frame = UIRootLua::Instance ? UIRootLua::Instance->GetUIFrame(window) : nullptr;
        return frame && frame->UI ? frame->UI->FindPath(path) : nullptr;
    }
    // A missing node gives a text that no test expects, so Until can go on asking while a window
    // is still opening. A node that is there must carry a label.
    static std::string Text(const char* window, const char* path) {
        const auto node = Find(window, path);
        return node ? node->Get<engine::WidgetLabel>()->Text() : "(none)";
    }
    // The node must exist. Its place is turned from a distance to the middle into a share of the
    // screen and then into pixels: a node in the middle has the share 0.5 and is touched at
    // (333.5, 187.5).
    void Tap(const char* window, const char* path) {
        const glm::vec2 size(Width, Height);
        const glm::vec2 fromMiddle(UIRootLua::ToScreen(Find(window, path)->Position()));
        const glm::vec2 place = size * (fromMiddle / UIRootLua::Instance->ScreenSize() + 0.5f);
        for (const auto kind : {engine::InputEvent::Kind::TouchBegan, engine::InputEvent::Kind::TouchEnded}) {
            engine::Input::Current().Push({.kind = kind, .position = place});
            // A frame lies between the two events, so the finger is seen down before it is lifted.
            // A tap therefore costs two frames, which counts where a test checks what stands right
            // after it.
            Pass(0.05f);
        }
    }
    static void Run(const std::string& script) { LuaManager::State()->DoString(script, "test"); }
    // Passes the value through the Lua global "result", which scripts of a test should not use
    // themselves. lua_tonumber makes 0 of whatever is no number, booleans included, which is why
    // callers write conditions as "and 1 or 0".
    static double Get(const std::string& expression) {
        Run("result = " + expression);
        lua_State* lua = LuaManager::State()->Current();
        const StackGuard guard(lua);
        lua_getglobal(lua, "result");
        return lua_tonumber(lua, -1);
    }

    /// Most have been shown around before.
    void LogIn(bool isNew = false) {
        // An application that already runs is kept, so a test can start it with its own options
        // first or log in a second time. A failed assertion in here leaves only this method, and
        // the test goes on.
        if (!application) application.emplace(options);
        ASSERT_TRUE(Until([] { return Text(Login, "Server") == "港口 Harbour"; }));
        // The harbour moves, and takes its time.
        Run("harbour = require 'Logic/Harbour' openHarbour = harbour.Open "
            "harbour.Open = function(done) if done then done() end end");
        if (!isNew) Run("require('Logic/Tutorial').Skip()");
        // The tap gives the field the focus, and the name then arrives as a text event.
        Tap(Login, "Account");
        engine::Input::Current().Push({.kind = engine::InputEvent::Kind::Text, .text = "海燕 Petrel"});
        Pass(0.1f);
        Tap(Login, "Enter");
        // The purse is filled with what the server sent, so this waits for the answer and not only
        // for the window.
        ASSERT_TRUE(Until([] { return Text(Main, "Purse/Gold") == "12800"; }));
    }

    static constexpr int Width = 667, Height = 375;
    static constexpr const char* Login = "UI2/Login";
    static constexpr const char* Main = "UI2/Main";
    const fs::path folder = fs::temp_directory_path() / ("client-playing-" + std::to_string(getpid()));
    /// Hears the server's threads too, so it outlives them.
    LogCapture log;
    // Optional, so that a test can end the server in the middle of a game. The application is
    // declared after it and is destroyed before it.
    std::optional<demo::GameServer> server{std::in_place, 0};
    Options options;
    std::optional<Application> application;
};

/// Compares with a picture that a person has looked at. To accept a new one, look at it and put it there.
void ExpectPicture(const engine::Picture& seen, const std::string& file) {
    // Written before anything is compared, so the picture is there to look at whichever check
    // fails.
    const std::string shown = testing::TempDir() + fs::path(file).filename().string();
    engine::WriteFile(shown, engine::WritePng(seen));
    const auto expected = engine::ReadPicture(engine::ReadFile(file).value_or(""), file);
    ASSERT_TRUE(expected && expected->pixels.size() == seen.pixels.size()) << "The picture is in " << shown;
    int different = 0;
    for (std::size_t i = 0; i < seen.pixels.size(); ++i) {
        const auto a = seen.pixels[i], b = expected->pixels[i];
        // A pixel differs if its largest difference in red, green or blue is above 6: 100 against
        // 106 passes, 107 does not. Opacity is not compared, and not one differing pixel is
        // allowed.
        different += std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)}) > 6;
    }
    EXPECT_EQ(different, 0) << "pixels differ from " << file << "; the picture is in " << shown;
}

// Follows a first visit from the login through voyages, a rest and a popup. The energy tells which
// taps were taken, so the steps build on each other and their order matters.
TEST_F(Playing, ANameLeadsToTheMainWindow) {
    LogIn();
    EXPECT_FALSE(Find(Login, "Server"));
    EXPECT_EQ(Text(Main, "Captain/Name"), "海燕 Petrel");
    EXPECT_EQ(Text(Main, "Captain/Level"), "12 级");
    EXPECT_EQ(Find(Main, "Captain/Badge")->Get<engine::WidgetSprite>()->SpriteName(), "Wheel");
    EXPECT_FLOAT_EQ(Find(Main, "Captain/Energy/Fill")->Get<engine::WidgetSprite>()->FillAmount(), 0.65f);
    EXPECT_TRUE(Text(Main, "News/Text").starts_with("[FFC850]Anna[-]"));
    Pass(3);
    ExpectPicture(application->GetDisplay().LastFrame(), "tests/client/app/MainWindow.png");
    EXPECT_NE(application->GetDisplay().Pipeline().TraceText().find("Render Opaques"), std::string::npos)
        << "the camera stack is at work";

    // The voyage costs 41, so 65 becomes 24 with the first tap. The second tap must change
    // nothing.
    for (int i = 0; i < 2; ++i) Tap(Main, "Ports/Port3");
    Pass(0.1f);
    EXPECT_EQ(Text(Main, "Captain/Energy/Text"), "24/100") << "a voyage is paid once";
    Tap(Main, "Ports/Port4");
    Tap(Main, "Rest");
    Pass(0.1f);
    EXPECT_EQ(Text(Main, "Captain/Energy/Text"), "100/100");
    EXPECT_EQ(Text(Main, "Purse/Gold"), "13128");

    // A popup keeps touches away from the window below for as long as it is there.
    Run("windows = require 'Logic/Windows' windows.Open('Login', windows.Layer.Popup)");
    Tap(Main, "Ports/Port1");
    // Still 100, although the same tap costs 12 once the popup is closed and leads to the 88
    // below.
    EXPECT_EQ(Text(Main, "Captain/Energy/Text"), "100/100");
    Run("windows.Close 'Login'");
    Pass(0.3f);  // or it would be a double tap, meant for the popup
    Tap(Main, "Ports/Port1");
    Pass(0.1f);
    EXPECT_EQ(Text(Main, "Captain/Energy/Text"), "88/100");

    // A captured line that starts with "e" fails the test, unless it tells of a file copy that
    // went well.
    for (const std::string& line : log.Take())
        EXPECT_TRUE(!line.starts_with("e") || line.find("File Copy Ok") != line.npos) << line;
}

TEST_F(Playing, TestersFillTheirPurseInTheConsole) {
    LogIn();
    const auto console = engine::NewNode("Console")->Add<Console>();
    // Three commands in one line. The gold shows that the server has answered, as 12800 and 100
    // make 12900; the scale holds at once on the client.
    console->PrintInput("!!gold,100 !!item,7,2 !!scale,0.5");
    EXPECT_TRUE(Until([] { return Text(Main, "Purse/Gold") == "12900"; }));
    EXPECT_EQ(engine::Time().scale, 0.5f);
    // The goods come with a message of their own.
    EXPECT_TRUE(Until([&] {
        // The question is put again in each frame, because the goods arrive some time after the
        // command and an early answer would not show them yet.
        console->PrintInput("**PP,'Bag/Items/7/Count'");
        return Text(Main, "News/Text").ends_with("Bag/Items/7/Count = × 2");
    }));
    // The clock's scale is put back, so the steps below pass at full speed again.
    console->PrintInput("!!scale,1");

    // As an inspector does.
    GameSetting::Instance->LogLevel = Logger::LogLevelType::Debug;
    GameSetting::Instance->TellEdited();
    console->PrintInput("HV_SHOW_DEBUGLOG true");
    console->PrintInput("##Define.bigVersion");
    Pass(0.05f);
    EXPECT_THAT(console->Text(), testing::HasSubstr("> " + Define::bigVersion + "\n"));
}

TEST_F(Playing, WhoIsNewIsShownAroundOnce) {
    LogIn(true);
    const auto& windows = *UIRootLua::Instance;
    // A step of the tour is on the screen while exactly one node hangs under the guide's parent.
    const auto isShown = [&] { return windows.GuideNodeParent->ChildCount() == 1; };
    ASSERT_TRUE(Until(isShown));
    // The tour points elsewhere, so this tap must not get through: the energy stays at 65. The tap
    // on Port1 does, and its price of 12 leaves 53.
    Tap(Main, "Ports/Port3");
    Pass(0.1f);
    EXPECT_EQ(Text(Main, "Captain/Energy/Text"), "65/100");
    Tap(Main, "Ports/Port1");
    Pass(0.1f);
    EXPECT_EQ(Text(Main, "Captain/Energy/Text"), "53/100");
    ASSERT_TRUE(Until(isShown));
    Tap(Main, "Rest");
    ASSERT_TRUE(Until(isShown));
    EXPECT_EQ(Text(Main, "Captain/Energy/Text"), "100/100");
    Tap(Main, "Places");
    Pass(0.1f);
    EXPECT_FALSE(windows.GuideRoot->Active());
    EXPECT_TRUE(Find(Main, "Places")->Active());
    EXPECT_TRUE(Find("UI2/Places", "Card1"));
    // The platform's answer to the back key.
    engine::Plugin::Current().Call(engine::PluginCall::DoSdk, "exit");
    EXPECT_TRUE(Until([] { return !Find("UI2/Places", "Card1"); }));
    // Offered once more, the tour must not begin again for somebody who has been through it.
    Run("require('Logic/Tutorial').Offer()");
    Pass(0.1f);
    EXPECT_FALSE(windows.GuideRoot->Active());
}

TEST_F(Playing, NobodyIsShownAroundElsewhere) {
    LogIn();
    // Puts back the real Open, which LogIn has replaced by one that is done at once. Tests that
    // are about the harbour itself do the same.
    Run("harbour.Open = openHarbour UI_Main.Return()");
    // In Lua 0 counts as true, so "and 0 or 1" does give 0 while the harbour is still coming.
    const auto hasHarbour = [] { return Get("harbour.IsComing() and 0 or 1") == 1; };
    Pass(0.1f);
    ASSERT_TRUE(Until(hasHarbour));
    const auto isShown = [] { return UIRootLua::Instance->GuideRoot->Active(); };
    // The field is still to come: the last wish counts.
    Run("require('Logic/Places').Open 'Field' UI_Main.ShowAround()");
    Pass(1);
    // The tour belongs to the main window: the wish for the field, spoken first, must not have
    // taken that window away.
    EXPECT_TRUE(isShown() && Find(Main, "Purse"));
    Run("require('Logic/Places').Open 'Field'");
    EXPECT_TRUE(Until([] { return bool(Find("UI2/Field", "Act1")); }));
    EXPECT_FALSE(isShown());
}

TEST_F(Playing, TheChartMakesWayForTheHarbourWhoeverAsksForIt) {
    LogIn();
    for (const char* way : {"UI_Main.Return()", "UI_Main.ShowAround()", "require('Logic/Places').Open 'Main'"}) {
        // Puts the chart back before each way, so that each one has to remove it by itself.
        Run("require('Logic/Store').Set('Main/IsAtSea', true)");
        Pass(0.1f);
        EXPECT_TRUE(Find(Main, "Chart")->Active()) << way;
        Run(way);
        Pass(0.1f);
        EXPECT_FALSE(Find(Main, "Chart")->Active()) << way;
    }
    // Who gives up a place that still loads comes back to no scene at all.
    Run("require('Logic/Places').Open 'Duel' require('Logic/Places').Leave()");
    // Right after leaving, no scene stands and the chart has to fill the gap. It goes once there
    // is something behind it again.
    EXPECT_EQ(Get("require('Logic/Store').Get 'Main/IsAtSea' and 1 or 0"), 1);
    EXPECT_TRUE(Until([] { return !Find(Main, "Chart")->Active(); }));
}

TEST_F(Playing, AShipThatArrivesBeforeTheHarbourStandsLeavesTheChart) {
    LogIn();
    Run("harbour.Open = openHarbour UI_Main.Return()");
    Pass(0.1f);
    // The test is worth something only while the harbour still loads, so this is asserted before
    // the ship sails.
    ASSERT_EQ(Get("harbour.IsComing() and 1 or 0"), 1);
    Run("UI_Main.OnPort(1) UI_Main.Arrive(1)");
    Pass(0.05f);
    // The arrival alone must not remove the chart, as there would be nothing behind it. It goes
    // when the harbour has come.
    EXPECT_TRUE(Find(Main, "Chart")->Active());
    EXPECT_TRUE(Until([] { return !Find(Main, "Chart")->Active(); }));
    EXPECT_EQ(Get("harbour.IsComing() and 1 or 0"), 0);
}

TEST_F(Playing, AScriptThatFailsInEachFrameStopsNoOthers) {
    application.emplace(options);
    ASSERT_TRUE(Until([] { return bool(Find(Login, "Server")); }));
    // Started at the login window, so the callback already fails in each frame while the player
    // logs in.
    Run("frames = require 'Logic/Frames' frames.Start(function() error 'broken' end)");
    // The server is told of each failure, also while it sends its key.
    LogIn();
    // A second callback in the same list. Its news can appear only if the failure of the first one
    // does not end the round.
    Run("frames.Start(function() require('Logic/Store').Set('Main/News', 'Ahoy') end)");
    // Emptied here, so that "broken" below must come from the frames after the second callback was
    // added.
    log.Take();
    Pass(0.1f);
    EXPECT_EQ(Text(Main, "News/Text"), "Ahoy");
    EXPECT_THAT(log.Take(), testing::Contains(testing::HasSubstr("broken")));
}

TEST_F(Playing, NobodyCanTypeTheColouredNameOfAnother) {
    LogIn();
    Run("UI_Chat.OnDraft('[FFC850]Anna[-]') UI_Chat.OnSay() "
        "require('Logic/Store').Set('Main/News', require('Logic/Store').Get('Chat/Items/1/Text'))");
    Pass(0.1f);
    // After the markup is stripped, the typed brackets are still there as plain characters. Had
    // they worked as a colour, they would be gone and only the name would be left.
    EXPECT_EQ(engine::WidgetText::StripSymbols(Text(Main, "News/Text")), "我 Me  [FFC850]Anna[-]");
}

TEST_F(Playing, WhoLogsOutAndInAgainHoldsTheSameAssets) {
    std::map<std::string, int> held;
    for (int run = 0; run < 3; ++run) {
        LogIn();
        Pass(1);
        std::map<std::string, int> now;
        // Notes how many references each loaded asset has. The first round sets the measure, and
        // the next two must match it in paths and in counts, so neither a forgotten release nor
        // one too many gets by.
        for (const auto& [path, asset] : MBundleManager::Instace->AssetDic) now[path] = asset->refCount;
        if (run == 0) held = now;
        EXPECT_EQ(now, held);
        // Goes back to the login within the same application, which the next LogIn then finds
        // running.
        Game::Instance->EnterStartup();
        Pass(0.05f);
    }
}

TEST_F(Playing, AFullHarbourIsNotAskedWithoutAPause) {
    application.emplace(options);
    ASSERT_TRUE(Until([] { return Text(Login, "Server") == "港口 Harbour"; }));
    // It sends the player away again, and from now on everybody who comes.
    const int port = server->Port();
    server.reset();
    // Declared before the listener whose callback counts in it, so it outlives that listener. It
    // is atomic because visits may be counted on another thread.
    std::atomic<int> visits = 0;
    const demo::Listener full(port, [&](demo::Connection&) { ++visits; });
    // The first round begins with the connection just lost, the second after one visit was turned
    // away.
    for (int before = 0; before < 2; ++before) {
        ASSERT_TRUE(
            Until([&] { return visits >= before && Text(Login, "Message") == "港口没有回应 No harbour answers"; }));
        // 40 frames are 2 seconds for the game and at least 0.2 real seconds for the listener. No
        // further visit may come in that time, so the client has to wait longer than this between
        // two attempts.
        for (int frame = 0; frame < 40; ++frame) {
            Pass(0.05f);
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        EXPECT_EQ(visits, before);
    }
}

TEST_F(Playing, APlaceOpensByItselfAndHearsRecordedTouches) {
    options.place = "Places";
    options.touches = folder / "touches.txt";
    // The first card, on the left of the upper row. The earlier line comes last.
    ASSERT_TRUE(engine::WriteFile(options.touches, "0.7 0 up 182 94\n\n0.5 0 down 182 94\n"));
    application.emplace(options);
    ASSERT_TRUE(Until([] { return Find("UI2/Places", "Card1") && Get("IsPlaceOpen() and 1 or 0") == 1; }));
    // The finger comes down at 0.5 and goes up at 0.7. After 0.4 seconds nothing may have opened,
    // and after 0.8 the window must be there.
    Pass(0.4f);
    EXPECT_FALSE(Find("UI2/WidgetShow", "Title"));
    Pass(0.4f);
    EXPECT_TRUE(Find("UI2/WidgetShow", "Title"));
    EXPECT_FALSE(Find("UI2/Places", "Card1"));

    Tap("UI2/Back", "Button");
    for (const char* gone : {"UI2/WidgetShow", "UI2/Places", "UI2/Back"}) EXPECT_FALSE(Find(gone, "")) << gone;
    // The test typed no name: a start with a place logs the player in by itself, under this one.
    EXPECT_EQ(Text(Main, "Captain/Name"), "海燕 Petrel");
}

TEST_F(Playing, AStageTakesThePlaceOfTheMainWindow) {
    options.place = "Courtyard";
    application.emplace(options);
    ASSERT_TRUE(
        Until([] { return engine::World::Current().Find("Courtyard") && Get("IsPlaceOpen() and 1 or 0") == 1; }));
    // The stage replaces the main window and brings a window with the way back, which the next
    // line uses.
    EXPECT_TRUE(!Find(Main, "Purse") && Find("UI2/Back", "Button"));
    Tap("UI2/Back", "Button");
    EXPECT_TRUE(Until([] { return !engine::World::Current().Find("Courtyard"); }));
    EXPECT_TRUE(Find(Main, "Purse"));

    // A finger moves the ships before the harbour, also after a window that covered them.
    Run("local places = require 'Logic/Places' places.Open 'Bag' places.Leave()");
    Pass(0.1f);
    // Each event gets a frame of its own, as a drag is told by the change from one frame to the
    // next. The height stays the same.
    const auto drag = [this](engine::InputEvent::Kind kind, float x) {
        engine::Input::Current().Push({.kind = kind, .position = {x, 150}});
        Pass(0.05f);
    };
    drag(engine::InputEvent::Kind::TouchBegan, 200);
    drag(engine::InputEvent::Kind::TouchMoved, 210);
    drag(engine::InputEvent::Kind::TouchEnded, 210);
    // The finger went 10 pixels to the right, from 200 to 210, and this layer must answer with
    // -10.
    EXPECT_EQ(Find(Main, "Bay/Near")->LocalPosition().x, -10);
}

TEST_F(Playing, OfTwoStagesTheLastOneIsSeen) {
    LogIn();
    Run("places, scenes = require 'Logic/Places', require 'Logic/Scenes' places.Open 'Courtyard'");
    const auto stands = [] { return Get("scenes.IsThere() and 1 or 0") == 1; };
    ASSERT_TRUE(Until(stands));
    // Both wishes come in one script, so the second is spoken before the first scene can stand.
    Run("places.Open 'Field' places.Open 'Summoning'");
    EXPECT_TRUE(Until([&] { return SceneLoader::SceneIsFullyLoaded("Summoning") && stands(); }));
    // The captured picture covers the change of scenes. It has to be gone in the end, or the new
    // scene would stand there unseen.
    EXPECT_TRUE(Until([] { return engine::World::Current().FindAll<ScreenCaptureEffect>().empty(); }))
        << "the old picture hides it";
}

TEST_F(Playing, APlaceThatStillWaitsForItsTransitionIsForgottenByWhoeverGoesElsewhere) {
    // Each case names a way to go elsewhere and a node that proves the arrival: one leads to
    // another place, the other back to the login.
    struct {
        const char *way, *window, *path;
    } const cases[] = {{"places.Open 'Tavern'", "UI2/Tavern", "Title"},
                       {"require('Logic/Platform').On.Left()", Login, "Server"}};
    for (const auto& c : cases) {
        LogIn();
        Run("places, scenes = require 'Logic/Places', require 'Logic/Scenes' places.Open 'Courtyard'");
        ASSERT_TRUE(Until([] { return Get("scenes.IsThere() and 1 or 0") == 1; }));
        Run(std::string("places.Open 'Field' ") + c.way);
        // Long enough for the field to appear after all if its opening were only delayed and not
        // dropped.
        Pass(4);
        EXPECT_TRUE(Find(c.window, c.path)) << c.way;
        EXPECT_FALSE(SceneLoader::SceneIsFullyLoaded("Field")) << c.way;
        EXPECT_TRUE(engine::World::Current().FindAll<ScreenCaptureEffect>().empty()) << c.way;
        // Each case needs a courtyard that was entered from a fresh login, so the application
        // starts anew.
        application.reset();
    }
}

TEST_F(Playing, WhoDoesNotWaitForAPlaceIsBackBeforeTheHarbour) {
    LogIn();
    Run("harbour.Open = openHarbour "
        "places, scenes, platform = require 'Logic/Places', require 'Logic/Scenes', require 'Logic/Platform'");
    // Asks for both: a scene stands, and the harbour is no longer on its way.
    const auto stands = [] { return Get("scenes.IsThere() and not harbour.IsComing() and 1 or 0") == 1; };
    // The cases run in one application, one after the other. The last one ends at the login
    // window, so a case that needs the main window has to stand before it.
    struct {
        const char *way, *window, *path;
    } const cases[] = {{"places.Open 'Courtyard' places.Leave()", Main, "Purse"},
                       {"places.Open 'Courtyard' places.Open 'Settings' places.Leave()", Main, "Purse"},
                       {"places.Open 'Courtyard' places.Open 'Settings' platform.On.Left()", Login, "Server"}};
    for (const auto& c : cases) {
        Run(c.way);
        EXPECT_TRUE(Until(stands)) << c.way;
        Pass(0.1f);
        EXPECT_TRUE(SceneLoader::SceneIsFullyLoaded("Harbour")) << c.way;
        EXPECT_TRUE(Find(c.window, c.path)) << c.way;
        EXPECT_FALSE(Find("UI2/Settings", "")) << c.way;
    }
}

TEST_F(Playing, NobodySeesThatNoSceneStands) {
    LogIn();
    Run("harbour.Open = openHarbour "
        "places, scenes = require 'Logic/Places', require 'Logic/Scenes' UI_Main.Return()");
    // Four things may fill the screen: a scene that stands, the chart, the loading window or a
    // captured picture of what was there before. One of them must be there in each frame.
    const auto isHidden = [] {
        const auto chart = Find(Main, "Chart");
        return Get("scenes.IsThere() and 1 or 0") == 1 || (chart && chart->Active()) ||
               LoadingLogic::Instance->GetNode().FindPath("Content")->Active() ||
               !engine::World::Current().FindAll<ScreenCaptureEffect>().empty();
    };
    // Each follows a few frames after the one before, mostly while that still loads.
    for (const char* way : {"places.Open 'Tavern'", "places.Open 'Courtyard'", "places.Leave()", "places.Open 'Places'",
                            "places.Open 'Settings'", "places.Leave()", "places.Open 'Field'", "places.Open 'Bag'",
                            "places.Open 'Duel'", "places.Leave()", "places.Open 'Evening'", "places.Open 'Settings'",
                            "places.Open 'Globe'", "places.Leave() places.Open 'Bag'", "places.Open 'Courtyard'",
                            "places.Leave()", "places.Open 'Evening'", "places.Open 'Bag'"}) {
        Run(way);
        // Four frames are 0.2 seconds. Checking after each one also finds a gap that lasts a
        // single frame.
        for (int frame = 0; frame < 4; ++frame) {
            Pass(0.05f);
            EXPECT_TRUE(isHidden()) << way << ", frame " << frame;
        }
    }
    // After so many broken changes the last one still has to arrive, or the covers would hide a
    // game that is stuck.
    EXPECT_TRUE(Until([] { return Get("scenes.IsThere() and 1 or 0") == 1; }));
}

TEST_F(Playing, ASceneThatNeverComesLocksNobodyIn) {
    LogIn();
    // A minute passes within few frames, in which no server could answer in time.
    Run("EngineFunction.StopToGate() "
        "scenefunction.CreateAllScene = function() end require('Logic/Places').Open 'Field'");
    const auto isCovered = [] { return LoadingLogic::Instance->GetNode().FindPath("Content")->Active(); };
    ASSERT_TRUE(Until(isCovered));
    // Steps the loop directly, with longer frames than Pass makes: 200 times 0.33 are 66 seconds.
    // After that the cover must have given up by itself.
    for (int frame = 0; frame < 200; ++frame) application->GetLoop().Step(0.33f);
    EXPECT_FALSE(isCovered());
    Tap("UI2/Back", "Button");
    EXPECT_TRUE(Until([] { return bool(Find(Main, "Purse")); }));
}

TEST_F(Playing, WindowsAreWholeInTheFirstPicture) {
    LogIn();
    // Leaves the former place first and goes through the window of places, as a player would. Tap
    // passes just two frames, so what is checked after it must have been filled at once.
    const auto open = [&](const char* card) {
        Run("local places = require 'Logic/Places' places.Leave() places.Open 'Places'");
        Pass(0.4f);
        Tap("UI2/Places", card);
    };
    open("Card3");
    EXPECT_TRUE(Find("UI2/Bag", "Scroll/Goods/0"));
    open("Card6");
    // Equal positions would mean that the ring has not been laid out yet and its members lie on
    // top of each other.
    EXPECT_NE(Find("UI2/Deck", "Crew/Ring/1")->LocalPosition(), Find("UI2/Deck", "Crew/Ring/2")->LocalPosition());
}

TEST_F(Playing, AFriendFeelsWhereAFingerTouchesHer) {
    options.place = "Touch";
    application.emplace(options);
    ASSERT_TRUE(Until([] { return bool(Find("UI2/Touch", "Told")); }));
    Pass(1);
    for (const auto kind : {engine::InputEvent::Kind::TouchBegan, engine::InputEvent::Kind::TouchEnded}) {
        // A fixed point in the picture of 667 by 375, so the answer depends on the friend's pose
        // and on the camera. A change of either may need another point.
        engine::Input::Current().Push({.kind = kind, .position = {376, 193}});
        Pass(0.05f);
    }
    Pass(0.1f);
    EXPECT_THAT(Text("UI2/Touch", "Told/Text"), testing::HasSubstr("My coat!"));
}

TEST_F(Playing, TheQualityOfThePictureOutlivesARestart) {
    const char* settings = "UI2/Settings";
    LogIn();
    Run("require('Logic/Places').Open 'Settings'");
    EXPECT_EQ(Text(settings, "Panel/Thing2/State"), "细 Fine");
    // Each of the five switches is turned twice, so it ends where it began and the chosen level
    // must still be recognised.
    Run("UI_Settings.OnLevel(2)"
        "for _, switch in ipairs {1, 3, 6, 7, 8} do for _ = 1, 2 do UI_Settings.OnThing(switch) end end");
    EXPECT_EQ(Get("require('Logic/Quality').Level() or 0"), 2) << "off and on again is no change";
    Tap(settings, "Panel/Level1");
    EXPECT_EQ(GameSetting::ShadowQuality(), 0);
    EXPECT_FALSE(GameSetting::PlanarReflection());
    Tap(settings, "Panel/Thing1");
    // Switching the mirror on at the lowest level has to bring this setting along, as the mirror
    // alone would show nothing.
    EXPECT_EQ(GameSetting::RenderLevel(), 0) << "or the water mirrors nothing";
    Pass(0.6f);
    EXPECT_EQ(Text(settings, "Panel/Thing1/State"), "开 On");
    // The loop is stepped by 0.05 seconds, and that is the 50.0 ms shown here.
    EXPECT_EQ(Text(settings, "Panel/Frame"), "50.0 ms");

    application.reset();
    // Spoils the value while no application runs. The 0 below can then come only from what was
    // stored, not from a static that survived.
    GameSetting::SetShadowQuality(2);
    LogIn();
    EXPECT_EQ(GameSetting::ShadowQuality(), 0);
    EXPECT_TRUE(GameSetting::PlanarReflection());
    // The choice lasts beyond the application, so the test ends by choosing level 3 again.
    Run("require('Logic/Quality').Choose(3)");
}

TEST_F(Playing, APartOfTheStoryWaitsForTaps) {
    options.place = "Story";
    application.emplace(options);
    ASSERT_TRUE(Until([] { return bool(Find("UI2/Story", "SkipButton")); }));
    EXPECT_EQ(Get("IsPlaceOpen() and 1 or 0"), 1) << "nothing hides its beginning";
    // Drops what was logged during the start, so the last check judges the story alone.
    log.Take();
    // Each tap ends a line, of which there are six.
    int taps = 0;
    // The limit of 20 ends the loop if the story never does. The count of 6 below then fails
    // instead of the test hanging.
    while (TimelineMgr::IsPlaying() && taps < 20) {
        // Taps only while a line waits for it, so a tap between two lines is not counted.
        if (TimelineMgr::Shown()->TimelineDialogState) {
            for (const auto kind : {engine::InputEvent::Kind::TouchBegan, engine::InputEvent::Kind::TouchEnded}) {
                engine::Input::Current().Push({.kind = kind, .position = {300, 200}});
                Pass(0.05f);
            }
            ++taps;
        }
        Pass(0.1f);
    }
    EXPECT_EQ(taps, 6);
    EXPECT_TRUE(Until([] { return bool(Find("UI2/Back", "Button")); }));
    EXPECT_TRUE(engine::World::Current().Find("SceneCamera"));
    EXPECT_TRUE(Until([] { return SoundManager::EnableBGM(); }));
    for (const std::string& line : log.Take()) EXPECT_FALSE(line.starts_with("e")) << line;
}

TEST_F(Playing, CutScenesFollowEachOtherAndTheMusicReturns) {
    options.place = "Evening";
    application.emplace(options);
    ASSERT_TRUE(Until([] { return bool(Find("UI2/Story", "SkipButton")); }));
    // The last cut-scene asked for the courtyard's tune when this one played already.
    Run(R"(Sounds, Story = require "Logic/Sounds", require "Logic/Story"
           Sounds.PlayMusic(Sounds.Music.Courtyard)
           UI_Story.OnSkip())");
    Pass(0.2f);
    EXPECT_TRUE(SoundManager::EnableBGM());

    // The end of the first scene starts the second, from within the first one's callback. The
    // global "begun" tells that the second really plays.
    Run(R"(Story.Play("Evening", Story.Short, {OnEnd = function()
               Story.Play("Evening", Story.Short, {OnBegin = function() begun = 1 end, OnEnd = function() ended = 1 end})
           end})
           Story.Stop())");
    EXPECT_TRUE(Until([] { return Get("begun or 0") == 1; }));
    // The assertion stands in the same script as Stop, so OnEnd must be called before Stop returns
    // and not a frame later.
    Run("Story.Stop() assert(ended == 1)");
    EXPECT_FALSE(TimelineMgr::IsPlaying());

    const auto isCovered = [] { return LoadingLogic::Instance->GetNode().FindPath("Content")->Active(); };
    Run("UI_Story.Open('Nowhere', Story.Short)");
    // The cover comes even for a scene that does not exist, and the next check waits until it is
    // lifted.
    EXPECT_TRUE(isCovered());
    EXPECT_TRUE(Until([&] { return !isCovered(); })) << "the player can go on without one that is not there";
}

TEST_F(Playing, AVoiceMessageComesBackAndTheAccountCanBeLeft) {
    LogIn();
    // The first press only brings up the question for the microphone. The recording that counts is
    // the second one.
    Run("require('Logic/Places').Open 'Voice' UI_Voice.OnPress() UI_Voice.OnRelease()");
    Pass(1.2f);  // the player has allowed it
    Run("UI_Voice.OnPress()");
    Pass(1.5f);
    Run("UI_Voice.OnRelease()");
    // The button was held for 1.5 seconds, which the message shows as 2.
    EXPECT_TRUE(Until([] { return Text("UI2/Voice", "Message1/Text") == "▶  海燕 Petrel  2 秒 s"; }));
    EXPECT_TRUE(Until([] { return Text("UI2/Voice", "News").empty(); }));
    EXPECT_EQ(Get("soundfunction.PlaySpeechVoice('unknown')"), 1);

    // Leaves goods and a message behind, so that the end of the test can see whether they are
    // still there for the next player.
    Run("UI_Bag.Add(7, 2) UI_Chat.Open() UI_Chat.OnDraft 'Ahoy' UI_Chat.OnSay()");
    Run("require('Logic/Places').Open 'Account'");
    Pass(0.2f);
    Run("UI_Account.OnCode 'SEA' UI_Account.OnAct(1)");
    EXPECT_TRUE(Until([] { return Text("UI2/Account", "News") == "兑换成功 The gift is yours"; }));
    Run("UI_Account.OnAct(6)");
    EXPECT_TRUE(Until([] { return Text(Login, "Message") == "已登出 You have logged out"; }));
    // The next player may be another one.
    Run("store = require 'Logic/Store' UI_Bag.Open() UI_Chat.Open()");
    // One number checks both: if the bag still holds the goods, the expression is false and Get
    // makes 0 of it, which is not 30.
    EXPECT_EQ(Get("store.Get 'Bag/Items/7/Count' == '' and store.Get 'Chat/Count'"), 30);
}

TEST_F(Playing, TheHarbourShowsWhatItsQualityAllows) {
    // The two places differ in their quality. The steps looked for below must be in the trace of
    // Harbour3 and missing in that of Harbour1.
    for (const char* place : {"Harbour1", "Harbour3"}) {
        options.place = place;
        application.emplace(options);
        ASSERT_TRUE(Until([] { return engine::World::Current().Find("Harbour") && !Find(Main, "Purse"); }));
        Pass(1);
        const std::string trace = application->GetDisplay().Pipeline().TraceText();
        // The line break before the name makes it match only at the beginning of a line of the
        // trace.
        EXPECT_EQ(trace.find("\nCamera: SceneCopies"), trace.npos) << "windows need none";
        for (const char* step : {"PlanarReflectionsCamera", "SceneCamera: Shadows", "SceneCamera: PerObject Shadowmap"})
            EXPECT_EQ(trace.find(step) != trace.npos, options.place == "Harbour3") << place << " " << step;
        application.reset();
    }
}

TEST_F(Playing, CharactersHaveARoundShadowAtTheLowestQuality) {
    LogIn();
    // Tried and not chosen, and Restore at the end takes it back.
    Run("places, quality = require 'Logic/Places', require 'Logic/Quality' quality.Try(1)");
    for (const std::string place : {"Figures", "Field", "Touch", "Duel"}) {
        Run("places.Open '" + place + "'");
        // Waits for the scene as well as the shadow, as a shadow of the scene before could
        // otherwise pass for one of this.
        EXPECT_TRUE(Until([&] {
            return SceneLoader::SceneIsFullyLoaded(place) && !engine::World::Current().FindAll<BlobShadow>().empty();
        })) << place;
    }
    Run("quality.Restore()");
}

TEST_F(Playing, ADuelGoesOnWhateverIsBrokenOff) {
    options.place = "Duel";
    application.emplace(options);
    constexpr const char* duel = "UI2/FightUI/RoundFightNew";
    // The acts can be seen only while the player has the turn, so this also tells when a round is
    // over.
    const auto mayChoose = [&] {
        const auto acts = Find(duel, "Acts");
        return acts && acts->Active();
    };
    ASSERT_TRUE(Until(mayChoose));
    EXPECT_EQ(Get("IsPlaceOpen() and 1 or 0"), 1) << "nothing hides its beginning";
    log.Take();
    // The first round is broken off and the second is played out, which shows that the duel still
    // works after the skip.
    for (const char* act : {"Acts/Act2", "Acts/Act1"}) {
        Tap(duel, act);
        Pass(0.1f);
        Tap(duel, "Aims/Aim2");
        // The great slash is broken off while its picture stops the time.
        if (act == std::string("Acts/Act2")) {
            Pass(0.4f);
            // Game time stands still here while the loop is stepped on, so Skip has to work
            // without it.
            EXPECT_EQ(engine::Time().scale, 0);
            Tap(duel, "Skip");
        }
        Pass(0.1f);
        // The turn must have passed on. Without this check the wait below could be met by the old
        // turn.
        EXPECT_FALSE(mayChoose());
        // The opponent has its turn in between.
        ASSERT_TRUE(Until([&] { return mayChoose(); })) << act;
    }
    Tap("UI2/Back", "Button");
    EXPECT_TRUE(Until([] { return bool(Find(Main, "Purse")); }));
    for (const std::string& line : log.Take()) EXPECT_FALSE(line.starts_with("e")) << line;
}

TEST_F(Playing, TestersHaveTheirToolsOverTheRunningGame) {
    LogIn();
    EXPECT_FALSE(DebugHelper::helperInstance);
    Tap(Main, "Tools");
    EXPECT_TRUE(DebugHelper::helperInstance);

    log.Take();
    Run("require('Logic/Places').Open 'Testers'");
    // The overlay's button ends at 300 + 100.05 - 50 = 350.05 pixels. One unit of the windows is
    // half a pixel, so the left edge of Back lies at 333.5 + (middle - 90) * 0.5, and its middle
    // has to be beyond about 123 units.
    constexpr float endOfDoor = 300 + 0.15f * Width - 50;
    const float middle = Find("UI2/Back", "Button")->LocalPosition().x, half = 90, unit = Height / 750.0f;
    EXPECT_GT(Width / 2.0f + (middle - half) * unit, endOfDoor) << "the button \"door\" covers it";
    Tap("UI2/Testers", "Commands");
    Pass(0.1f);
    EXPECT_TRUE(Find("UI/Gm/GM", "Board/Line"));
    // No tap goes before the text, so the line of the console must have the focus as soon as its
    // window opens.
    engine::Input::Current().Push({.kind = engine::InputEvent::Kind::Text, .text = "!!gold"});
    Pass(0.1f);
    EXPECT_EQ(Console::singleton->GMInputText(), "!!gold");
    Tap("UI/Gm/GM", "Board/Close");
    Tap("UI2/Testers", "Hide");
    EXPECT_FALSE(DebugHelper::helperInstance->Active());
    Tap("UI2/Testers", "HideUI");
    // The windows are gone, and Tap could no longer reach one. That is why the helper, hidden a
    // moment ago, has to be back by now.
    EXPECT_FALSE(UIRootLua::Instance->GetNode().Active());
    EXPECT_TRUE(DebugHelper::helperInstance->Active()) << "it brings the windows back";

    // The scene for tests takes the place of the game's, also for the windows that come back over it.
    GuiTester overlay(application->GetLoop());
    overlay.Step(2);
    overlay.Tap("door");
    overlay.Tap("进入特效测试场景");
    EXPECT_TRUE(Until([] { return CameraManager::Instance->HasCurCamera(); }));
    overlay.Tap("HideUI");
    EXPECT_TRUE(UIRootLua::Instance->GetNode().Active());
    for (const std::string& line : log.Take()) EXPECT_FALSE(line.starts_with("e")) << line;
}

TEST_F(Playing, AnUnknownPlaceIsToldWithThoseThatThereAre) {
    options.place = "Atlantis";
    application.emplace(options);
    // An unknown place ends the program instead of leaving it at the login, and the log then names
    // the places to choose from.
    ASSERT_TRUE(Until([&] { return application->GetLoop().IsQuitting(); }));
    EXPECT_THAT(log.Take(),
                testing::Contains(testing::HasSubstr("There is no place Atlantis. There are: Main, Places")));
}

TEST_F(Playing, WindowsComeAndGoWithoutLeavingAnything) {
    LogIn();
    const auto openAndClose = [&](int times) {
        for (int i = 0; i < times; ++i) {
            Run("local windows = require 'Logic/Windows' windows.Close 'Main' windows.Open 'Main'");
            Pass(0.05f);
        }
        // Compiled code would count, too.
        Run("jit.off() jit.flush() collectgarbage() collectgarbage()");
    };
    // Large blocks move between the two places where memory comes from.
    const auto bytesInUse = [&] {
        Pass(1);
        return static_cast<std::int64_t>(mallinfo2().uordblks + mallinfo2().hblkhd);
    };
    // Goes through the windows and waits before anything is measured, so that what is created once
    // and then kept does not count as lost.
    openAndClose(20);
    Pass(10);
    const double scripts = Get("collectgarbage 'count'");
    // On a busy machine the graphics driver draws late and keeps what it needs. What we lose is missing every time.
    constexpr std::int64_t most = 250'000;
    std::int64_t lost = most;
    // One round below the limit is enough. A leak of 5000 bytes with each opening would lose
    // 250,000 in each round of 50 and so fail all ten.
    for (int round = 0; round < 10 && lost >= most; ++round) {
        const std::int64_t bytes = bytesInUse();
        openAndClose(50);
        lost = bytesInUse() - bytes;
    }
    // Lua counts in kilobytes, so the scripts may differ by 4 KB after all the rounds.
    EXPECT_NEAR(Get("collectgarbage 'count'"), scripts, 4);
    EXPECT_LT(lost, most);
}

TEST_F(Playing, ALostConnectionLeadsBackToTheLogin) {
    LogIn();
    // A server leaves out what a player does not have, which must not keep them from coming again.
    Run("newRecvMessage({Gold = 5, Attributes = {}}, 1100, 2, 0, 0)");
    Pass(0.1f);
    // The energy is missing in the message, and the window has to show a fallback for it instead
    // of failing.
    EXPECT_EQ(Text(Main, "Captain/Energy/Text"), "0/1");
    server.reset();
    EXPECT_TRUE(Until([] { return Text(Login, "Message") == "港口没有回应 No harbour answers"; }));
    // The main window has to go as well, or the player could go on tapping in a game without a
    // server.
    EXPECT_FALSE(Find(Main, "Captain"));
}

}  // namespace
