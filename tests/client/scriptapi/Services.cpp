/*
 * Checks the entries of the table that serve windows, preloading, dates, files, timers, random
 * numbers, settings and further scripts. Each test acts through Lua and then compares either the
 * notes of the script or the state on the C++ side, such as nodes, held bundles and files on disk.
 * Some tests swap things that belong to the whole process, like the source of dates or the limit
 * on file sizes, and have to put them back before they end.
 */
#include <sys/resource.h>

#include <csignal>
#include <filesystem>

#include "client/core/Define.h"
#include "client/core/GameSetting.h"
#include "client/core/TimeDispatcher.h"
#include "client/loading/LoadingLogic.h"
#include "engine/base/DateTime.h"
#include "engine/platform/Preferences.h"
#include "tests/client/scriptapi/Api.h"

using namespace client;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using Api = WithApi;

/// A loading screen that shows nothing.
class Preloading : public LoadingLogic {
protected:
    // Sets Instance without running the OnCreate of the base class.
    void OnCreate() override { Instance = this; }
};

TEST_F(Api, WindowsOpenOnTheLayerThatStandsSixth) {
    AddTemplate("Bag", R"({"name": "Bag"})");
    Call("ShowUI('Bag', 10, 20, 0, 0, 1, 0, 0, 7)");
    ASSERT_TRUE(Window("Bag"));
    EXPECT_EQ(Window("Bag")->Parent()->Name(), "High");
    EXPECT_EQ(Window("Bag")->LocalPosition(), glm::vec3(10, 20, 0));
    Run("EngineFunction.CloseUI('Bag', 1, 1, 0, '')");
    EXPECT_FALSE(Window("Bag"));

    root->UIRoot->SetActiveHeight(720);  // 1280.64 units wide
    Run("Note(unpack(EngineFunction.GetScreenSize()))");
    // The width reaches the script without its fraction: 1280.64 becomes 1280.
    EXPECT_EQ(Calls().back(), "1280 720");

    const auto camera = root->UiCamera->Get<engine::WidgetCamera>();
    // Set twice on purpose. The second call must leave the mask as it is, all layers but the
    // fifth; code that merely flipped the mask would end at 1u << 5 instead.
    Run("EngineFunction.SetOnlyDragObj(true) EngineFunction.SetOnlyDragObj(true)");
    EXPECT_EQ(camera->eventReceiverMask, ~(1u << 5));
    Run("EngineFunction.SetOnlyDragObj(false)");
    EXPECT_EQ(camera->eventReceiverMask, 1u << 5);
    engine::DestroyNow(root->GetNode());
    // Without the root of the windows there is no size to tell, and the script gets nil instead of
    // an error.
    EXPECT_EQ(Call("GetScreenSize()"), "nil");
}

// Open runs while ShowUI is still at work, so the window is closed before it has been shown.
// ShowUI must cope with that and the bundle must not stay held.
TEST_F(Api, AWindowThatItsOwnScriptClosesDoesNotShow) {
    AddTemplate("Bag", R"({"name": "Bag", "components": [{"LuaBindInit": {"UIInitLuaFunc": "Open"}}]})");
    Run("function Open() EngineFunction.CloseUI('Bag', 0, 1, 0, '') end");
    Call("ShowUI('Bag', 0, 0, 0, 0, 0, 0, 0, 1)");
    EXPECT_FALSE(Window("Bag"));
    EXPECT_EQ(bundles->held["Bag"], 0);
    // Call has already taken the note of its own result, so whatever is left would come from
    // elsewhere.
    EXPECT_THAT(Calls(), IsEmpty());
}

TEST_F(Api, ModelsComeFirstInScriptsAndSecondInTheLoadingScreen) {
    engine::NewNode("Settings")->Add<GameSetting>()->assetBundleMode = false;
    const auto loading = engine::NewNode("Loading")->Add<Preloading>();
    Run("EngineFunction.SetPreLoad({'m'}, {})");
    loading->FightResourcePreLoad([] {});
    EXPECT_THAT(bundles->held, IsEmpty());  // without animations there is nothing to do
    Run("EngineFunction.SetPreLoad({'m'}, {'a'})");
    loading->FightResourcePreLoad([] {});
    // Model m becomes Model/m.prefab and animation a becomes a.controller. Were the two lists
    // mixed up on their way, Model/a.prefab and m.controller would be held.
    EXPECT_THAT(bundles->held, ElementsAre(testing::Key("Model/m.prefab"), testing::Key("a.controller")));
}

TEST_F(Api, DatesFollowTheZoneOfTheDevice) {
    std::int64_t ahead = 0;
    // The second function reads ahead by reference, so the zone can be changed in the middle of
    // the test. It must not outlive that variable, which is why the machine's dates are set again
    // at the end.
    engine::SetDateSource({[] { return engine::DateTime(638000000000000000, engine::DateKind::Utc); },
                           [&](engine::DateTime) { return ahead; }});
    const char* moment = "638000000000000000";
    const auto call = [&](const char* name) { return Call(std::string(name) + "(" + moment + ")"); };
    EXPECT_EQ(call("SBToDateTime"), "2022 9 28 22 13 20");
    // 19800 seconds are five and a half hours: 22:13:20 becomes 3:43:20 on the next day.
    // CBToDateTime stays at the time without the zone, and GetTimeSynInfo gives the offset in
    // minutes, 330.
    ahead = 19800;
    EXPECT_EQ(call("SBToDateTime"), "2022 9 29 3 43 20");
    EXPECT_EQ(call("CBToDateTime"), "2022 9 28 22 13 20");
    EXPECT_EQ(call("GetTimeSynInfo"), "6.38e+17 6.38e+17 330");
    // A number of this size is noted as 6.38e+17, which would hide small errors, so the script
    // notes the difference.
    Run("Note(EngineFunction.BinaryToTicks(EngineFunction.TicksToBinary(638000000000000000)) - 638000000000000000)");
    EXPECT_THAT(Calls(), ElementsAre("0"));
    engine::SetDateSource(engine::MachineDates());
}

TEST_F(Api, FilesStayInTheCacheFolder) {
    folder.Write("outside/keep.lua", "kept");
    // Mode 1 appends and mode 2 replaces. Missing folders are made on the way, a doubled slash
    // counts as one, and a leading slash still means the cache folder.
    Run(R"(
        EngineFunction.WriteFileData('a//b/note.lua', 'one', 1)
        EngineFunction.WriteFileData('a/b/note.lua', ' two', 1)
        EngineFunction.WriteFileData('a/b/text.txt', 'old', 1)
        EngineFunction.WriteFileData('/a/b/text.txt', 'new', 2))");
    EXPECT_EQ(folder.Read("cache/a/b/note.lua"), "one two");
    EXPECT_EQ(Call("ReadFileData('a/b/text.txt')"), "new");
    EXPECT_EQ(Call("ReadFileData('c/d')"), "nil");
    // Reading must not create the folder of a file that is not there.
    EXPECT_FALSE(std::filesystem::exists(folder.root / "cache/c"));
    // The folder holds note.lua and text.txt, yet the count is 1. Files in folders below are not
    // counted, hence 0 for 'a', and a missing folder counts 0 as well.
    EXPECT_EQ(Call("GetFilesCount('a/b')"), "1");
    EXPECT_EQ(Call("GetFilesCount('a')"), "0");
    EXPECT_EQ(Call("GetFilesCount('c')"), "0");
    EXPECT_EQ(Call("GetFilesCount()"), "nil");

    // A link inside the cache leads out without any ".." in the path, so comparing the text of
    // paths is not enough. 'a/..' is refused too, although it ends at the cache folder itself.
    std::filesystem::create_symlink(folder.root / "outside", folder.root / "cache/link");
    for (const char* call :
         {"DeleteDirectoryFiles('../outside')", "DeleteDirectoryFiles('link')", "WriteFileData('a/../../x', '', 0)",
          "ReadFileData('link/keep.lua')", "GetFilesCount('a/..')"}) {
        EXPECT_TRUE(Raises(call)) << call;
        EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("leads out of its folder")));
    }
    EXPECT_EQ(folder.Read("outside/keep.lua"), "kept");
    EXPECT_FALSE(std::filesystem::exists(folder.root / "x"));

    Run("EngineFunction.DeleteDirectoryFiles('a') EngineFunction.DeleteDirectoryFiles('a/b')");
    // The files go but their folder stays: is_empty throws for a path that does not exist.
    EXPECT_TRUE(std::filesystem::is_empty(folder.root / "cache/a/b"));
}

TEST_F(Api, WhereThereIsNoRoomFilesStayAndSettingsStillCount) {
    engine::NewNode("Settings")->Add<GameSetting>();
    Run("EngineFunction.WriteFileData('text', 'old', 0)");
    // By default this signal ends the process when a file grows past the limit. Ignored, it lets
    // the write fail with an error that the entry can report.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit usual;
    getrlimit(RLIMIT_FSIZE, &usual);
    // Lowers the soft limit alone. The hard one stays as it was, so that the usual limit can be
    // set again without special rights.
    const rlimit tight{100, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &tight);
    for (const char* mode : {"0", "1"})
        EXPECT_TRUE(Raises(std::string("WriteFileData('text', string.rep('new', 100), ") + mode + ")")) << mode;
    EXPECT_TRUE(Raises("SaveData2File('text', string.rep('new', 100))"));
    EXPECT_FALSE(Raises("GameSettingChange('Resolution', '2')"));
    setrlimit(RLIMIT_FSIZE, &usual);
    // 300 bytes do not fit into 100, whether they replace or extend the file. A plain append would
    // have left the first 97 of them behind "old".
    EXPECT_EQ(folder.Read("cache/text"), "old");
    EXPECT_EQ(GameSetting::Resolution(), 1);
    log.Take();
}

TEST_F(Api, TriggersCallBackAfterTheirTime) {
    Run("function Ring(id) Note('ring', id) end EngineFunction.CreateTrigger(400, '', 'Ring', 7)");
    // The loop moves the time on first, then the dispatcher looks for what is due.
    const auto pass = [&](float seconds) {
        loop.Step(seconds);
        TimeInstance::instance().Update();
    };
    pass(399);
    EXPECT_THAT(Calls(), IsEmpty());
    pass(2);
    // The trigger is due at 400 seconds and has rung at 401. The long wait shows that it does not
    // ring again.
    pass(500);
    EXPECT_THAT(Calls(), ElementsAre("ring 7"));

    // The scripts of the next game know nothing of it.
    Run("EngineFunction.CreateTrigger(1, '', 'Ring', 8)");
    StartScripts();
    // The new scripts get a Ring of their own, as silence would prove nothing if there were no
    // function to call.
    Run("function Ring(id) Note('wrong', id) end");
    pass(2);
    EXPECT_THAT(Calls(), IsEmpty());
}

TEST_F(Api, FightsDrawTheSameNumbersAgain) {
    // Call puts the name of the table before the first entry only, so the others bring it along.
    // All three results end up in one note.
    const char* draws =
        "FightSeedRandom(1, 10), EngineFunction.FightSeedRandom(0, 3, 8), "
        "EngineFunction.FightSeedRandom(1, 1000)";
    EXPECT_EQ(Call("FightSeedRandom(0, 12345)"), "0");
    const std::string first = Call(draws);
    EXPECT_NE(Call(draws), first);
    EXPECT_EQ(Call("FightSeedRandom(0, 12345)"), "0");
    EXPECT_EQ(Call(draws), first);
    // With 0, one more number sets the seed and returns 0, while two more are the bounds of a
    // draw. Equal bounds leave a single result, and they may be negative.
    EXPECT_EQ(Call("FightSeedRandom(0, -5, -5)"), "-5");
}

TEST_F(Api, SettingsAreAppliedAndKept) {
    const auto settings = engine::NewNode("Settings")->Add<GameSetting>();
    settings->IsPrintTestLog = true;
    settings->UpdateEnable = true;
    // Lua tells capitals from small letters, so the mixed spelling of these fields is part of what
    // scripts rely on; another spelling would give nil.
    Run(R"(
        local data = EngineFunction.GetGameSettingData()
        Note(data.isEnableGuidance, data.IsEnableFunctionTip, data.UpdateEnable, data.IsNetMessageDebug))");
    EXPECT_THAT(Calls(), ElementsAre("true true true false"));
    Run("EngineFunction.GameSettingChange('FrameRate', '60')");
    EXPECT_EQ(Call("GetGameSetting('FrameRate')"), "60");
    EXPECT_EQ(Call("GetGameSetting('Other')"), "");
}

TEST_F(Api, ScriptsRunFurtherScripts) {
    for (const char* name : {"One", "Two", "Three"})
        bundles->AddText("Lua/" + std::string(name) + ".lua.bytes", "Note('" + std::string(name) + "')");
    // The empty name between the two bars costs one line in the log and does not keep Three from
    // running.
    Run("EngineFunction.IncludeLua('One|Two||Three')");
    EXPECT_THAT(Calls(), ElementsAre("One", "Two", "Three"));
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("IncludeLua Faild =")));
    Run("EngineFunction.DoString('Note(1)') Note(pcall(EngineFunction.DoString, 'error(5, 0)'))");
    // DoString passes the error on to pcall. The note of 1 came before it, so the last one is
    // compared.
    EXPECT_THAT(Calls().back(), HasSubstr("false"));
}

}  // namespace
