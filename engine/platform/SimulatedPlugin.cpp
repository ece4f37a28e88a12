/*
 * Plays a platform plugin from a JSON description of functions and permissions. Call records each
 * request, looks the function up, returns its fixed text and sends the messages of its choice;
 * where there are several choices it queues a question, and Decide picks one. Messages without a
 * delay go straight to the base class's queue, while delayed ones wait in mLater until Deliver
 * finds them due. Permission requests use the same queue of questions.
 */
#include "engine/platform/SimulatedPlugin.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/platform/Device.h"
#include "engine/run/Clock.h"

namespace engine {
namespace {

// Bounds the record of calls: the 1001st pushes out the oldest.
constexpr std::size_t KeptCalls = 1000;

std::string AsText(const Json& value) {
    return value.is_string() ? value.get<std::string>() : value.dump();
}

/// A message carries the data of its event as a text that holds JSON.
std::string AsMessage(Json message) {
    if (!message.is_object()) throw std::runtime_error("a message has named parts");
    // Only parts that are objects become text: {"a":{"b":1}} turns into {"a":"{\"b\":1}"}.
    // Numbers, texts and lists stay as they are.
    for (auto& [key, value] : message.items())
        if (value.is_object()) value = value.dump();
    return message.dump();
}

void TellDamage(const std::string& place, const std::string& fault) {
    LogError("The answers of the simulated plugin are damaged: " + place + fault);
}

/// A part that nobody reads is mostly a misspelt one.
void CheckParts(const std::string& place, const Json& json, std::initializer_list<std::string_view> known) {
    for (const auto& [part, value] : json.items())
        if (std::ranges::find(known, part) == known.end()) TellDamage(place, "there is no part " + part);
}

/// Leaves out what is damaged.
template <class Read>
void ForEach(const Json& all, const char* key, const Read& read) {
    // Kept in a variable because items() only refers to it and the loop needs it to the end. The
    // try sits inside the loop, so a damaged part costs its own entry and the rest are still read.
    const Json parts = all.value(key, Json::object());
    for (const auto& [name, part] : parts.items()) try {
            read(name, part);
        } catch (const std::exception& error) {
            TellDamage(name + ": ", error.what());
        }
}

std::string AsPermission(const std::string& state) {
    if (state == "granted" || state == "ask" || state == "refused") return state;
    throw std::runtime_error("a permission is \"granted\", \"ask\" or \"refused\"");
}

}  // namespace

SimulatedPlugin::SimulatedPlugin(std::string_view answers) {
    try {
        const Json all = Json::parse(answers);
        // The right side is evaluated first, so a part that makes Read throw leaves no empty entry
        // behind.
        ForEach(all, "functions", [&](const auto& name, const Json& part) { mFunctions[name] = Read(name, part); });
        ForEach(all, "permissions",
                [&](const auto& name, const Json& part) { mPermissions[name] = AsPermission(part); });
        mMicrophone = all.value("microphone", "");
        CheckParts("", all, {"functions", "permissions", "microphone"});
    } catch (const Json::exception& error) {
        TellDamage("", error.what());
    }
}

SimulatedPlugin::Function SimulatedPlugin::Read(const std::string& name, const Json& json) {
    Function function{.title = json.value("title", name)};
    if (json.contains("answer")) function.text = AsText(json["answer"]);
    // Without "choices" the function's own description serves as its single choice, so its
    // messages and delay are read from the top level.
    const Json choices = json.value("choices", Json{{"", json}});
    for (const auto& [choice, part] : choices.items()) {
        Answer& answer = function.choices.emplace_back(choice, Answer{.delay = part.value("delay", 0.0)}).second;
        for (const Json& message : part.value("messages", Json::array())) answer.messages.push_back(AsMessage(message));
        if (!choice.empty()) CheckParts(name + "." + choice + ": ", part, {"messages", "delay"});
    }
    CheckParts(name + ": ", json, {"title", "answer", "choices", "messages", "delay"});
    return function;
}

std::string SimulatedPlugin::Call(PluginCall kind, std::string_view function, std::string_view argument) {
    mCalls.push_back({kind, std::string(function), std::string(argument)});
    if (mCalls.size() > KeptCalls) mCalls.pop_front();
    // Really copies the text, and does so before the lookup, so it works even when the description
    // has no such function.
    if (kind == PluginCall::PlatformHelper && function == "CopyText") ThisDevice().setClipboard(std::string(argument));
    const auto found = mFunctions.find(function);
    if (found == mFunctions.end()) return {};
    const auto& choices = found->second.choices;
    // A single choice leaves nothing to ask. With an empty list of choices only the text is
    // returned.
    if (choices.size() == 1) {
        SendLater(choices[0].second);
    } else if (!choices.empty()) {
        // The names are listed in the order of choices, so the index given to decide fits both.
        // The lambda refers to the entry in mFunctions, which must stay in place while the
        // question is open.
        Question question{.title = found->second.title,
                          .decide = [this, &choices](std::size_t answer) { SendLater(choices[answer].second); }};
        for (const auto& [name, answer] : choices) question.answers.push_back(name);
        Ask(std::move(question));
    }
    return found->second.text;
}

void SimulatedPlugin::SendLater(const Answer& answer) {
    // Delayed messages are filed under the time at which they are due: with the clock at 10 and a
    // delay of 1.5, that is 11.5.
    for (const std::string& message : answer.messages)
        if (answer.delay > 0)
            mLater.emplace(Time().Real() + answer.delay, message);
        else
            Send(message);
}

void SimulatedPlugin::Deliver() {
    // The earliest message comes first, so the loop can stop at one that is not yet due. Due ones
    // join the base class's queue before it is emptied, and so go out in this same call.
    for (; !mLater.empty() && mLater.begin()->first <= Time().Real(); mLater.erase(mLater.begin()))
        Send(mLater.begin()->second);
    Plugin::Deliver();
}

void SimulatedPlugin::Ask(Question question) {
    // An open question is not asked again: its answer serves both.
    if (std::ranges::count(mQuestions, question.title, &Question::title) > 0) return;
    mQuestions.push_back(std::move(question));
    // When nobody watches, the question in front gets its first answer at once; for a permission
    // that means "granted".
    if (!mIsWatched) Decide(0);
}

// There must be an open question, as front() needs one. The answer is an index that starts at 0.
void SimulatedPlugin::Decide(std::size_t answer) {
    const Question question = std::move(mQuestions.front());
    mQuestions.pop_front();
    question.decide(answer);
}

// A permission that the description does not name counts as granted; "ask" and "refused" both
// count as not granted.
bool SimulatedPlugin::HasPermission(std::string_view permission) {
    const auto found = mPermissions.find(permission);
    return found == mPermissions.end() || found->second == "granted";
}

void SimulatedPlugin::RequestPermission(std::string_view permission) {
    const auto found = mPermissions.find(permission);
    // Only "ask" leads to a question. The answer replaces that state, so a later request does
    // nothing.
    if (found == mPermissions.end() || found->second != "ask") return;
    // A function described under the permission's name lends its title to the question; otherwise
    // the name itself is shown.
    const auto described = mFunctions.find(permission);
    const std::string& title = described == mFunctions.end() ? found->first : described->second.title;
    Ask({title, {"允许 Allow", "拒绝 Refuse"}, [found](std::size_t answer) {
             found->second = answer == 0 ? "granted" : "refused";
         }});
}

void SimulatedPlugin::ScanMedia(std::string_view path) {
    mScanned.emplace_back(path);
}

}  // namespace engine
