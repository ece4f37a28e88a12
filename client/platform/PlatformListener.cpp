#include "client/platform/PlatformListener.h"

#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

#include "client/core/Game.h"
#include "client/core/Logger.h"
#include "client/resources/AndroidHelper.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/platform/Plugin.h"

namespace client {
namespace {

using Json = nlohmann::json;

/// A number, or a text that holds one.
std::int64_t NumberOf(const Json& data, const char* key) {
    const Json& value = data.at(key);
    if (value.is_number_integer()) return value.get<std::int64_t>();
    const auto number = engine::ParseInteger(value.get<std::string>());
    if (!number) throw std::invalid_argument(std::string(key) + " is no number");
    return *number;
}

void GetUpdateCDNPathSuccess(const std::string& param) {
    engine::LogInfo("__1__GetUpdateCDNPathSuccess__ param = " + param);
    const Json data = Json::parse(param);
    std::vector<std::string> bases;
    for (std::int64_t i = 1, count = NumberOf(data, "num"); i <= count; ++i)
        bases.push_back(data.at("path" + std::to_string(i)).get<std::string>());
    PlatformListener::onUpdateServers(bases);
}

void GetUpdateCDNPathFail(const std::string&) {
    Logger::Debug("GetUpdateCDNPathFail");
    PlatformListener::onUpdateServers({});
}

void UserAgreementResult(const std::string& param) {
    engine::LogInfo("UserAgreementResult param = " + param);
    const bool isAgreed = NumberOf(Json::parse(param), "isAgree") == 1;
    if (isAgreed) AndroidHelper::LBTwiceLoad();
    PlatformListener::onAgreement(isAgreed);
}

const std::map<std::string, void (*)(const std::string& data), std::less<>> Events = {
    {"GetUpdateCDNPathSuccess", GetUpdateCDNPathSuccess},
    {"GetUpdateCDNPathFail", GetUpdateCDNPathFail},
    {"UserAgreementResult", UserAgreementResult},
    {"LoginCancel", [](const std::string&) { Game::Instance->ExitToLogin(); }},
    {"QuitGame", [](const std::string&) { Game::Instance->QuitGame(); }},
};

}  // namespace

void PlatformListener::OnCreate() {
    Instance = this;
    engine::Plugin::Current().onMessage.Add(this, [this](const std::string& message) { OnCallResult(message); });
}

void PlatformListener::OnDestroy() {
    engine::Plugin::Current().onMessage.Remove(this);
    Instance = nullptr;
}

void PlatformListener::OnCallResult(const std::string& message) {
    const Json event = Json::parse(message);
    const std::string name = event.at("FuncName").get<std::string>();
    engine::LogInfo("performListen__1__FuncName= " + name);
    if (const auto known = Events.find(name); known != Events.end()) known->second(event.value("jsondata", ""));
}

}  // namespace client
