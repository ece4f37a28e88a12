/*
 * Adds the console's own commands and carries out those that change its key, its time stamps and
 * the showing of the engine's log. Log lines arrive from any thread through a listener, wait in
 * LogLines behind a mutex, and are printed when the console's GUI pass calls PrintDebugLog. The
 * constructor adds the commands through the static functions of Console, so the singleton must be
 * set before.
 */
#include "client/tools/ConsoleCommands.h"

#include <deque>
#include <mutex>

#include "client/tools/Console.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"
#include "engine/input/Keys.h"

namespace client {
namespace {

void TellChange() {
    Console::Log("Change successful", ConsoleLog::Green);
}

std::optional<bool> ReadFlag(const std::string& argument) {
    const std::optional<bool> flag = Console::StringToBool(argument);
    // Reported here, so that callers only have to return when there is no value, with nothing
    // changed.
    if (!flag) Console::LogError("The entered value is not a valid boolean value");
    return flag;
}

void About() {
    Console::LogInfo(
        "Halvik Console, by the developers of the client \n"
        "Version 1.0\n"
        "Support: whoever gave you this build\n+"
        "More updates soon");
}

/// Prints all keys by their groups, each with its number.
void ListKeys() {
    std::string_view group = engine::KeyNames().front().group;
    std::string text = "\n" + std::string(group) + ": ";
    std::size_t length = 0;
    // `number` runs on across the groups, so it is the index in KeyNames that FindKey takes.
    for (int number = 0; const engine::KeyName& key : engine::KeyNames()) {
        std::string piece;
        if (key.group != group) {
            piece = "\n\n" + std::string(key.group) + ": ";
            group = key.group;
            length = 0;
        }
        piece += key.name + "[" + std::to_string(number++) + "]";
        if (number < std::ssize(engine::KeyNames())) piece += ",";
        text += piece;
        length += piece.size();
        // `length` counts what was added since the last break or the start of the group, so a line
        // wraps only after the piece that takes it past 64.
        if (length <= 64) continue;
        text += "\n";
        length = 0;
    }
    Console::LogInfo("Command Info: " + text);
}

/// Finds a key by its number in that list, or by its name.
const engine::KeyName* FindKey(const std::string& text) {
    const auto keys = engine::KeyNames();
    // Text that is a number is taken as an index only, and one out of range finds nothing. Names
    // are compared without regard to letter case.
    if (const auto number = engine::ParseInteger(text))
        return *number >= 0 && *number < std::ssize(keys) ? &keys[static_cast<std::size_t>(*number)] : nullptr;
    const auto found = std::ranges::find(keys, engine::Lower(text), [](auto& key) { return engine::Lower(key.name); });
    return found == keys.end() ? nullptr : &*found;
}

}  // namespace

/// Lines of the engine's log from any thread. While nobody takes them, the newest stay.
struct ConsoleCommands::LogLines {
    static constexpr std::size_t Most = 1000;

    void Add(const engine::LogEntry& entry) {
        const std::lock_guard lock(mutex);
        if (entries.size() == Most) entries.pop_front();
        entries.push_back(entry);
    }
    std::deque<engine::LogEntry> Take() {
        const std::lock_guard lock(mutex);
        // Hands over the whole queue and leaves an empty one, so the printing is done without the
        // lock and does not hold up a thread that logs.
        return std::exchange(entries, {});
    }

    std::mutex mutex;
    std::deque<engine::LogEntry> entries;
};

ConsoleCommands::ConsoleCommands(Console& console, ConsoleLog& log)
    : mConsole(console), mLog(log), mLines(std::make_shared<LogLines>()) {
    Console::AddCommand("HELP", Console::ListCommands, "Shows a list of all Commands available");
    Console::AddCommand("HV_INFO", About, "Shows info about the Halvik");
    Console::AddCommand("HV_CLEAR", Console::Clear, "Clears the console");
    // The handlers hold `this`, so the object must stay where it was made. ListKeys serves as the
    // help: "HV_CHANGE_KEY?" prints the numbers that a line such as "HV_CHANGE_KEY 5" takes.
    Console::AddCommand(
        "HV_CHANGE_KEY", [this](const std::string& argument) { ChangeKey(argument); }, ListKeys);
    Console::AddCommand(
        "HV_SHOW_DEBUGLOG", [this](const std::string& argument) { ShowDebugLog(argument); },
        "Establishes whether or not to show the debug log of the platform in the console");
    Console::AddCommand(
        "HV_SHOW_TIMESTAMP", [this](const std::string& argument) { ShowTimeStamp(argument); },
        "Establishes whether or not to show the time stamp for each command");
}

void ConsoleCommands::ChangeKey(const std::string& argument) {
    const engine::KeyName* key = FindKey(argument);
    if (!key) return Console::LogError("The entered value is not a valid KeyCode value");
    mConsole.consoleKey = key->key;
    TellChange();
}

void ConsoleCommands::ShowDebugLog(const std::string& argument) {
    const std::optional<bool> isOn = ReadFlag(argument);
    if (!isOn) return;
    // Each yes adds a listener and each no drops the latest, so after two times yes it takes two
    // times no. The listener shares ownership of the queue and does not depend on this object's
    // lifetime.
    if (*isOn)
        mDebugLogs.emplace_back([lines = mLines](const engine::LogEntry& entry) { lines->Add(entry); });
    else if (!mDebugLogs.empty())
        mDebugLogs.pop_back();
    TellChange();
}

void ConsoleCommands::PrintDebugLog() {
    for (const engine::LogEntry& entry : mLines->Take()) {
        // Kinds other than plain and warning are printed as errors, and a stack follows its text
        // in the same colour.
        const auto print = entry.kind == engine::LogKind::Plain     ? Console::LogInfo
                           : entry.kind == engine::LogKind::Warning ? Console::LogWarning
                                                                    : Console::LogError;
        print(entry.text);
        if (!entry.stack.empty()) print(entry.stack);
    }
}

void ConsoleCommands::ShowTimeStamp(const std::string& argument) {
    const std::optional<bool> isOn = ReadFlag(argument);
    if (!isOn) return;
    mLog.showTimeStamp = *isOn;
    TellChange();
}

}  // namespace client
