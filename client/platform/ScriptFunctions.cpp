#include "client/platform/ScriptFunctions.h"

#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaCall.h"
#include "client/platform/GameInfoLog.h"
#include "client/platform/PlatformHelper.h"
#include "client/platform/ScreenShotSave.h"
#include "client/resources/AndroidHelper.h"
#include "client/tables/TableHelper.h"
#include "engine/base/Log.h"
#include "engine/platform/Device.h"
#include "engine/platform/Plugin.h"
#include "engine/platform/Preferences.h"

namespace client {
namespace {

using Texts = std::vector<std::string>;
using Text = Strict<std::string>;
using Int = Strict<int>;

/// The script gets an empty text when the platform fails.
constexpr HostRules GivesText{.answer = ""};

constexpr int UserCenterText = 671200, GiftCodeText = 671202;

/// One channel has no screens of its own: there the game shows a text, if it has one.
bool TellInTipWindow(int textId) {
    const auto text = TTF::getLocalText(textId);
    if (!text || GameSetting::Channel != "ZazudIduviz") return false;
    LuaCall::Do(LuaFunc::UICommonTipsWindowFunction, *text);
    return true;
}

}  // namespace

const HostTable PlatformFunctions = {
    "EngineFunction",
    OnError::Raise,
    {
        // EngineFunction.CpoyText(text)
        {"CpoyText", Quiet,
         [](std::string text) {
             engine::LogInfo("__1__CpoyText____str = " + text);
             PlatformHelper::CopyText(text);
         }},
        {"UserCenter", Quiet,
         [] {
             if (!TellInTipWindow(UserCenterText)) PlatformHelper::UserCenter();
         }},
        {"UserLogin", Quiet, [] { PlatformHelper::UserLogin(); }},
        {"UserLogout", Quiet, [] { PlatformHelper::UserLogout(); }},
        {"GameNotice", Quiet, [] { PlatformHelper::GameNotice(); }},
        // EngineFunction.CheckGiftCode(code, extra)
        {"CheckGiftCode", Quiet,
         [](std::string code, std::string extra) {
             if (!TellInTipWindow(GiftCodeText)) PlatformHelper::CheckGiftCode(code, extra);
         }},
        // EngineFunction.UploadPlayerInfo(last, first, second)
        {"UploadPlayerInfo", Quiet,
         [](std::string last, std::string first, std::string second) {
             PlatformHelper::UploadPlayerInfo(first + "_" + second + "_" + last);
         }},
        {"EnterGameSuccessHideSDKData", Quiet, [] { PlatformHelper::EnterGameSuccessHideSDKData(); }},
        // EngineFunction.OpenURL(address)
        {"OpenURL", Quiet, [](std::string address) { engine::OpenAddress(address); }},
        // EngineFunction.UpLoadToSDK(a, b): the same as UserLogin
        {"UpLoadToSDK", Quiet, [](int, int) { PlatformHelper::UserLogin(); }},
        // EngineFunction.UpLoadGameInfo(eventId, eventName, keys, values, logType, serverId)
        {"UpLoadGameInfo", Quiet,
         [](double eventId, std::string eventName, Texts keys, Texts values, std::string logType,
            std::string serverId) {
             MakeDataForUploadSDK(engine::ToText(eventId), eventName, keys, values, logType, serverId);
         }},
        // kind = EngineFunction.GetNetworkType(): 1 carrier, 2 local network, 0 none
        {"GetNetworkType",
         {.onError = OnError::Swallow, .answer = 0},
         [] { return static_cast<int>(engine::ThisDevice().network()); }},
        {"ScreenShotTextureSave", Quiet,
         [] {
             if (ScreenShotSave::Instance) ScreenShotSave::Instance->CaptureScreenShotSave();
         }},
        // The platform's download of resources beside the game.
        {"LBOpenDownload", [] { Game::Instance->openDownload(); }},
        {"LBCloseDownload", [] { Game::Instance->closeDownload(); }},
        {"LBIsOpenDownload", [] { return Game::Instance->isOpenDownloading(); }},
        {"LBTwiceLoad", [] { AndroidHelper::LBTwiceLoad(); }},
        // 2 = EngineFunction.LBSingleDownload(path)
        {"LBSingleDownload",
         [](std::string path) {
             AndroidHelper::LBSingleFileDownload(path);
             return 2;
         }},
        {"LBIsSmallPackage", [] { return AndroidHelper::LBIsSmallPackage(); }},
        {"LBIsDownloadFinished", [] { return AndroidHelper::LBIsDownloadFinished(); }},
    },
    /*isLiteral=*/true};

const HostTable SDKFunction = {
    "SDKFunction",
    OnError::Swallow,
    {
        // SDKFunction.SetLocalNotification(key, title, message, seconds, anyNumber)
        {"SetLocalNotification", [](Text key, Text title, Text message, Int seconds,
                                    Int) { PlatformHelper::SetLocalNotification(key, title, message, seconds); }},
        {"DeleteLocalNotificationWithKey", [](Text key) { PlatformHelper::DeleteLocalNotificationWithKey(key); }},
        {"ClearAllLocalNotification", [] { PlatformHelper::ClearAllLocalNotification(); }},
        // The platform hears nothing of these names and tags.
        {"SetAlias", [](Text) {}},
        {"DeleteAlias", [] {}},
        {"SetTags", [](Text) {}},
        {"AddTags", [](Text) {}},
        {"DeleteTags", [](Text) {}},
        {"CleanTags", [] {}},
        {"DoFeedback", [] { PlatformHelper::DoFeedback(); }},
        {"GetUpdateCDNPath", [] { PlatformHelper::GetUpdateCDNPath(); }},
        // SDKFunction.SendShare(type, flag, text, imagePath, thumbImage, url, title, linkText): the last is not sent
        {"SendShare",
         [](Text type, Text flag, Text text, Text imagePath, Text thumbImage, Text url, Text title, Text) {
             PlatformHelper::SendShare({type, flag, text, imagePath, thumbImage, url, title});
         }},
        {"OpenActivityNotice", [] { PlatformHelper::OpenActivityNotice(); }},
        {"GetCidAndSerial", [] { PlatformHelper::GetCidAndSerial(); }},
        {"ClearCidAndSerial", [] { PlatformHelper::ClearCidAndSerial(); }},
        {"OpenDialogExitGame", [] { PlatformHelper::OpenDialogExitGame(); }},
        {"SkipStoreReview", [] { PlatformHelper::SkipStoreReview(); }},
        // granted = SDKFunction.HasPermission(name)
        {"HasPermission",
         [](Text name) {
             Logger::Debug("__1__SDK  HasPermission:{0}", name.value);
             return engine::Plugin::Current().HasPermission(name.value);
         }},
        // show = SDKFunction.ShouldShowRequestPermission(name): the player has refused it for good
        {"ShouldShowRequestPermission",
         [](Text name) {
             Logger::Debug("__1__SDK  ShouldShowRequestPermission:{0}", name.value);
             return PlatformHelper::ShouldShowRequestPermission(name) == "0" &&
                    engine::Preferences::Current().Int(name.value) != 0;
         }},
        {"GoToSettingPermission", [] { PlatformHelper::GoToSettingPermission(); }},
        // text = SDKFunction.GetServiceId()
        {"GetServiceId", GivesText,
         [] {
             Logger::Debug("__1__SDK  GetServiceId");
             return PlatformHelper::GetServiceId();
         }},
        {"IsUserCenterEnable", GivesText,
         [] {
             Logger::Debug("__1__SDK  IsUserCenterEnable");
             return PlatformHelper::IsUserCenterEnable();
         }},
        {"IsSwitchAccountEnable", GivesText,
         [] {
             Logger::Debug("__1__SDK  IsSwitchAccountEnable");
             return PlatformHelper::IsSwitchAccountEnable();
         }},
        {"IsLogoutEnable", GivesText,
         [] {
             Logger::Debug("__1__SDK  IsLogoutEnable");
             return PlatformHelper::IsLogoutEnable();
         }},
    }};

}  // namespace client
