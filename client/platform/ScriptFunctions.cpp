#include "client/platform/ScriptFunctions.h"

#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaCall.h"
#include "client/platform/GameInfoLog.h"
#include "client/platform/PlatformHelper.h"
#include "client/resources/AndroidHelper.h"
#include "client/tables/TableHelper.h"
#include "engine/base/Log.h"
#include "engine/platform/Device.h"

namespace client {
namespace {

using Texts = std::vector<std::string>;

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

}  // namespace client
