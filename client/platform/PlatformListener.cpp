/*
 * Receives the platform's messages and passes them to the scripts, the game or the start-up
 * callbacks. A message is JSON with a function name and, often, a text that is JSON again.
 * OnCallResult unpacks the outer layer and finds the name in a table of handlers or of notices,
 * and the handler unpacks the inner one. Damaged or incomplete data throws, which ends the
 * handling of that message. Apart from this, the listener checks the free memory about once a
 * second while it lives.
 */
#include "client/platform/PlatformListener.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "client/core/Define.h"
#include "client/core/Game.h"
#include "client/core/Logger.h"
#include "client/lua/LuaCall.h"
#include "client/platform/PlatformHelper.h"
#include "client/resources/AndroidHelper.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/platform/Plugin.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

using Json = nlohmann::json;

/// Damaged text may hold a token, which the parser's own error would show in the log.
Json Parse(const std::string& text) {
    // Without exceptions the parser returns a discarded value, and the error thrown in its place
    // has a fixed text that quotes nothing of the message.
    Json data = Json::parse(text, nullptr, /*allow_exceptions=*/false);
    if (data.is_discarded()) throw std::invalid_argument("A message of the platform is damaged");
    return data;
}

std::string TextOf(const Json& data, const char* key) {
    // Throws when the key is missing or its value is not text, so handlers that read their fields
    // first tell the scripts nothing of a half-filled message.
    return data.at(key).get<std::string>();
}

/// A number, or a text that holds one.
std::int64_t NumberOf(const Json& data, const char* key) {
    const Json& value = data.at(key);
    // Both 3 and "3" give 3. A fraction such as 3.0 is not an integer here and then fails as text,
    // with an exception.
    if (value.is_number_integer()) return value.get<std::int64_t>();
    const auto number = engine::ParseInteger(value.get<std::string>());
    if (!number) throw std::invalid_argument(std::string(key) + " is no number");
    return *number;
}

// The account. Its token stands in no log.

/// Tells the scripts who plays now.
void OnUserSignedIn(LuaFunc function, const std::string& param) {
    const Json data = Parse(param);
    // All fields are required: a missing one throws here, before the scripts hear of the sign-in.
    // An empty one passes.
    const auto text = [&](const char* key) { return TextOf(data, key); };
    const std::string platform = text("platform"), token = text("accesstoken"), systemVersion = text("systemVersion"),
                      deviceId = text("deviceID"), deviceUdid = text("deviceUDID"), ip = text("ip"),
                      snId = text("snID"), serviceCode = text("serviceCode"), serviceId = text("serviceId"),
                      localeId = text("localeId"), uid = text("uid");
    // The channel is the client's own setting and does not come from the message.
    const std::string& channel = Define::channel;

    engine::LogInfo("systemVersion:" + systemVersion);
    engine::LogInfo("deviceID:" + deviceId);
    engine::LogInfo("deviceUDID:" + deviceUdid);
    engine::LogInfo("ip:" + ip);
    engine::LogInfo("snID:" + snId);
    // Incomplete data is just logged, and the scripts are still called. An empty token is one of
    // the causes, but the line does not list it.
    if (platform.empty() || channel.empty() || deviceId.empty() || token.empty())
        Logger::Debug("The data of the login is incomplete: platform {0}, channel {1}, deviceID {2}", platform, channel,
                      deviceId);
    Logger::Debug("platform {0}, channel {1}, ip {2}", platform, channel, ip);
    Logger::Debug("systemVersion {0}, deviceID {1}, deviceUDID {2}, ip {3}, serviceCode {4}, serviceId {5}",
                  systemVersion, deviceId, deviceUdid, ip, serviceCode, serviceId);
    // The first argument packs four values with double underscores: platform a, channel b, token t
    // and snID s become "a__b__t__s". The scripts get the others one by one, so their order here
    // is part of the agreement with them.
    LuaCall::Do(function, platform + "__" + channel + "__" + token + "__" + snId, systemVersion, deviceId, deviceUdid,
                ip, serviceCode, serviceId, localeId, uid);
    PlatformHelper::ModifySuccessShowSDKData();
}

void OnUserLoginFail(const std::string& param) {
    engine::LogInfo("----Test-----OnUserLoginFail:" + param);
    const Json data = Parse(param);
    LuaCall::Do(LuaFunc::SDKLoginDataFail, TextOf(data, "platform"), Define::channel, TextOf(data, "errorCode"));
}

void CheckGiftCodeFaild(const std::string& param) {
    Logger::Debug("CheckGiftCodeResult param = ");
    engine::LogInfo("__1__CheckGiftCodeResult__ param = " + param);
    const Json code = Parse(param).at("code");
    // The code may be text or a number. Text is taken out directly, since dump() would put quotes
    // around it; the number 3 becomes "3", so the scripts get text either way.
    LuaCall::Do(LuaFunc::CheckGiftCodeResult, code.is_string() ? code.get<std::string>() : code.dump());
}

void GetCidAndSerialBack(const std::string& param) {
    engine::LogInfo("GetCidAndSerialBack param = " + param);
    const Json data = Parse(param);
    const std::string cid = TextOf(data, "qvcid"), serial = TextOf(data, "qvserial");
    // The message can come while there is no LuaManager; its values are then dropped.
    if (LuaManager::Instance) LuaCall::Do(LuaFunc::GetCidAndSerialBack, cid, serial);
}

// Start-up.

void GetUpdateCDNPathSuccess(const std::string& param) {
    engine::LogInfo("__1__GetUpdateCDNPathSuccess__ param = " + param);
    const Json data = Parse(param);
    std::vector<std::string> bases;
    // Paths count from 1: with num 2 it reads path1 and path2, in that order. The callback runs
    // after the last one, so it never sees part of a list; num 0 gives the same empty list as a
    // failure.
    for (std::int64_t i = 1, count = NumberOf(data, "num"); i <= count; ++i)
        bases.push_back(TextOf(data, ("path" + std::to_string(i)).c_str()));
    PlatformListener::onUpdateServers(bases);
}

void GetUpdateCDNPathFail(const std::string&) {
    Logger::Debug("GetUpdateCDNPathFail");
    // Failure is reported too, as an empty list, so whoever waits for the servers gets an answer.
    PlatformListener::onUpdateServers({});
}

void UserAgreementResult(const std::string& param) {
    engine::LogInfo("UserAgreementResult param = " + param);
    // Accepts 1 or "1"; other numbers count as a refusal, and a value that is no number throws.
    const bool isAgreed = NumberOf(Parse(param), "isAgree") == 1;
    // Runs just on agreement and before the callback, which hears either answer.
    if (isAgreed) AndroidHelper::LBTwiceLoad();
    PlatformListener::onAgreement(isAgreed);
}

/// A notice of the platform opens (1), closes (2), or is not there (0).
struct Notice {
    std::string_view event;
    LuaFunc function;
    int state;
};
// Each row joins an event to a script function and the number it gets: SDKLoginNoticeClose calls
// SDKLoginNoticeCallback with 2. A new notice needs a row here and no handler in Events.
constexpr Notice Notices[] = {
    {"SDKNoLoginNotice", LuaFunc::SDKLoginNoticeCallback, 0},
    {"SDKLoginNoticeStart", LuaFunc::SDKLoginNoticeCallback, 1},
    {"SDKLoginNoticeClose", LuaFunc::SDKLoginNoticeCallback, 2},
    {"SDKNoActivityNotice", LuaFunc::SDKActivityNoticeCallback, 0},
    {"SDKActivityNoticeStart", LuaFunc::SDKActivityNoticeCallback, 1},
    {"SDKActivityNoticeClose", LuaFunc::SDKActivityNoticeCallback, 2},
};

void KeepPushToken(const std::string& param, const char* key) {
    // Three events store their token in this one field, each under its own key in the message; the
    // one that comes last stays.
    PlatformListener::platformPushToken = TextOf(Parse(param), key);
}

/// Events without a row are ignored.
const std::map<std::string, void (*)(const std::string& data), std::less<>> Events = {
    {"OnLoginSuccess", [](const std::string& data) { OnUserSignedIn(LuaFunc::SDKLoginDataSuccess, data); }},
    {"OnLoginFail", OnUserLoginFail},
    {"LoginCancel", [](const std::string&) { Game::Instance->ExitToLogin(); }},
    {"SDKLogoutSuccess",
     [](const std::string&) {
         Logger::Debug("__1__ ExitToLogin begin");
         // Leaving the game is up to the scripts here, while LoginCancel calls Game directly.
         LuaCall::Do(LuaFunc::LogoutSuccess);
     }},
    {"SwitchAccountSuccess", [](const std::string& data) { OnUserSignedIn(LuaFunc::SDKSwitchAccountSuccess, data); }},
    {"QuitGame", [](const std::string&) { Game::Instance->QuitGame(); }},
    {"OnClickExitBtn",
     [](const std::string&) {
         Logger::Debug("__1__ ExitToLoginAndDoLogin begin");
         LuaCall::Do(LuaFunc::OnClickExitBtn);
     }},
    {"CheckGiftCodeSuccess",
     [](const std::string&) {
         Logger::Debug("CheckGiftCodeResult param = ");
         // Success reaches the scripts as the code "1", through the same function that gets the
         // codes of failures.
         LuaCall::Do(LuaFunc::CheckGiftCodeResult, "1");
     }},
    {"CheckGiftCodeFaild", CheckGiftCodeFaild},
    {"GetUpdateCDNPathSuccess", GetUpdateCDNPathSuccess},
    {"GetUpdateCDNPathFail", GetUpdateCDNPathFail},
    {"GetCidAndSerialBack", GetCidAndSerialBack},
    {"UserAgreementResult", UserAgreementResult},
    {"OnAVAudioSessionRouteChange",
     [](const std::string& data) { engine::LogInfo("OnAVAudioSessionRouteChange param = " + data); }},
    {"GetPushToken", [](const std::string& data) { KeepPushToken(data, "googlePushToken"); }},
    {"GetJPushToken", [](const std::string& data) { KeepPushToken(data, "JPushToken"); }},
    {"OnGetIOSToken", [](const std::string& data) { KeepPushToken(data, "token"); }},
    {"OnLowMemory", [](const std::string&) { PlatformListener::OnLowMemory(); }},
};

}  // namespace

void PlatformListener::OnCreate() {
    Instance = this;
    // The handler captures this and is registered under it, so OnDestroy must remove it before the
    // object goes.
    engine::Plugin::Current().onMessage.Add(this, [this](const std::string& message) { OnCallResult(message); });
}

void PlatformListener::OnFrame() {
    interval += engine::Time().delta;
    // Frame times add up until they pass one second. The rest is dropped: at 1.3 the count starts
    // again from 0. From the -10 set after a warning it takes eleven seconds to get past 1.
    if (interval <= 1) return;
    interval = 0;
    const auto megabytes = PlatformHelper::GetAvailMemory();
    // A device that does not know its free memory never counts as low.
    if (!megabytes || *megabytes >= Define::LowMemorySize) return;
    OnLowMemory();
    // The next look comes ten seconds later than usual.
    interval = -10;
}

void PlatformListener::OnDestroy() {
    engine::Plugin::Current().onMessage.Remove(this);
    // Clears Instance just when it still points here, so a listener created later keeps its place.
    if (Instance == *this) Instance = nullptr;
}

void PlatformListener::OnCallResult(const std::string& message) {
    const Json event = Parse(message);
    const std::string name = TextOf(event, "FuncName");
    // Many events bring none.
    const auto data = event.find("jsondata");
    const std::string param = data != event.end() && data->is_string() ? data->get<std::string>() : "";
    // Logs the name alone, because the data of a login holds the token.
    engine::LogInfo("performListen__1__FuncName= " + name);
    // Both tables are searched, but they share no name, so at most one of them acts. The handler
    // runs inside this call, and what it throws leaves through here.
    if (const auto known = Events.find(name); known != Events.end()) known->second(param);
    if (const auto* notice = std::ranges::find(Notices, name, &Notice::event); notice != std::end(Notices)) {
        Logger::Debug("__1__ {0}", name);
        LuaCall::Do(notice->function, notice->state);
    }
}

// Both the platform's own event and the check in OnFrame end here.
void PlatformListener::OnLowMemory() {
    Logger::Debug("----------OnLowMemory-------");
}

void PlatformListener::ExitToLoginAndDoLogin() {
    Logger::Debug("__1__ ExitToLoginAndDoLogin begin");
    // Neither leaves nor signs in by itself: the scripts do the work in their SwitchAccount
    // function.
    LuaCall::Do(LuaFunc::SwitchAccount);
}

}  // namespace client
