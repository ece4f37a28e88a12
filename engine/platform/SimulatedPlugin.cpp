#include "engine/platform/SimulatedPlugin.h"

#include <nlohmann/json.hpp>

#include "engine/base/Log.h"
#include "engine/platform/Device.h"

namespace engine {
namespace {

using Json = nlohmann::ordered_json;

std::string AsText(const Json& value) {
    return value.is_string() ? value.get<std::string>() : value.dump();
}

/// A message carries the data of its event as a text that holds JSON.
std::string AsMessage(Json message) {
    for (auto& [key, value] : message.items())
        if (value.is_object()) value = value.dump();
    return message.dump();
}

}  // namespace

SimulatedPlugin::SimulatedPlugin(std::string_view answers) {
    try {
        const Json all = Json::parse(answers);
        const Json functions = all.value("functions", Json::object());
        for (const auto& [name, entry] : functions.items()) {
            Answer& answer = mAnswers[name];
            if (entry.contains("answer")) answer.text = AsText(entry["answer"]);
            for (const Json& message : entry.value("messages", Json::array()))
                answer.messages.push_back(AsMessage(message));
        }
        mPermissions = all.value("permissions", decltype(mPermissions)());
    } catch (const Json::exception& error) {
        LogError("The answers of the simulated plugin are damaged: " + std::string(error.what()));
    }
}

std::string SimulatedPlugin::Call(PluginCall kind, std::string_view function, std::string_view argument) {
    mCalls.push_back({kind, std::string(function), std::string(argument)});
    if (kind == PluginCall::PlatformHelper && function == "CopyText") ThisDevice().setClipboard(std::string(argument));
    const auto found = mAnswers.find(function);
    if (found == mAnswers.end()) return {};
    for (const std::string& message : found->second.messages) Send(message);
    return found->second.text;
}

bool SimulatedPlugin::HasPermission(std::string_view permission) {
    const auto found = mPermissions.find(permission);
    return found == mPermissions.end() || found->second == "granted";
}

void SimulatedPlugin::RequestPermission(std::string_view permission) {
    const auto found = mPermissions.find(permission);
    if (found != mPermissions.end() && found->second == "ask") found->second = "granted";
}

void SimulatedPlugin::ScanMedia(std::string_view path) {
    mScanned.emplace_back(path);
}

}  // namespace engine
