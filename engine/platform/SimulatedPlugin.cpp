#include "engine/platform/SimulatedPlugin.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/platform/Device.h"
#include "engine/run/Clock.h"

namespace engine {
namespace {

constexpr std::size_t KeptCalls = 1000;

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
    const auto read = [](const Json& entry) {
        Answer answer{.delay = entry.value("delay", 0.0)};
        for (const Json& message : entry.value("messages", Json::array()))
            answer.messages.push_back(AsMessage(message));
        return answer;
    };
    try {
        const Json all = Json::parse(answers);
        const Json functions = all.value("functions", Json::object());
        for (const auto& [name, entry] : functions.items()) {
            Function& function = mFunctions[name];
            function.title = entry.value("title", name);
            if (entry.contains("answer")) function.text = AsText(entry["answer"]);
            const Json choices = entry.value("choices", Json{{"", entry}});
            for (const auto& [choice, answer] : choices.items()) function.choices.emplace_back(choice, read(answer));
        }
        mPermissions = all.value("permissions", decltype(mPermissions)());
        mMicrophone = all.value("microphone", "");
    } catch (const Json::exception& error) {
        LogError("The answers of the simulated plugin are damaged: " + std::string(error.what()));
    }
}

std::string SimulatedPlugin::Call(PluginCall kind, std::string_view function, std::string_view argument) {
    mCalls.push_back({kind, std::string(function), std::string(argument)});
    if (mCalls.size() > KeptCalls) mCalls.pop_front();
    if (kind == PluginCall::PlatformHelper && function == "CopyText") ThisDevice().setClipboard(std::string(argument));
    const auto found = mFunctions.find(function);
    if (found == mFunctions.end()) return {};
    const auto& choices = found->second.choices;
    if (choices.size() == 1) {
        SendLater(choices[0].second);
    } else if (!choices.empty()) {
        Question question{.title = found->second.title,
                          .decide = [this, &choices](std::size_t answer) { SendLater(choices[answer].second); }};
        for (const auto& [name, answer] : choices) question.answers.push_back(name);
        Ask(std::move(question));
    }
    return found->second.text;
}

void SimulatedPlugin::SendLater(const Answer& answer) {
    for (const std::string& message : answer.messages)
        if (answer.delay > 0)
            mLater.emplace(Time().Real() + answer.delay, message);
        else
            Send(message);
}

void SimulatedPlugin::Deliver() {
    for (; !mLater.empty() && mLater.begin()->first <= Time().Real(); mLater.erase(mLater.begin()))
        Send(mLater.begin()->second);
    Plugin::Deliver();
}

void SimulatedPlugin::Ask(Question question) {
    // An open question is not asked again: its answer serves both.
    if (std::ranges::count(mQuestions, question.title, &Question::title) > 0) return;
    mQuestions.push_back(std::move(question));
    if (!mIsWatched) Decide(0);
}

void SimulatedPlugin::Decide(std::size_t answer) {
    const Question question = std::move(mQuestions.front());
    mQuestions.pop_front();
    question.decide(answer);
}

bool SimulatedPlugin::HasPermission(std::string_view permission) {
    const auto found = mPermissions.find(permission);
    return found == mPermissions.end() || found->second == "granted";
}

void SimulatedPlugin::RequestPermission(std::string_view permission) {
    const auto found = mPermissions.find(permission);
    if (found == mPermissions.end() || found->second != "ask") return;
    const auto described = mFunctions.find(permission);
    const std::string& title = described == mFunctions.end() ? found->first : described->second.title;
    Ask({title, {"Allow", "Refuse"}, [found](std::size_t answer) {
             found->second = answer == 0 ? "granted" : "refused";
         }});
}

void SimulatedPlugin::ScanMedia(std::string_view path) {
    mScanned.emplace_back(path);
}

}  // namespace engine
