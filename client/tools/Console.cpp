#include "client/tools/Console.h"

#include <algorithm>

#include "client/core/Logger.h"
#include "client/tables/Records.h"
#include "client/tools/GMCommand.h"
#include "engine/base/DateTime.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"
#include "engine/object/World.h"
#include "engine/platform/Preferences.h"
#include "engine/text/Characters.h"

namespace client {

using engine::Color;

namespace {

constexpr std::size_t WARNING_THRESHOLD = 15000;
constexpr std::size_t DANGER_THRESHOLD = 16000;
constexpr std::size_t AUTOCLEAR_THRESHOLD = 18000;
constexpr int SavedLines = 10;
/// Beyond any log: the view stops at its end.
constexpr float Bottom = 1e9f;

constexpr const char* White = "FFFFFF";
constexpr const char* Cyan = "00FFFF";
constexpr const char* Yellow = "FFEB04";
constexpr const char* Red = "FF0000";
constexpr const char* Green = "00FF00";

bool AreSameName(std::string_view a, std::string_view b) {
    return engine::Lower(a) == engine::Lower(b);
}

std::string ShortTime() {
    const engine::DateTime::Parts now = engine::DateTime::Now().Split();
    return engine::Format("{0:D2}:{1:D2}", {now.hour, now.minute});
}

}  // namespace

void Console::OnCreate() {
    if (singleton) {
        engine::LogWarning("There can only be one Console per project");
        engine::DestroyNow(*this);
        return;
    }
    singleton = this;
    if (dontDestroyOnLoad) engine::World::Current().KeepThroughLoads(GetNode());
    LoadHistory();
    try {
        AddBuiltInCommands();
        GMCommand::regeditGMCommand();
    } catch (...) {
        Logger::Error(engine::CaughtText());
    }
}

void Console::OnDisable() {
    SaveHistory();
}

void Console::OnQuit() {
    SaveHistory();
}

void Console::LoadHistory() {
    const engine::Preferences& preferences = engine::Preferences::Current();
    for (int i = 0; i < preferences.Int("historyNum"); ++i) {
        std::string line = preferences.Text("history" + std::to_string(i));
        if (std::ranges::find(history, line) == history.end()) history.push_back(std::move(line));
    }
}

void Console::SaveHistory() const {
    if (singleton.Get() != this) return;
    engine::Preferences& preferences = engine::Preferences::Current();
    const int count = std::min(static_cast<int>(history.size()), SavedLines);
    for (int i = 0; i < count; ++i) preferences.SetText("history" + std::to_string(i), history[i]);
    preferences.SetInt("historyNum", count);
}

void Console::Log(const std::string& text) {
    singleton->BasePrint(text);
}
void Console::Log(const std::string& text, Color color) {
    singleton->BasePrint(text, color);
}
void Console::Log(const std::string& text, const std::string& color) {
    singleton->BasePrint(text, color);
}
void Console::LogInfo(const std::string& text) {
    Log(text, Cyan);
}
void Console::LogWarning(const std::string& text) {
    Log(text, Yellow);
}
void Console::LogError(const std::string& text) {
    Log(text, Red);
}

void Console::Clear() {
    singleton->consoleText.clear();
    singleton->numLines = 0;
}

void Console::AddCommand(Command command) {
    if (!CommandExists(command.CommandName)) singleton->consoleCommands.push_back(std::move(command));
}

bool Console::CommandExists(const std::string& name) {
    const bool exists = std::ranges::any_of(
        singleton->consoleCommands, [&](const Command& command) { return AreSameName(command.CommandName, name); });
    if (exists) LogError("The command " + name + " already exists");
    return exists;
}

void Console::RemoveCommand(const std::string& name) {
    std::vector<Command>& commands = singleton->consoleCommands;
    const auto found = std::ranges::find(commands, name, &Command::CommandName);
    if (found == commands.end()) {
        LogWarning("The command " + name + " could not be found");
        return;
    }
    commands.erase(found);
    Log("Command " + name + " removed successfully", Green);
}

void Console::PrintInput(std::string line) {
    std::erase(history, line);
    history.insert(history.begin(), line);
    selectedHistory = 0;
    inputText.clear();
    try {
        RunLine(line);
    } catch (...) {
        // The window is still to be drawn.
        engine::LogCaught("console");
    }
}

void Console::RunLine(const std::string& line) {
    if (isLuaCommand(line) || isDebugCommand(line) || isGmCommand(line)) return;

    BasePrint(line);
    // A handler may add and remove commands.
    std::vector<Command> called;
    std::ranges::copy_if(consoleCommands, std::back_inserter(called),
                         [&](const Command& command) { return line.starts_with(command.CommandName); });
    for (const Command& command : called) {
        std::string argument = line.substr(command.CommandName.size());
        if (argument == "?") {
            command.ShowHelp();
            continue;
        }
        if (!argument.empty() && line.find(' ') != std::string::npos)
            argument.erase(0, engine::CharacterAt(argument, 0).length);
        command.Execute(argument);
    }
}

void Console::BasePrint(const std::string& text) {
    BasePrint(text, White);
}

void Console::BasePrint(const std::string& text, Color color) {
    BasePrint(text, ColorToHex(color));
}

void Console::BasePrint(const std::string& text, const std::string& color) {
    Append("> " + text + "\n", color);

    // Counting takes time, and no text has more characters than bytes.
    if (consoleText.size() < WARNING_THRESHOLD) return;
    const std::size_t length = engine::CountCharacters(consoleText);
    if (length >= AUTOCLEAR_THRESHOLD) {
        Clear();
        Append("Buffer cleared automatically\n", Yellow);
    } else if (length >= WARNING_THRESHOLD) {
        Append("Buffer size too large. You should clear the console\n", length >= DANGER_THRESHOLD ? Red : Yellow);
    }
}

void Console::Append(const std::string& line, const std::string& color) {
    numLines += static_cast<int>(std::ranges::count(line, '\n'));
    if (static_cast<float>(numLines) >= numLinesThreshold - 1) consoleScroll = {0, Bottom};
    if (showTimeStamp) consoleText += "[" + ShortTime() + "]  ";
    consoleText += "<color=#" + color + ">" + line + "</color>";
}

std::string Console::ColorToHex(Color color) {
    const auto channel = [](float value) { return static_cast<int>(std::clamp(value, 0.0f, 1.0f) * 255); };
    return engine::Format("{0:X2}{1:X2}{2:X2}", {channel(color.r), channel(color.g), channel(color.b)});
}

std::optional<bool> Console::StringToBool(const std::string& text) {
    const std::string word = engine::Lower(text);
    const std::optional<std::int64_t> number = engine::ParseInteger(word);
    if (word == "true" || word == "yes" || number == 1) return true;
    if (word == "false" || word == "no" || number == 0) return false;
    return std::nullopt;
}

void Console::ShowHelp(const std::string& preferred) {
    candidates.clear();
    for (const Command& command : consoleCommands)
        if (AreSameName(std::string_view(command.CommandName).substr(0, inputText.size()), inputText))
            candidates.push_back(command.CommandName);
    const auto found = std::ranges::find(candidates, preferred);
    selectedCandidate = found == candidates.end() ? 0 : static_cast<int>(found - candidates.begin());
}

void Console::ShowHistory() {
    candidates = history;
    const auto found = std::ranges::find(candidates, inputText);
    selectedCandidate = found == candidates.end() ? 0 : static_cast<int>(found - candidates.begin());
}

std::string Console::GmDesc() const {
    if (!mGmRow) return {};
    return mGmRow->Desc.empty() ? "暂无说明" : mGmRow->Desc;
}

std::vector<std::string> Console::GmContent() const {
    return mGmRow ? mGmRow->Content : std::vector<std::string>();
}

}  // namespace client
