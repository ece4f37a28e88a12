#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/platform/Plugin.h"

namespace engine {

/// Stands in for the plugin where there is none. It answers from a JSON text and records every call:
///
///     {"functions": {
///          "GetServiceId": {"answer": "1001"},
///          "doLogin": {"messages": [{"FuncName": "OnLoginSuccess", "jsondata": {"uid": "7"}}]}},
///      "permissions": {"android.permission.RECORD_AUDIO": "ask"}}
///
/// Answers that are no text are given in their JSON form, and so are the objects inside a message. A permission is
/// "granted", "ask" (granted once it is requested) or "refused"; one that isn't named is granted.
class SimulatedPlugin : public Plugin {
public:
    struct Record {
        PluginCall kind;
        std::string function;
        std::string argument;
        bool operator==(const Record&) const = default;
    };

    SimulatedPlugin() = default;
    /// What is wrong in the text is logged, and left out.
    explicit SimulatedPlugin(std::string_view answers);

    std::string Call(PluginCall kind, std::string_view function, std::string_view argument = {}) override;
    bool HasPermission(std::string_view permission) override;
    void RequestPermission(std::string_view permission) override;
    void ScanMedia(std::string_view path) override;

    const std::vector<Record>& Calls() const { return mCalls; }
    const std::vector<std::string>& Scanned() const { return mScanned; }

private:
    struct Answer {
        std::string text;
        std::vector<std::string> messages;
    };
    std::map<std::string, Answer, std::less<>> mAnswers;
    std::map<std::string, std::string, std::less<>> mPermissions;
    std::vector<Record> mCalls;
    std::vector<std::string> mScanned;
};

}  // namespace engine
