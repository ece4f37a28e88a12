/*
 * Turns calls of the client into named plugin calls, with arguments as plain text or JSON. They
 * take three routes: DoSdk sends to the service and drops the return value, AskSdk returns the
 * service's text, and AskDevice returns the device's. Results that a DoSdk call brings about
 * arrive later as messages in PlatformListener. The function names are plain text that nothing
 * here checks, so they must match the plugin's side exactly.
 */
#include "client/platform/PlatformHelper.h"

#include <nlohmann/json.hpp>

#include "client/core/GameUtils.h"
#include "client/core/Logger.h"
#include "engine/base/Numbers.h"
#include "engine/platform/Device.h"
#include "engine/platform/Plugin.h"

namespace client::PlatformHelper {
namespace {

using Json = nlohmann::ordered_json;

void DoSdk(std::string_view function, std::string_view argument = {}) {
    Logger::Debug("onFuncCall funcname:jniCall");
    engine::Plugin::Current().Call(engine::PluginCall::DoSdk, function, argument);
}

std::string AskSdk(std::string_view function) {
    return engine::Plugin::Current().Call(engine::PluginCall::SdkService, function);
}

std::string AskDevice(std::string_view function, std::string_view argument = {}) {
    return engine::Plugin::Current().Call(engine::PluginCall::PlatformHelper, function, argument);
}

/// Scripts may have cut a text inside of a character, which is no JSON.
std::string Write(const Json& json) {
    // By default dump() throws on broken UTF-8; with replace, the broken bytes become the
    // replacement character and the call still goes out. The -1 keeps the JSON on one line.
    return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}

void SendTags(std::string_view function, const std::vector<std::string>& tags) {
    // An empty list sends nothing at all, so SetTags with no tags does not clear the old ones;
    // CleanTags is the call for that.
    if (tags.empty()) return;
    Json json{{"NUM", tags.size()}};
    // Tags are numbered from 1: "a" and "b" give {"NUM":2,"TAG1":"a","TAG2":"b"}. The ordered JSON
    // type keeps the keys in this order.
    for (std::size_t i = 0; i < tags.size(); ++i) json["TAG" + std::to_string(i + 1)] = tags[i];
    AskDevice(function, Write(json));
}

}  // namespace

void Initialize() {
    // keepAwake is a hook that a platform may leave unset, and calling it then would fail.
    if (engine::ThisDevice().keepAwake) engine::ThisDevice().keepAwake(true);
    InitSDK();
}
void InitSDK() {
    DoSdk("initSdk");
}

void UserLogin() {
    // The outcome comes to PlatformListener as OnLoginSuccess, OnLoginFail or LoginCancel.
    DoSdk("doLogin");
}
void UserLogout() {
    DoSdk("doLogout");
}
void ChangeAccount() {
    DoSdk("doChangeAccount");
}
void UserCenter() {
    DoSdk("UserCenter");
}
std::string IsUserCenterEnable() {
    return AskSdk("IsUserCenterEnable");
}
std::string IsSwitchAccountEnable() {
    return AskSdk("IsSwitchAccountEnable");
}
std::string IsLogoutEnable() {
    return AskSdk("IsLogoutEnable");
}
void CheckGiftCode(const std::string& giftCode, const std::string& extendParam) {
    // The result comes back as CheckGiftCodeSuccess or CheckGiftCodeFaild, and both reach the
    // scripts through one function.
    DoSdk("CheckGiftCode", Write({{"giftCode", giftCode}, {"extendParam", extendParam}}));
}
void ModifySuccessShowSDKData() {
    // PlatformListener calls this after each sign-in and account switch, once the scripts have
    // been told.
    DoSdk("ModifySuccessShowSDKData");
}
void EnterGameSuccessHideSDKData() {
    DoSdk("EnterGameSuccessHideSDKData");
}
void UploadPlayerInfo(const std::string& text) {
    DoSdk("UploadPlayerInfo", text);
}
void UpLoadGameInfo(const std::string& text) {
    // The text is sent as it stands; MakeDataForUploadSDK builds it in its own format, which is
    // not JSON.
    DoSdk("UpLoadGameInfo", text);
}
std::string GetServiceId() {
    return AskSdk("GetServiceId");
}
void GetCidAndSerial() {
    Logger::Debug("__1__SDK_GetCidAndSerial--1--");
    // The direct answer is dropped: the values arrive later in the message GetCidAndSerialBack.
    AskDevice("GetCidAndSerial");
}
void ClearCidAndSerial() {
    Logger::Debug("__1__SDK_ClearCidAndSerial--1--");
    AskDevice("ClearCidAndSerial");
}

void GameNotice() {
    DoSdk("doGameNotice");
}
void OpenActivityNotice() {
    Logger::Debug("__1__SDK_OpenActivityNotice--1--");
    DoSdk("OpenActivityNotice");
}
void ShowToolBar() {
    DoSdk("showToolBar");
}
void CloseToolBar() {
    DoSdk("closeToolBar");
}
void SkipStoreReview() {
    Logger::Debug("__1__SDK_SkipStoreReview--1--");
    DoSdk("SkipStoreReview");
}
void DoFeedback() {
    DoSdk("doFeedback");
}
void OpenDialogExitGame() {
    Logger::Debug("__1__SDK_OpenDialogExitGame--1--");
    DoSdk("OpenDialogExitGame");
}
void Exit() {
    // On our own channel nothing is sent, so no message follows from this call there.
    if (!GameUtils::IsOurChannel()) DoSdk("exit");
}

void SendShare(const Share& share) {
    Logger::Debug("__1__SDK_SendShare--1--");
    const Json json{{"ShareType", share.type},
                    {"ShareFlag", share.flag},
                    {"ShareText", share.text},
                    {"ShareImagePath", share.imagePath},
                    {"ShareThumbImage", share.thumbImage},
                    {"ShareURL", share.url},
                    {"ShareTitle", share.title}};
    Logger::Debug("__1__SDK_SendShare--2--");
    DoSdk("SendShare", Write(json));
}

void SetLocalNotification(const std::string& key, const std::string& title, const std::string& message, int seconds) {
    // Zero seconds still goes through; just negative times are dropped. The key is what
    // DeleteLocalNotificationWithKey needs later to name the same notification.
    if (seconds < 0) return;
    const Json json{{"KEY", key}, {"TITLE", title}, {"MESSAGE", message}, {"TIMEINTERVAL", seconds}};
    DoSdk("SetLocalNotification", Write(json));
}
void DeleteLocalNotificationWithKey(const std::string& key) {
    DoSdk("DeleteLocalNotificationWithKey", Write({{"KEY", key}}));
}
void ClearAllLocalNotification() {
    DoSdk("ClearAllLocalNotification");
}

void GetUpdateCDNPath() {
    // PlatformListener passes the answer to onUpdateServers: the list of servers, or an empty one
    // on failure.
    DoSdk("getUpdateCDNPath");
}
void OnColloections(const std::string& json) {
    DoSdk("onCollections", json);
}

std::string ShouldShowRequestPermission(const std::string& permission) {
    return AskDevice("ShouldShowRequestPermission", Write({{"Permission", permission}}));
}
void GoToSettingPermission() {
    Logger::Debug("__1__SDK_GoToSettingPermission--1--");
    AskDevice("GoToSettingPermission");
}
void CopyText(const std::string& text) {
    AskDevice("CopyText", text);
}
float GetScreenBrightness() {
    // An answer that is no number counts as full brightness.
    return static_cast<float>(engine::ParseReal(AskDevice("GetScreenBrightNess")).value_or(1));
}
std::optional<int> GetAvailMemory() {
    // Unknown stays empty and does not become 0, which the memory check in PlatformListener would
    // take for a device that has run out.
    return engine::ParseInt32(AskDevice("GetAvailMemory"));
}
int GetNetworkState() {
    // An unreadable answer gives 0 as well, so callers cannot tell it from a real 0. The battery
    // level works the same way.
    return engine::ParseInt32(AskDevice("GetNetworkState")).value_or(0);
}
float GetBatteryLevel() {
    return static_cast<float>(engine::ParseReal(AskDevice("GetBatteryLevel")).value_or(0));
}
std::string GetChannelString() {
    return AskDevice("getChannelString");
}
void SpeechRecognize(std::span<const std::int16_t> samples) {
    // The samples travel as raw bytes in the machine's byte order: 1600 samples make 3200 bytes.
    // The view carries its length, so zero bytes inside do not end it; the plugin must not treat
    // it as text.
    AskDevice("SpeechRecognize", {reinterpret_cast<const char*>(samples.data()), samples.size_bytes()});
}

void CLoseWebView() {
    AskDevice("CloseWebView");
}
void PlayLogoMovie() {
    // Plays nothing and just writes the log line, so callers must not wait for a film to end.
    Logger::Debug("PlayFullScreenMovie logo.mp4!");
}

void SetAlias(const std::string& alias) {
    AskDevice("SetAlias", alias);
}
void DeleteAlias() {
    AskDevice("DeleteAlias");
}
void SetTags(const std::vector<std::string>& tags) {
    SendTags("SetTags", tags);
}
void AddTags(const std::vector<std::string>& tags) {
    SendTags("AddTags", tags);
}
void DeleteTags(const std::vector<std::string>& tags) {
    SendTags("DeleteTags", tags);
}
void CleanTags() {
    AskDevice("CleanTags");
}

}  // namespace client::PlatformHelper
