/*
 * Runs the developers' console: a GUI pass prints waiting log lines, edits the typed line, reacts
 * to keys and draws the window, the candidates and the GM form. A finished line goes through
 * PrintInput into the history and on to RunLine, which offers it to the GM handlers first and then
 * to the matching commands. Printing and the list of commands are reached through `singleton`, so
 * OnCreate must have run before they are used. The field, the keys and the candidate list share
 * inputText, candidates and the selected indexes, so their order within a pass matters.
 */
#include "client/tools/Console.h"

#include <imgui.h>

#include <algorithm>

#include "client/core/Logger.h"
#include "client/tools/GMCommand.h"
#include "client/tools/GmLines.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/base/Text.h"
#include "engine/gui/Controls.h"
#include "engine/object/World.h"
#include "engine/platform/Preferences.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Clock.h"
#include "engine/text/Characters.h"

namespace client {

using engine::Color;
using engine::Key;
using engine::Rect;
namespace gui = engine::gui;

namespace {

constexpr int SavedLines = 10;
constexpr float FieldHeight = 100;

bool AreSameName(std::string_view a, std::string_view b) {
    return engine::Lower(a) == engine::Lower(b);
}

/// 0 when the text is not among them.
int IndexOf(const std::string& text, const std::vector<std::string>& texts) {
    const auto found = std::ranges::find(texts, text);
    return found == texts.end() ? 0 : static_cast<int>(found - texts.begin());
}

/// -1 when there is nothing to choose from.
int Within(int index, std::size_t count) {
    // The upper bound is applied last, so an empty list gives -1. With 3 entries, -1 becomes 0 and
    // 3 becomes 2.
    return std::min(std::max(index, 0), static_cast<int>(count) - 1);
}

}  // namespace

void Console::OnCreate() {
    if (singleton) {
        engine::LogWarning("There can only be one Console per project");
        engine::DestroyNow(*this);
        return;
    }
    // Set before the commands are made, since the constructor of ConsoleCommands adds them through
    // the singleton.
    singleton = this;
    if (dontDestroyOnLoad) engine::World::Current().KeepThroughLoads(GetNode());
    LoadHistory();
    // A failure is logged and does not leave OnCreate. mOwnCommands may then be empty, which is
    // why OnGui checks it.
    try {
        mOwnCommands.emplace(*this, mLog);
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
    const int count = std::min(preferences.Int("historyNum"), SavedLines);  // a damaged number would never end
    for (int i = 0; i < count; ++i) {
        std::string line = preferences.Text("history" + std::to_string(i));
        if (std::ranges::find(history, line) == history.end()) history.push_back(std::move(line));
    }
}

void Console::SaveHistory() const {
    // A refused console never loaded the history and would overwrite the stored lines with none.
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
    Log(text, ConsoleLog::Cyan);
}
void Console::LogWarning(const std::string& text) {
    Log(text, ConsoleLog::Yellow);
}
void Console::LogError(const std::string& text) {
    Log(text, ConsoleLog::Red);
}

void Console::Clear() {
    singleton->mLog.Clear();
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
    Log("Command " + name + " removed successfully", ConsoleLog::Green);
}

void Console::ListCommands() {
    std::string text = "List of commands available:\n";
    for (const Command& command : singleton->consoleCommands) text += command.CommandName + "\n";
    LogInfo(text);
}

void Console::PrintInput(std::string line) {
    // An earlier copy is taken out, so a repeated line moves to the front: A, B, C becomes C, A,
    // B. The line comes by value because callers pass inputText, which is cleared below.
    std::erase(history, line);
    history.insert(history.begin(), line);
    selectedHistory = 0;
    inputText.clear();
    try {
        // The field is empty by now, so text that a handler puts there with SetGMInputText stays.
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
    // Letter case counts, and every command whose name begins the line is called, in the order
    // they were added. The copies keep the handlers alive while consoleCommands changes.
    std::ranges::copy_if(consoleCommands, std::back_inserter(called),
                         [&](const Command& command) { return line.starts_with(command.CommandName); });
    for (const Command& command : called) {
        std::string argument = line.substr(command.CommandName.size());
        // "SPIN?" leaves "?" and shows the help. "SPIN 90" leaves " 90", loses the space below and
        // calls the handler with "90". "SPIN90" has no space and keeps "90" whole.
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
    BasePrint(text, ConsoleLog::White);
}

void Console::BasePrint(const std::string& text, Color color) {
    BasePrint(text, ColorToHex(color));
}

void Console::BasePrint(const std::string& text, const std::string& color) {
    mLog.Print(text, color);
}

std::string Console::ColorToHex(Color color) {
    // Clamping keeps each channel at two digits, and the fraction is cut off: 0.5 gives 127, which
    // is 7F, so (1, 0.5, 0) becomes "FF7F00".
    const auto channel = [](float value) { return static_cast<int>(std::clamp(value, 0.0f, 1.0f) * 255); };
    return engine::Format("{0:X2}{1:X2}{2:X2}", {channel(color.r), channel(color.g), channel(color.b)});
}

std::optional<bool> Console::StringToBool(const std::string& text) {
    const std::string word = engine::Lower(text);
    const std::optional<std::int64_t> number = engine::ParseInteger(word);
    // Text that is no integer leaves `number` empty, which equals neither 1 nor 0. A number such
    // as 2 gives no value either.
    if (word == "true" || word == "yes" || number == 1) return true;
    if (word == "false" || word == "no" || number == 0) return false;
    return std::nullopt;
}

// The window, and the line that is typed.

void Console::Show() {
    singleton->mWindow.Turn();
    // The window has turned already, so this slide gets the new direction, and one still running
    // the other way stops at its next comparison.
    engine::Start(singleton, singleton->Slide(singleton->mWindow.IsOpening()));
}

engine::Routine Console::Slide(bool isOpening) {
    mWindow.Unfold();
    // Also while the game stands still. A window that is turned round has another slide.
    while (mWindow.IsOpening() == isOpening && mWindow.Move(fadeSpeed * engine::Time().unscaledDelta))
        co_await engine::NextFrame();
    // Only a slide that has fully closed the window folds it and clears the line. One that ended
    // because the window was turned to open leaves both alone.
    if (mWindow.IsOpening() || mWindow.Height() > 0) co_return;
    mWindow.Fold();
    inputText.clear();
}

void Console::OnGui() {
    if (mOwnCommands) mOwnCommands->PrintDebugLog();
    if (skin) gui::SetSkin(skin);
    const gui::Ground ground(*this);
    if (consoleKey != Key::None) {
        if (engine::Input::Current().All().IsPressed(consoleKey)) {
            gui::ReleaseKeyboard();
            Show();
        }
        if (!mWindow.IsFolded()) ShowWindow();
        ShowSendButton();
        ShowCandidates();
    }
    // Over the window, where its buttons can be reached.
    const gui::Scope scope(0);
    if (gmShow)
        mGmForm.Draw(*this);
    else
        mGmForm.Close();
}

void Console::ShowWindow() {
    const auto width = static_cast<float>(engine::ScreenSize().x);
    const float height = mWindow.Height();
    gui::Box("", {.at = Rect{0, 0, width, height}});

    // Buttons and other fields can be used meanwhile.
    if (mWindow.Rests() && !ImGui::IsAnyItemActive()) gui::FocusNextField();
    const gui::Place place{.at = Rect{0, height, std::floor(width / 2), FieldHeight}};
    const std::string before = std::exchange(inputText, gui::TextField(inputText, place));
    // Found again at once, so that Tab, heard below in the same pass, completes the text as it is
    // now.
    if (inputText != before) FindCandidates();
    if (std::exchange(mMovesCursor, false)) gui::SetCursor(static_cast<int>(engine::CountCharacters(inputText)));
    // Behind the field, which has what was typed before the key in the same frame.
    const bool isTypedElsewhere = ImGui::IsAnyItemActive() && !ImGui::IsItemActive();
    // Without this, Return in another field would run the line. IsItemActive speaks of the item
    // drawn last, so the test has to come before anything else is drawn.
    if (!isTypedElsewhere) HearKeys();
    // Drawn after the keys are heard, so what a command printed is already in the log.
    mWindow.Draw(mLog);
}

void Console::ShowSendButton() {
    const gui::Scope scope(1);
    if (engine::Trimmed(inputText).empty()) return;
    const auto middle = static_cast<float>(engine::ScreenSize().x / 2);
    if (gui::Button("发送", {.at = Rect{middle - 100, mWindow.Height() + 120, 200, 120}})) PrintInput(inputText);
}

void Console::ShowCandidates() {
    FindCandidates();
    if (candidates.empty()) return;
    mGmForm.Choose(candidates.front());
    mCandidateList.Draw(candidates, selectedCandidate, mWindow.Height(), helpWindowWidth, numHelpCommandsToShow);
}

void Console::HearKeys() {
    for (const engine::InputEvent& event : engine::Input::Current().All().Events()) {
        if (event.kind != engine::InputEvent::Kind::KeyDown && event.kind != engine::InputEvent::Kind::KeyRepeat)
            continue;
        // Tested anew for each event: once Return has emptied the line, a Tab in the same frame
        // completes nothing.
        if (!inputText.empty()) HearEditingKey(event.key);
        if (event.key == Key::Up)
            MoveSelection(-1);
        else if (event.key == Key::Down)
            MoveSelection(1);
        else
            isShowHistory = false;
    }
    // An unchanged line keeps its place in the history. An edited one leaves it, and the arrows
    // then choose among the candidates.
    if (lastText == inputText) return;
    inHistory = false;
    lastText.clear();
}

void Console::HearEditingKey(Key key) {
    if (key == Key::Return) PrintInput(inputText);
    if (key == Key::Escape) candidates.clear();
    if (key != Key::Tab || candidates.empty()) return;
    inputText = candidates[static_cast<std::size_t>(selectedCandidate)];
    candidates.clear();
    SetCursorPos();
}

void Console::MoveSelection(int step) {
    int chosen = 0;
    if ((inHistory || inputText.empty()) && !history.empty()) {
        isShowHistory = true;
        // The first press only shows the line at selectedHistory, which is 0, the newest, after a
        // line was run. Later presses move: Down to older lines, Up to newer ones.
        chosen = selectedHistory = Within(selectedHistory + (inHistory ? step : 0), history.size());
        inHistory = true;
        lastText = inputText = history[static_cast<std::size_t>(chosen)];
    } else if (!inputText.empty() && !inHistory) {
        chosen = selectedCandidate = Within(selectedCandidate + step, candidates.size());
    } else {
        return;
    }
    mMovesCursor = inHistory || step < 0;
    mCandidateList.Follow(chosen, step, numHelpCommandsToShow);
}

void Console::FindCandidates() {
    // The list is rebuilt in each pass, so the choice is kept by its text and not by its index:
    // with B chosen in A, B, it stays chosen at 0 once A no longer fits.
    const bool isChosen = selectedCandidate >= 0 && selectedCandidate < std::ssize(candidates);
    const std::string preferred = isChosen ? candidates[static_cast<std::size_t>(selectedCandidate)] : "";
    candidates.clear();
    if (!helpEnabled) return;
    if (!inputText.empty()) ShowHelp(preferred);
    if (candidates.empty() && isShowHistory) ShowHistory();
}

void Console::ShowHelp(const std::string& preferred) {
    candidates.clear();
    // Each name is cut to the length of the line, so "hv_c" fits HV_CLEAR and HV_CHANGE_KEY. A
    // line longer than a name never fits it, so typing an argument drops the command from the
    // list.
    for (const Command& command : consoleCommands)
        if (AreSameName(std::string_view(command.CommandName).substr(0, inputText.size()), inputText))
            candidates.push_back(command.CommandName);
    selectedCandidate = IndexOf(preferred, candidates);
}

void Console::ShowHistory() {
    candidates = history;
    selectedCandidate = IndexOf(inputText, candidates);
}

}  // namespace client
