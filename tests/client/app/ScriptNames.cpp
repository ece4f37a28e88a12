/*
 * Checks what the client registers for scripts and testers against lists of names kept outside the
 * registration. Every test first calls RegisterEverything, directly or through FunctionsOf, and
 * then reads LuaBinder::Provided or engine::Types::All, so no client has to be started. The script
 * tests compare names, argument counts and the rows of docs/scripts.md; the member tests compare
 * field names, secrecy marks and registered record types. The page is opened by a relative path,
 * so the tests need the directory that holds docs as their working directory.
 */
#include <gmock/gmock.h>

#include <map>
#include <regex>
#include <set>
#include <sstream>

#include "client/app/Registration.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaBinder.h"
#include "client/lua/LuaFunc.h"
#include "engine/base/Files.h"
#include "engine/object/Types.h"

using namespace client;

namespace {

// Adjacent literals are joined into one text that is split at white space, so each row ends with a
// space; without it the last name of a row and the first of the next would become one. The
// spellings are compared as they stand, "CpoyText" included.
constexpr const char* Names =
    "BinaryToTicks CBToDateTime CheckGiftCode CloseGuidCell CloseGuidNode CloseSubGuidNode "
    "CloseTouchEffect CloseUI ConnectToDirectory ConnectToGate ConnectToServerList CpoyText "
    "CreateTrigger DeleteDirectoryFiles DoString EngineLog EnterGameSuccessHideSDKData ExcuteGuidBtn "
    "FightEndUnLoad FightSeedRandom FightStartPreLoad FirstLoginSetting ForceIncludeLua GameNotice "
    "GameSettingChange GetChannelData GetData2File GetFilesCount GetGameSetting GetGameSettingData "
    "GetInfoByPath GetInt GetLuaTable GetNetworkType GetScreenSize GetTickCount GetTimeSynInfo "
    "HideLoading ImmediatelyBeginKnightSceneSwitch IncludeLua IsEditorPlatform IsLBExistsFile "
    "LBCloseDownload LBIsDownloadFinished LBIsOpenDownload LBIsSmallPackage LBOpenDownload "
    "LBSingleDownload LBTwiceLoad LuaBindErrors LuaToProtoBuff NewNetCall NewNetCallChat "
    "OnSetIosMaskActive OpenDebugMode OpenKnightSceneSwitchTween OpenURL PlayPostEffect "
    "PreLoadCallCavalier PreLoadHandBook ProtoBufSerialize ReadFileData ReadVersionInfo "
    "RealtimeSinceStartup ReplayGameClear SBToDateTime SaveData2File ScreenShotTextureSave SendBoat "
    "SendMessage SendSailLine SendWorlDMapMove SetChanges SetKnightCarema SetLogSendServer "
    "SetMultiTouchEnableState SetNodeActiveTrue SetNodeDic SetOnlyDragObj SetPreLoad ShowGuidNode "
    "ShowGuidTip ShowImageGuide ShowLoadingCharacterMode ShowLoadingNormalMode ShowUI "
    "StopKnightSceneSwitchTween StopLip StopToGate SyncTransforms TicksToBinary UnLoadCallCavalier "
    "UnLoadLoadHandBook UnloadUnusedAssets UpLoadGameInfo UpLoadToSDK UploadPlayerInfo UserCenter "
    "UserLogin UserLogout WriteFileData ";

/// By the name that scripts call; a new row needs no entry here.
std::map<std::string, const HostFunction*> FunctionsOf(const std::string& table) {
    // Registration runs again with each call here, so repeating it must not provide a table twice,
    // or the check below would report its names as duplicates.
    RegisterEverything();
    std::map<std::string, const HostFunction*> functions;
    for (const HostTable* rows : LuaBinder::Provided()) {
        if (rows->name != table) continue;
        // The map holds pointers into the provided rows and is valid only as long as these are.
        // Tables of the same name are gathered into one map, so a name given by two of them counts
        // as a duplicate too.
        for (const HostFunction& function : rows->functions)
            EXPECT_TRUE(functions.emplace(function.name, &function).second) << function.name << " stands there twice";
    }
    return functions;
}

/// Scripts know these by name, whichever folder of the client gives them.
TEST(ScriptNames, OfTheGeneralTableAreAllThere) {
    // Names that are missing here must accept any number of arguments: ConnectToGate has to state
    // 2, while OpenURL has to state AnyCount.
    const std::map<std::string, int> counts{
        {"StopToGate", 0},    {"GetTickCount", 0},    {"ReadVersionInfo", 0}, {"IncludeLua", 1},
        {"GetInt", 1},        {"ForceIncludeLua", 1}, {"SendMessage", 1},     {"GetData2File", 1},
        {"CBToDateTime", 1},  {"GetTimeSynInfo", 1},  {"TicksToBinary", 1},   {"BinaryToTicks", 1},
        {"SBToDateTime", 1},  {"DoString", 1},        {"GetGameSetting", 1},  {"ConnectToGate", 2},
        {"SaveData2File", 2}, {"LuaToProtoBuff", 3},  {"CreateTrigger", 4},   {"CloseUI", 5}};
    const auto given = FunctionsOf("EngineFunction");
    std::istringstream text(Names);
    // The assertion leaves the test at the first missing name, because given.at would throw for
    // it.
    for (std::string name; text >> name;) {
        ASSERT_TRUE(given.contains(name)) << name;
        const auto count = counts.find(name);
        EXPECT_EQ(given.at(name)->rules.count, count == counts.end() ? HostRules::AnyCount : count->second) << name;
    }
}

// The expectation is inside FunctionsOf, so the returned maps can be dropped.
TEST(ScriptNames, StandOnceInEachTable) {
    RegisterEverything();
    for (const HostTable* rows : LuaBinder::Provided()) FunctionsOf(rows->name);
}

/// After a change of the rows, tools/make-script-reference writes the page anew.
TEST(ScriptNames, AreThoseOfTheReferenceForAuthors) {
    RegisterEverything();
    std::set<std::string> given;
    for (const HostTable* rows : LuaBinder::Provided())
        for (const HostFunction& function : rows->functions)
            given.insert(std::string(rows->name) + "." + function.name);
    // Functions that the client calls in scripts belong to the page as well; numbers without an
    // entry point give null and are left out.
    for (int number = 0; number < static_cast<int>(LuaFunc::LuaFunc_Size); ++number)
        if (const EntryPoint* called = FindEntryPoint(static_cast<LuaFunc>(number))) given.insert(called->name);

    // A page that cannot be read ends the test here, as value() throws.
    const std::string page = engine::ReadFile("docs/scripts.md").value();
    // Rows behind this sentence are not compared. If the sentence is reworded, find gives npos and
    // the whole page is taken.
    const std::string rows = page.substr(0, page.find("These are called by their names, too"));
    // Captures the name between an optional result and the opening bracket: "- `value =
    // EngineFunction.GetInt(" gives "EngineFunction.GetInt". The row must follow a line break.
    const std::regex row(R"(\n- `(?:[^`(]+ = )?([\w.]+)\()");
    std::set<std::string> described;
    for (std::sregex_iterator found(rows.begin(), rows.end(), row), end; found != end; ++found)
        described.insert((*found)[1]);
    // Equal sets mean that an undescribed function fails as well as a row whose function is gone.
    EXPECT_EQ(described, given);
}

/// Testers look them up in the inspector and by "##" in the console.
TEST(MemberNames, ThatTestersNeedAreThereAndSecretsAreMarked) {
    RegisterEverything();
    // Null stands for an unknown type as well as for an unknown field, so the one assertion below
    // covers both.
    const auto find = [](const char* type, const char* field) {
        const engine::TypeInfo* info = engine::Types::All().Find(type);
        return info ? info->FindField(field) : nullptr;
    };
    for (const auto& [type, field, isSecret] :
         std::vector<std::tuple<const char*, const char*, bool>>{{"Define", "bigVersion", false},
                                                                 {"GameSetting", "Instance", false},
                                                                 {"GameSetting", "LogLevel", false},
                                                                 {"Game", "Instance", false},
                                                                 {"Deployment", "cipherKey", true},
                                                                 {"Deployment", "cipherVector", true},
                                                                 {"PlatformListener", "platformPushToken", true},
                                                                 {"WidgetInput", "mValue", true}}) {
        ASSERT_TRUE(find(type, field)) << type << "." << field;
        EXPECT_EQ(find(type, field)->isSecret, isSecret) << field;
    }
}

/// Or templates cannot give them, and copies keep the references of the original.
TEST(MemberNames, WithMembersOfTheirOwnHaveARegisteredType) {
    RegisterEverything();
    const engine::Types& types = engine::Types::All();
    for (const auto origin : {engine::TypeOrigin::Engine, engine::TypeOrigin::Game})
        for (const engine::TypeInfo* type : types.List(origin))
            for (const engine::Field& field : type->fields) {
                // Goes down through nested collections to what they finally hold: for a list of
                // lists of records this ends at the record.
                const engine::ValueType* value = field.type;
                while (value->collection) value = &value->collection->element();
                // Only records need a registered type; other kinds pass without a lookup.
                EXPECT_TRUE(value->kind != engine::ValueKind::Record || types.Find(value->type))
                    << type->name << "." << field.name;
            }
}

}  // namespace
