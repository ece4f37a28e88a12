/*
 * Drives the platform layer against a simulated plugin, in both directions. Script calls go out
 * through SDKFunction and are read back from the plugin as text by Sent(). Events come in either
 * straight through Hear() or through the plugin's own queue, which needs a loop step, and end as
 * script functions that note their name and arguments. Answer() swaps in a plugin with prepared
 * answers and makes a new listener with it. The remaining tests cover low memory, permissions and
 * saved pictures of the screen.
 */
#include "client/core/Define.h"
#include "client/lua/HostTable.h"
#include "client/platform/PlatformHelper.h"
#include "client/platform/PlatformListener.h"
#include "client/platform/ScreenShotSave.h"
#include "client/platform/ScriptFunctions.h"
#include "engine/base/Files.h"
#include "engine/platform/Preferences.h"
#include "engine/platform/SimulatedPlugin.h"
#include "engine/widget/WidgetTexture.h"
#include "tests/client/ui/Scripts.h"

using namespace client;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

class Platform : public WithScripts {
protected:
    Platform() {
        // Ties the plugin's messages to this loop, which is why tests that use plugin->Send() step
        // the loop before they look at the calls.
        engine::Plugin::DeliverIn(loop);
        Answer("{}");
        Register(*manager->Lua(), SDKFunction);
        // Each of these functions notes its own name first, so a call reads like
        // "CheckGiftCodeResult 1003" and a wrong target shows at once.
        for (const char* name : {"SDKLoginDataSuccess", "SDKLoginDataFail", "SDKSwitchAccountSuccess", "LogoutSuccess",
                                 "CheckGiftCodeResult", "OnClickExitBtn", "SDKLoginNoticeCallback",
                                 "SDKActivityNoticeCallback", "GetCidAndSerialBack"})
            Run(std::string("function ") + name + "(...) Note('" + name + "', ...) end");
        LuaCall::Init();
        log.Take();
    }
    // Puts a plain plugin in place, so that the answers prepared by one test do not reach the
    // next.
    ~Platform() override { engine::Plugin::SetCurrent(std::make_unique<engine::SimulatedPlugin>()); }

    void Answer(const std::string& answers) {
        auto own = std::make_unique<engine::SimulatedPlugin>(answers);
        // The plugin is owned by engine::Plugin after the move below; this pointer only looks at
        // it and goes stale when another plugin is set.
        plugin = own.get();
        engine::Plugin::SetCurrent(std::move(own));
        // The old listener goes first, so that two never hear the same event. In the first call,
        // from the constructor, there is none yet.
        if (listener) engine::DestroyNow(listener->GetNode());
        listener = engine::NewNode("Listener")->Add<PlatformListener>();
    }
    // The data stands inside a JSON string, so its quotes must come already escaped, as in
    // {\"code\":1003}. Nothing is queued here: the listener has dealt with the event when this
    // returns.
    void Hear(const std::string& event, const std::string& data) {
        listener->OnCallResult(R"({"FuncName": ")" + event + R"(", "jsondata": ")" + data + R"("})");
    }
    /// Calls sent since the last time: "function argument".
    std::vector<std::string> Sent() {
        std::vector<std::string> sent;
        // mSeen moves along with the list, so each call is returned once. A call without an
        // argument keeps the blank after its name, as in "doFeedback ".
        for (; mSeen < plugin->Calls().size(); ++mSeen)
            sent.push_back(plugin->Calls()[mSeen].function + " " + plugin->Calls()[mSeen].argument);
        return sent;
    }

    engine::SimulatedPlugin* plugin = nullptr;
    engine::Ref<PlatformListener> listener;

private:
    std::size_t mSeen = 0;
};

// Ten requests are made from eight script lines and three direct calls, but only some may reach
// the plugin: the exact list below also proves that a delay of -1, SetTags, an empty list of tags
// and Exit send nothing. The notification without its fifth argument is reported in the log and
// does not stop the script, as the lines after it still send.
TEST_F(Platform, RequestsHaveTheirExactForm) {
    Run(R"(SDKFunction.SetLocalNotification("k", "t", "m", 5, 0)
           SDKFunction.SetLocalNotification("k", "t", "m", -1, 0)
           SDKFunction.SetLocalNotification("k", "t", "m", 5)
           SDKFunction.DeleteLocalNotificationWithKey("k\"1")
           SDKFunction.DeleteLocalNotificationWithKey(string.sub("k中", 1, 3))
           SDKFunction.SendShare("1", "2", "text", "image", "thumb", "url", "title", "link")
           SDKFunction.SetTags("a|b")
           SDKFunction.DoFeedback())");
    PlatformHelper::AddTags({"x", "y"});
    PlatformHelper::AddTags({});
    PlatformHelper::Exit();
    EXPECT_THAT(Sent(),
                ElementsAre(R"(SetLocalNotification {"KEY":"k","TITLE":"t","MESSAGE":"m","TIMEINTERVAL":5})",
                            R"(DeleteLocalNotificationWithKey {"KEY":"k\"1"})",
                            "DeleteLocalNotificationWithKey {\"KEY\":\"k\uFFFD\"}",
                            R"(SendShare {"ShareType":"1","ShareFlag":"2","ShareText":"text","ShareImagePath":"image",)"
                            R"("ShareThumbImage":"thumb","ShareURL":"url","ShareTitle":"title"})",
                            "doFeedback ", R"(AddTags {"NUM":2,"TAG1":"x","TAG2":"y"})"));
    EXPECT_THAT(log.Take(), Contains(HasSubstr("bad argument #5 to 'SetLocalNotification'")));
}

// The nine texts begin with a joined one, p__c__TK9__s, whose parts are separated by two
// underscores. Its second part is Define::channel and not part of the data. The other eight follow
// one by one, from the s to the 7.
TEST_F(Platform, ALoginGivesNineTextsAndStaysOutOfTheLog) {
    const std::string data =
        R"({\"platform\":\"p\",\"accesstoken\":\"TK9\",\"systemVersion\":\"s\",\"deviceID\":\"d\",)"
        R"(\"deviceUDID\":\"u\",\"ip\":\"i\",\"snID\":\"s\",\"serviceCode\":\"sc\",)"
        R"(\"serviceId\":\"si\",\"localeId\":\"l\",\"uid\":\"7\"})";
    Define::channel = "c";
    for (const auto& [event, function] : {std::pair{"OnLoginSuccess", "SDKLoginDataSuccess"},
                                          std::pair{"SwitchAccountSuccess", "SDKSwitchAccountSuccess"}}) {
        Hear(event, data);
        EXPECT_THAT(Calls(), ElementsAre(std::string(function) + " p__c__TK9__s s d u i sc si l 7"));
        EXPECT_THAT(Sent(), ElementsAre("ModifySuccessShowSDKData "));
    }
    Hear("GetPushToken", R"({\"googlePushToken\":\"TK9\"})");
    EXPECT_EQ(PlatformListener::platformPushToken, "TK9");
    // In this message only the inner data breaks off, in the next one the message itself does.
    // Either way the token must not turn up in the log, not even as part of an error about the
    // text that could not be read.
    plugin->Send(R"({"FuncName": "OnLoginSuccess", "jsondata": "{\"accesstoken\": \"TK9"})");
    plugin->Send(R"({"FuncName": "OnLoginSuccess", "jsondata": "{\"accesstoken\": \"TK9)");
    loop.Step();
    EXPECT_THAT(log.Take(), Not(Contains(HasSubstr("TK9"))));
}

TEST_F(Platform, EventsReachTheScripts) {
    // Event, data and the one call expected from it. A failed gift code passes on its code, be it
    // a number or a text, while success gives 1. The c in the first row comes from
    // Define::channel.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"OnLoginFail", R"({\"platform\":\"p\",\"errorCode\":\"3\"})", "SDKLoginDataFail p c 3"},
        {"SDKLogoutSuccess", "", "LogoutSuccess"},
        {"OnClickExitBtn", "", "OnClickExitBtn"},
        {"CheckGiftCodeSuccess", "", "CheckGiftCodeResult 1"},
        {"CheckGiftCodeFaild", R"({\"code\":1003})", "CheckGiftCodeResult 1003"},
        {"CheckGiftCodeFaild", R"({\"code\":\"used\"})", "CheckGiftCodeResult used"},
        {"SDKLoginNoticeClose", "", "SDKLoginNoticeCallback 2"},
        {"SDKNoActivityNotice", "", "SDKActivityNoticeCallback 0"},
        {"GetCidAndSerialBack", R"({\"qvcid\":\"1\",\"qvserial\":\"2\"})", "GetCidAndSerialBack 1 2"},
    };
    Define::channel = "c";
    for (const auto& [event, data, call] : cases) {
        Hear(event, data);
        EXPECT_THAT(Calls(), ElementsAre(call));
    }
    // Neither an event without a script function nor an unknown one with broken data may cause a
    // call; the check at the end covers both.
    Hear("SwitchAccountFail", "");
    Hear("Whatever", "{");
    // Three messages in one step: broken data, no data and null. The first is dropped, while the
    // other two events need no data and still arrive, in the order sent.
    plugin->Send(R"({"FuncName": "CheckGiftCodeFaild", "jsondata": "{"})");
    plugin->Send(R"({"FuncName": "CheckGiftCodeSuccess"})");
    plugin->Send(R"({"FuncName": "SDKLogoutSuccess", "jsondata": null})");
    loop.Step();
    EXPECT_THAT(Calls(), ElementsAre("CheckGiftCodeResult 1", "LogoutSuccess"))
        << "damaged data loses only its own event";
}

TEST_F(Platform, LittleMemoryIsNoticedEveryElevenSeconds) {
    const auto notices = [&](int seconds) {
        // Four steps of 0.251 s make 1.004 s. The small surplus keeps rounding from missing a
        // limit: for 22 seconds, 88 steps give 22.088 s, just past the second eleven.
        for (int i = 0; i < seconds * 4; ++i) loop.Step(0.251f);
        return std::ranges::count_if(log.Take(), [](const auto& line) { return line.find("LowMemory") != line.npos; });
    };
    Logger::LogLevel = Logger::LogLevelType::Debug;
    EXPECT_EQ(notices(5), 0) << "the platform does not know";
    // 999 is low and 1000, further down, is not, which pins the limit from both sides.
    Answer(R"({"functions": {"GetAvailMemory": {"answer": 999}}})");
    EXPECT_EQ(notices(22), 2);
    Answer(R"({"functions": {"GetAvailMemory": {"answer": 1000}}})");
    EXPECT_EQ(notices(5), 0);
}

TEST_F(Platform, ScriptsExplainAPermissionOnlyAfterARefusal) {
    Answer(R"({"functions": {"ShouldShowRequestPermission": {"answer": "0"}, "GetServiceId": {"answer": 12}},
               "permissions": {"P": "refused"}})");
    const auto ask = [&] {
        Run("Note(SDKFunction.HasPermission('P'), SDKFunction.ShouldShowRequestPermission('P'))");
        return Calls();
    };
    // The plugin gives the same "0" both times, so the change from false to true comes from the
    // stored preference P alone. It is deleted before and after, as preferences are shared with
    // other tests.
    engine::Preferences::Current().Delete("P");
    EXPECT_THAT(ask(), ElementsAre("false false"));
    engine::Preferences::Current().SetInt("P", 1);
    EXPECT_THAT(ask(), ElementsAre("false true"));
    engine::Preferences::Current().Delete("P");
    Run("Note(SDKFunction.GetServiceId(), SDKFunction.IsLogoutEnable() == '')");
    EXPECT_THAT(Calls(), ElementsAre("12 true"));
}

TEST_F(Platform, PicturesOfTheScreenLieWhereThePlayerFindsThem) {
    const engine::Folders before = engine::AppFolders();
    // The process id keeps test runs that happen at the same time out of each other's folders.
    const auto root = std::filesystem::temp_directory_path() / ("shots" + std::to_string(getpid()));
    Run(R"(function NotifyShotSaveOver(path) Note('saved', path) end
           function NotifyShotDenied() Note('denied') end)");
    // Needed again, because the two functions above were defined after the constructor's own call.
    LuaCall::Init();
    const auto shots = engine::NewNode("Shots")->Add<ScreenShotSave>();
    // Changes only the persistent folder and takes the rest from the folders found at the start.
    const auto store = [&](const std::filesystem::path& folder) {
        engine::Folders folders = before;
        folders.persistent = folder;
        engine::SetAppFolders(folders);
    };
    store(root / "Android/data/y/files");
    loop.Step();
    shots->CaptureScreenShotSave();
    loop.Step();
    const std::vector<std::string> calls = Calls();
    ASSERT_THAT(calls,
                ElementsAre(testing::MatchesRegex("saved .*/Pictures/Screenshots/....-..-.. ..-..-..-.....jpg")));
    // Cuts off "saved ", which has six characters.
    const std::string file = calls[0].substr(6);
    // The picture leaves the app's own folder: of root/Android/data/y/files only the part before
    // Android is kept.
    EXPECT_EQ(std::filesystem::path(file).parent_path(), root / "Pictures/Screenshots");
    // The three bytes with which a JPEG file begins.
    EXPECT_TRUE(engine::ReadFile(file).value_or("").starts_with("\xFF\xD8\xFF"));
    EXPECT_THAT(plugin->Scanned(), ElementsAre(file));

    const auto texture = engine::NewNode("Share")->Add<engine::WidgetTexture>();
    texture->SetSize(10, 75);
    const auto window = engine::NewNode("Window");
    // Inactive while the component is added, so that targetTexture is set before it first becomes
    // active.
    window->SetActive(false);
    window->Add<ScreenShotShare>()->targetTexture = texture;
    window->SetActive(true);
    EXPECT_EQ(texture->MainTexture(), shots->GetShotTexture());
    // The height of 75 stays and the width follows the picture: 75 * 16 / 9 is 133.3, cut to 133.
    EXPECT_EQ(texture->Width(), 133);

    // Without an Android folder in the path, neither a saved nor a denied call comes.
    store(root / "elsewhere");
    shots->CaptureScreenShotSave();
    loop.Step();
    EXPECT_THAT(Calls(), IsEmpty());
    store(root / "Android/data/y/files");
    Answer(R"({"permissions": {"android.permission.WRITE_EXTERNAL_STORAGE": "refused"}})");
    shots->CaptureScreenShotSave();
    // Leaves 1.2 s for the refusal to come back.
    for (int i = 0; i < 12; ++i) loop.Step(0.1f);
    EXPECT_THAT(Calls(), ElementsAre("denied"));
    engine::SetAppFolders(before);
    std::filesystem::remove_all(root);
}

}  // namespace
