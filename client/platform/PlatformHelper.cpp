#include "client/platform/PlatformHelper.h"

#include <nlohmann/json.hpp>

#include "engine/base/Numbers.h"
#include "engine/platform/Plugin.h"

namespace client::PlatformHelper {
namespace {

void DoSdk(std::string_view function, std::string_view argument = {}) {
    engine::Plugin::Current().Call(engine::PluginCall::DoSdk, function, argument);
}

}  // namespace

std::string GetServiceId() {
    return engine::Plugin::Current().Call(engine::PluginCall::SdkService, "GetServiceId");
}
void GetUpdateCDNPath() {
    DoSdk("getUpdateCDNPath");
}
void UserLogin() {
    DoSdk("doLogin");
}
void UserLogout() {
    DoSdk("doLogout");
}
void UserCenter() {
    DoSdk("UserCenter");
}
void GameNotice() {
    DoSdk("doGameNotice");
}
void CheckGiftCode(const std::string& giftCode, const std::string& extendParam) {
    DoSdk("CheckGiftCode", nlohmann::ordered_json{{"giftCode", giftCode}, {"extendParam", extendParam}}.dump());
}
void UploadPlayerInfo(const std::string& text) {
    DoSdk("UploadPlayerInfo", text);
}
void UpLoadGameInfo(const std::string& text) {
    DoSdk("UpLoadGameInfo", text);
}
void EnterGameSuccessHideSDKData() {
    DoSdk("EnterGameSuccessHideSDKData");
}
float GetScreenBrightness() {
    const std::string answer =
        engine::Plugin::Current().Call(engine::PluginCall::PlatformHelper, "GetScreenBrightNess");
    return static_cast<float>(engine::ParseReal(answer).value_or(1));
}
void CopyText(const std::string& text) {
    engine::Plugin::Current().Call(engine::PluginCall::PlatformHelper, "CopyText", text);
}

}  // namespace client::PlatformHelper
