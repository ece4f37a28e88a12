/*
 * Checks rules that go across the table: which failures reach the script, that the Lua stack stays
 * level, that texts and numbers are kept apart, what the platform is sent, and which members of
 * the scene a script may read. Failures are provoked from Lua and compared with the log; calls to
 * the platform go to a simulated plugin that records them.
 */
#include "client/core/Deployment.h"
#include "client/platform/GameInfoLog.h"
#include "client/ui/binding/LuaInputBinding.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/platform/SimulatedPlugin.h"
#include "engine/widget/WidgetInput.h"
#include "tests/client/scriptapi/Api.h"

using namespace client;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using Api = WithApi;

// Each entry decides whether the script gets the error or just the log does, and wrong types and
// wrong counts can differ: CBToDateTime raises without an argument but not for 'x'. Either way
// there is exactly one line in the log. 4000000000000000000 ticks of 100 nanoseconds are about
// 12,700 years, which no date can hold.
TEST_F(Api, FailuresFollowThePolicyOfTheEntry) {
    const struct {
        const char* call;
        bool isRaised;
        const char* logged;
    } cases[] = {
        {"ShowUI('w', '1', 0, 0, 0, 0, 0, 0, 0)", true, "bad argument #2 to 'ShowUI'"},
        {"LuaBindErrors('x')", false, "bad argument #1 to 'LuaBindErrors'"},
        {"StopToGate(1)", true, "'StopToGate' takes 0 arguments"},
        {"CBToDateTime()", true, "error [Error] 'CBToDateTime' takes 1"},
        {"CBToDateTime('x')", false, "CBToDateTime  Ex= bad argument"},
        {"CBToDateTime(4000000000000000000)", false, "CBToDateTime  Ex= There is no such date"},
        {"TicksToBinary(1, 2)", false, "TicksToBinary  Ex= 'TicksToBinary' takes 1"},
        {"GetGameSetting()", true, "'GetGameSetting' takes 1"},
        {"FightSeedRandom(1)", false, "获取随机数参数数量不够"},
        {"GetNetworkType()", false, "bad_function_call"},
        {"SetChanges()", false, "table expected"},
    };
    // Calling an empty function throws bad_function_call, which stands for a failure inside the
    // engine rather than in the arguments.
    engine::ThisDevice().network = nullptr;
    for (const auto& test : cases) {
        EXPECT_EQ(Raises(test.call), test.isRaised) << test.call;
        const auto lines = log.Take();
        ASSERT_EQ(lines.size(), 1u) << test.call;
        EXPECT_THAT(lines[0], HasSubstr(test.logged));
    }
    // The script gets 0 in place of the error.
    EXPECT_EQ(Call("GetNetworkType()"), "0");
}

// Takes three ways out: a table inside a message of unknown type, an error that is only logged,
// and one that is raised and caught by pcall. A single value left behind in each round would show
// as 1000 more on the stack.
TEST_F(Api, AThousandFailuresLeaveTheStackAsItWas) {
    const int before = lua_gettop(manager->Lua()->Current());
    Run(R"(
        for i = 1, 1000 do
            EngineFunction.NewNetCall(1, 2, 3, 'None', {a = {b = 1}})
            EngineFunction.CBToDateTime('x')
            pcall(EngineFunction.ShowUI, 'w')
        end)");
    EXPECT_EQ(lua_gettop(manager->Lua()->Current()), before);
}

TEST_F(Api, TextsAndNumbersAreNotTakenForEachOther) {
    EXPECT_EQ(Call("SaveData2File('5', 'kept')"), "");
    EXPECT_EQ(Call("GetData2File('5')"), "kept");
    // Lua itself would readily turn the number 5 into the text '5' and find the file. The entry
    // must not, so the script gets an empty text.
    EXPECT_EQ(Call("GetData2File(5)"), "");
    EXPECT_EQ(Call("FightSeedRandom(0, '9', 7)").size(), 1u);
}

// Puts a recording plugin in place of the current one, with an answer prepared for isSmallPkg.
class PlatformCalls : public Api {
protected:
    PlatformCalls() {
        auto own = std::make_unique<engine::SimulatedPlugin>(R"({"functions": {"isSmallPkg": {"answer": true}}})");
        // Has to be taken before the move below hands the plugin over. The pointer is good only
        // while this plugin is the current one.
        mPlugin = own.get();
        engine::Plugin::SetCurrent(std::move(own));
    }
    // Leaves a fresh plugin for the tests that follow, without the prepared answer.
    ~PlatformCalls() override { engine::Plugin::SetCurrent(std::make_unique<engine::SimulatedPlugin>()); }

    // Joins name and argument with a space, so a call without an argument ends in one, as in
    // "isSmallPkg ".
    std::vector<std::string> Sent() const {
        std::vector<std::string> sent;
        for (const auto& call : mPlugin->Calls()) sent.push_back(call.function + " " + call.argument);
        return sent;
    }

private:
    const engine::SimulatedPlugin* mPlugin;
};

// Names and values are paired by their place in the two lists and written as name|value; behind
// the fixed fields. The 4001 event is called twice but leaves once, because in the second call the
// name 'a' has no value.
TEST_F(PlatformCalls, GameEventsAreOneText) {
    SendGameInfoLog(Define::SDKLogId::resource_update_success, {"dataPath", "detail"}, {"U", "success"});
    Call("UpLoadGameInfo(4001, 'begin', {}, {}, 'Log', '7')");
    Call("UpLoadGameInfo(4001, 'begin', {'a'}, {}, 'Log', '7')");
    EXPECT_THAT(Sent(), ElementsAre("UpLoadGameInfo 4002|resource-update-success;logType|ThridLog;serverId|;dataPath|U;"
                                    "detail|success;",
                                    "UpLoadGameInfo 4001|begin;logType|Log;serverId|7;"));
    EXPECT_THAT(log.Take(), ElementsAre("plain __1__SDK  UpLoadGameInfo logicid = 4001 logicname = begin"));
}

TEST_F(PlatformCalls, ScriptsReachThePlatform) {
    Call("UploadPlayerInfo('A1', 'B2', 'C3')");
    Call("CheckGiftCode('X\"9', 'more')");
    Call("CpoyText('海燕')");
    EXPECT_EQ(Call("LBSingleDownload('a.bundle')"), "2");
    EXPECT_EQ(Call("LBIsSmallPackage()"), "true");
    EXPECT_EQ(Call("IsLBExistsFile('a.bundle')"), "false");
    // The arguments do not go out as they came: the first one, A1, is put last. The gift code
    // travels as JSON, so its quotation mark has to be escaped.
    EXPECT_THAT(Sent(),
                ElementsAre("UploadPlayerInfo B2_C3_A1", R"(CheckGiftCode {"giftCode":"X\"9","extendParam":"more"})",
                            "CopyText 海燕", "singleFileDownload a.bundle", "isSmallPkg ", "getResCachePath "));
    // The text goes to the clipboard of the device as well as to the plugin.
    EXPECT_EQ(engine::ThisDevice().clipboard(), "海燕");
}

TEST_F(Api, AMemberOfTheSceneCanBeRead) {
    AddTemplate("Bag", R"({"name": "Bag", "children": [{"name": "Icon", "components": [{"Widget": {"width": 40}}]}]})");
    Run("function GetInfoByPathResult(text) Note(text) end");
    LuaCall::Init();
    log.Take();
    engine::NewNode("Case");
    engine::Types::All().Add<Deployment>();
    engine::NewNode("Deployment")->Add<Deployment>()->cipherKey = "12345678";
    // The copy is called Bag(Clone), which is the name the paths below use.
    engine::Instantiate(std::dynamic_pointer_cast<engine::Template>(bundles->assets["Bag"])->Root());
    for (const char* name : {"Login", "Password"}) engine::NewNode(name)->Add<engine::WidgetInput>()->SetValue("me");
    const auto password = engine::World::Current().Find("Password")->Get<engine::WidgetInput>();
    // Both inputs hold the same text, so their answers can differ only because of this type.
    password->inputType = engine::WidgetInput::InputType::Password;
    password->GetNode().Add<LuaInputBinding>()->EndEditor("me");
    for (const char* path : {"Icon/width", "Bag(Clone)/Icon/enabled", "Icon/nothing", "Bag(Clone)/Lost/width", "Icon",
                             "Lost/x", "Deployment/updateBase", "Deployment/cipherKey", "Login/value", "Login/label",
                             "Password/value", "Password/text", "Password/oldStr"})
        Run("EngineFunction.GetInfoByPath('" + std::string(path) + "')");
    // A member that can be read comes back with its value, an unknown one as a bare name. The
    // cipher key and the texts of the password input look just like unknown ones, although they
    // are set. Thirteen paths bring ten answers, as some get none at all.
    EXPECT_THAT(Calls(), ElementsAre("width , 40", "enabled , True", "nothing", "路径没找到 : Lost", "updateBase , ",
                                     "cipherKey", "value , me", "value", "text", "oldStr"));
}

}  // namespace
