#include "client/platform/ScriptFunctions.h"

#include "client/core/Define.h"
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

/// On the test channel the platform has no screens: the game shows a text instead, if it has one. False when the
/// platform's screen should open.
bool TellInTipWindow(int textId) {
    const auto text = TTF::getLocalText(textId);
    if (!text || GameSetting::Channel != Define::TestChannel) return false;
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
        // EngineFunction.UserCenter(): opens the account page of the platform
        {"UserCenter", Quiet,
         [] {
             if (!TellInTipWindow(UserCenterText)) PlatformHelper::UserCenter();
         }},
        // EngineFunction.UserLogin()
        {"UserLogin", Quiet, [] { PlatformHelper::UserLogin(); }},
        // EngineFunction.UserLogout()
        {"UserLogout", Quiet, [] { PlatformHelper::UserLogout(); }},
        // EngineFunction.GameNotice(): opens the notice board of the platform
        {"GameNotice", Quiet, [] { PlatformHelper::GameNotice(); }},
        // EngineFunction.CheckGiftCode(code, extra)
        {"CheckGiftCode", Quiet,
         [](std::string code, std::string extra) {
             if (!TellInTipWindow(GiftCodeText)) PlatformHelper::CheckGiftCode(code, extra);
         }},
        // EngineFunction.UploadPlayerInfo(third, first, second): the platform gets "first_second_third", whatever it
        // wants to know of the player
        {"UploadPlayerInfo", Quiet,
         [](std::string last, std::string first, std::string second) {
             PlatformHelper::UploadPlayerInfo(first + "_" + second + "_" + last);
         }},
        // EngineFunction.EnterGameSuccessHideSDKData(): tells the platform that the player is in the game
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
        // EngineFunction.ScreenShotTextureSave(): saves the picture of this frame in the album of the device
        {"ScreenShotTextureSave", Quiet,
         [] {
             if (ScreenShotSave::Instance) ScreenShotSave::Instance->CaptureScreenShotSave();
         }},
        // EngineFunction.LBOpenDownload(): starts the platform's download of resources beside the game
        {"LBOpenDownload", [] { Game::Instance->openDownload(); }},
        // EngineFunction.LBCloseDownload(): stops it
        {"LBCloseDownload", [] { Game::Instance->closeDownload(); }},
        // on = EngineFunction.LBIsOpenDownload()
        {"LBIsOpenDownload", [] { return Game::Instance->isOpenDownloading(); }},
        // EngineFunction.LBTwiceLoad(): starts the second stage of that download
        {"LBTwiceLoad", [] { AndroidHelper::LBTwiceLoad(); }},
        // 2 = EngineFunction.LBSingleDownload(path)
        {"LBSingleDownload",
         [](std::string path) {
             AndroidHelper::LBSingleFileDownload(path);
             return 2;
         }},
        // small = EngineFunction.LBIsSmallPackage(): the installed package needs that download
        {"LBIsSmallPackage", [] { return AndroidHelper::LBIsSmallPackage(); }},
        // finished = EngineFunction.LBIsDownloadFinished()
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
        // SDKFunction.DeleteLocalNotificationWithKey(key)
        {"DeleteLocalNotificationWithKey", [](Text key) { PlatformHelper::DeleteLocalNotificationWithKey(key); }},
        // SDKFunction.ClearAllLocalNotification()
        {"ClearAllLocalNotification", [] { PlatformHelper::ClearAllLocalNotification(); }},
        // SDKFunction.SetAlias(name): does nothing, like the next five
        {"SetAlias", [](Text) {}},
        // SDKFunction.DeleteAlias()
        {"DeleteAlias", [] {}},
        // SDKFunction.SetTags(tags)
        {"SetTags", [](Text) {}},
        // SDKFunction.AddTags(tags)
        {"AddTags", [](Text) {}},
        // SDKFunction.DeleteTags(tags)
        {"DeleteTags", [](Text) {}},
        // SDKFunction.CleanTags()
        {"CleanTags", [] {}},
        // SDKFunction.DoFeedback(): opens the feedback page of the platform
        {"DoFeedback", [] { PlatformHelper::DoFeedback(); }},
        // SDKFunction.GetUpdateCDNPath(): asks the platform for the servers of updates
        {"GetUpdateCDNPath", [] { PlatformHelper::GetUpdateCDNPath(); }},
        // SDKFunction.SendShare(type, flag, text, imagePath, thumbImage, url, title, linkText): the last is not sent
        {"SendShare",
         [](Text type, Text flag, Text text, Text imagePath, Text thumbImage, Text url, Text title, Text) {
             PlatformHelper::SendShare({type, flag, text, imagePath, thumbImage, url, title});
         }},
        // SDKFunction.OpenActivityNotice()
        {"OpenActivityNotice", [] { PlatformHelper::OpenActivityNotice(); }},
        // SDKFunction.GetCidAndSerial()
        {"GetCidAndSerial", [] { PlatformHelper::GetCidAndSerial(); }},
        // SDKFunction.ClearCidAndSerial()
        {"ClearCidAndSerial", [] { PlatformHelper::ClearCidAndSerial(); }},
        // SDKFunction.OpenDialogExitGame(): asks the player whether to leave the game
        {"OpenDialogExitGame", [] { PlatformHelper::OpenDialogExitGame(); }},
        // SDKFunction.SkipStoreReview(): opens the page of the game in the store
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
        // SDKFunction.GoToSettingPermission(): opens the settings of the device for permissions
        {"GoToSettingPermission", [] { PlatformHelper::GoToSettingPermission(); }},
        // text = SDKFunction.GetServiceId()
        {"GetServiceId", GivesText,
         [] {
             Logger::Debug("__1__SDK  GetServiceId");
             return PlatformHelper::GetServiceId();
         }},
        // text = SDKFunction.IsUserCenterEnable(): whether the platform has an account page
        {"IsUserCenterEnable", GivesText,
         [] {
             Logger::Debug("__1__SDK  IsUserCenterEnable");
             return PlatformHelper::IsUserCenterEnable();
         }},
        // text = SDKFunction.IsSwitchAccountEnable()
        {"IsSwitchAccountEnable", GivesText,
         [] {
             Logger::Debug("__1__SDK  IsSwitchAccountEnable");
             return PlatformHelper::IsSwitchAccountEnable();
         }},
        // text = SDKFunction.IsLogoutEnable()
        {"IsLogoutEnable", GivesText,
         [] {
             Logger::Debug("__1__SDK  IsLogoutEnable");
             return PlatformHelper::IsLogoutEnable();
         }},
    }};

}  // namespace client
