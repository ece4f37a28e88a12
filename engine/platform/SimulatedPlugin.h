#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Json.h"
#include "engine/platform/Plugin.h"

namespace engine {

/// Stands in for the plugin where there is none. It answers from a JSON text and records every call:
///
///     {"functions": {
///          "GetServiceId": {"answer": "1001"},
///          "doLogin": {"title": "Who are you?", "choices": {
///              "Anna": {"messages": [{"FuncName": "OnLoginSuccess", "jsondata": {"uid": "7"}}], "delay": 0.5},
///              "Cancel": {"messages": [{"FuncName": "LoginCancel"}]}}}},
///      "permissions": {"android.permission.RECORD_AUDIO": "ask"},
///      "microphone": "Voice.ogg"}
///
/// Answers that are no text are given in their JSON form, and so are the objects inside a message. Messages come with
/// the next frame, or so many seconds later. Among choices the player decides; they have what a function has without
/// them. A permission is "granted", "ask" (the player decides once) or "refused"; one that isn't named is granted. Its
/// question is the title of the function that has its name. The microphone is a sound for machines without one.
class SimulatedPlugin : public Plugin {
public:
    struct Record {
        PluginCall kind;
        std::string function;
        std::string argument;
        bool operator==(const Record&) const = default;
    };
    /// A question to the player.
    struct Question {
        std::string title;
        std::vector<std::string> answers;
        std::function<void(std::size_t answer)> decide;
    };

    SimulatedPlugin() = default;
    /// Damaged parts of the text are logged and left out.
    explicit SimulatedPlugin(std::string_view answers);

    std::string Call(PluginCall kind, std::string_view function, std::string_view argument = {}) override;
    bool HasPermission(std::string_view permission) override;
    void RequestPermission(std::string_view permission) override;
    bool IsAsking() const override { return !mQuestions.empty(); }
    void CloseQuestions() override { mQuestions.clear(); }
    void ScanMedia(std::string_view path) override;
    void Deliver() override;

    /// From now on somebody shows the questions. Until then the first answer counts at once.
    void ShowQuestions() { mIsWatched = true; }
    /// Questions that wait for an answer, the oldest first.
    const std::deque<Question>& Questions() const { return mQuestions; }
    /// Answers the oldest question.
    void Decide(std::size_t answer);

    const std::string& Microphone() const { return mMicrophone; }
    /// The last thousand calls.
    const std::deque<Record>& Calls() const { return mCalls; }
    const std::vector<std::string>& Scanned() const { return mScanned; }

private:
    struct Answer {
        std::vector<std::string> messages;
        /// In seconds of real time.
        double delay = 0;
    };
    struct Function {
        std::string text, title;
        /// A choice without a name is taken without a question.
        std::vector<std::pair<std::string, Answer>> choices;
    };

    static Function Read(const std::string& name, const Json& json);
    void Ask(Question question);
    void SendLater(const Answer& answer);

    std::map<std::string, Function, std::less<>> mFunctions;
    std::map<std::string, std::string, std::less<>> mPermissions;
    std::string mMicrophone;
    bool mIsWatched = false;
    std::deque<Question> mQuestions;
    /// By the moment at which they are due.
    std::multimap<double, std::string> mLater;
    std::deque<Record> mCalls;
    std::vector<std::string> mScanned;
};

}  // namespace engine
