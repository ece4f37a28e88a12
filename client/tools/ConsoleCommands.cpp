#include <deque>
#include <mutex>

#include "client/tools/Console.h"

namespace client {
namespace {

constexpr const char* Changed = "Change successful";
constexpr const char* Green = "00FF00";

std::optional<bool> ReadFlag(const std::string& argument) {
    const std::optional<bool> flag = Console::StringToBool(argument);
    if (!flag) Console::LogError("The entered value is not a valid boolean value");
    return flag;
}

void About() {
    Console::LogInfo(
        "Halvik Console, made with the client \n"
        "Version 1.0\n"
        "Questions go to the developers of the client\n+"
        "More updates soon");
}

}  // namespace

/// What the engine's log has told on any thread. While nobody takes it, the newest lines stay.
struct Console::LogLines {
    static constexpr std::size_t Most = 1000;

    void Add(const engine::LogEntry& entry) {
        const std::lock_guard lock(mutex);
        if (entries.size() == Most) entries.pop_front();
        entries.push_back(entry);
    }
    std::deque<engine::LogEntry> Take() {
        const std::lock_guard lock(mutex);
        return std::exchange(entries, {});
    }

    std::mutex mutex;
    std::deque<engine::LogEntry> entries;
};

void Console::AddBuiltInCommands() {
    mLogLines = std::make_shared<LogLines>();
    AddCommand(
        "HELP", [this] { ListCommands(); }, "Shows a list of all Commands available");
    AddCommand("HV_INFO", About, "Shows info about the Halvik");
    AddCommand("HV_CLEAR", Clear, "Clears the console");
    AddCommand(
        "HV_SHOW_DEBUGLOG", [this](const std::string& argument) { ShowDebugLog(argument); },
        "Establishes whether or not to show the debug log of the platform in the console");
    AddCommand(
        "HV_SHOW_TIMESTAMP", [this](const std::string& argument) { ShowTimeStamp(argument); },
        "Establishes whether or not to show the time stamp for each command");
}

void Console::ListCommands() const {
    std::string text = "List of commands available:\n";
    for (const Command& command : consoleCommands) text += command.CommandName + "\n";
    LogInfo(text);
}

void Console::ShowDebugLog(const std::string& argument) {
    const std::optional<bool> isOn = ReadFlag(argument);
    if (!isOn) return;
    if (*isOn)
        mDebugLogs.emplace_back([lines = mLogLines](const engine::LogEntry& entry) { lines->Add(entry); });
    else if (!mDebugLogs.empty())
        mDebugLogs.pop_back();
    Log(Changed, Green);
}

void Console::TakeLogLines() {
    for (const engine::LogEntry& entry : mLogLines->Take()) {
        const auto print = entry.kind == engine::LogKind::Plain     ? LogInfo
                           : entry.kind == engine::LogKind::Warning ? LogWarning
                                                                    : LogError;
        print(entry.text);
        if (!entry.stack.empty()) print(entry.stack);
    }
}

void Console::ShowTimeStamp(const std::string& argument) {
    const std::optional<bool> isOn = ReadFlag(argument);
    if (!isOn) return;
    showTimeStamp = *isOn;
    Log(Changed, Green);
}

}  // namespace client
