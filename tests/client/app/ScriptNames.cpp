#include <gmock/gmock.h>

#include <set>
#include <sstream>

#include "client/app/Registration.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaBinder.h"
#include "engine/object/Types.h"

using namespace client;

namespace {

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

/// Scripts know these by name, whichever room of the client gives them.
TEST(ScriptNames, OfTheGeneralTableAreAllThereOnce) {
    RegisterEverything();
    std::multiset<std::string> given;
    std::map<int, std::set<std::string>> byCount;
    for (const HostTable* rows : LuaBinder::Provided())
        if (std::string_view(rows->name) == "EngineFunction")
            for (const HostFunction& function : rows->functions) {
                given.insert(function.name);
                byCount[function.rules.count].insert(function.name);
            }
    std::istringstream text(Names);
    const std::multiset<std::string> expected{std::istream_iterator<std::string>(text), {}};
    EXPECT_EQ(given, expected);

    byCount.erase(HostRules::AnyCount);
    EXPECT_EQ(byCount,
              (std::map<int, std::set<std::string>>{
                  {0, {"StopToGate", "GetTickCount", "ReadVersionInfo"}},
                  {1,
                   {"IncludeLua", "ForceIncludeLua", "SendMessage", "GetInt", "GetData2File", "CBToDateTime",
                    "GetTimeSynInfo", "TicksToBinary", "BinaryToTicks", "SBToDateTime", "DoString", "GetGameSetting"}},
                  {2, {"ConnectToGate", "SaveData2File"}},
                  {3, {"LuaToProtoBuff"}},
                  {4, {"CreateTrigger"}},
                  {5, {"CloseUI"}}}));
}

/// Testers look them up in the inspector and by "##" in the console.
TEST(MemberNames, ThatTestersNeedAreThereAndSecretsAreMarked) {
    RegisterEverything();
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
                const engine::ValueType* value = field.type;
                while (value->collection) value = &value->collection->element();
                EXPECT_TRUE(value->kind != engine::ValueKind::Record || types.Find(value->type))
                    << type->name << "." << field.name;
            }
}

}  // namespace
