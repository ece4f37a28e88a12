/*
 * Draws the drop-down console and turns keys into edits, choices and sent commands. Show flips the
 * direction and starts a slide, which changes the height frame by frame; the drawing code places
 * everything by that height. In each frame the window comes first, with field, keys and log, and
 * then the send button and the candidates, which use the text as the keys have left it. Choices
 * made by key reach the field in the next frame, since it is already drawn when the keys are
 * heard.
 */
#include <imgui.h>

#include "client/tools/Console.h"
#include "engine/base/Text.h"
#include "engine/gui/Controls.h"
#include "engine/render/RenderDevice.h"
#include "engine/run/Clock.h"
#include "engine/text/Characters.h"

namespace client {

using engine::GuiStyle;
using engine::Key;
using engine::Rect;
namespace gui = engine::gui;

namespace {

/// Between the list of candidates and the line, and what the texts are higher than their lines.
constexpr float TEXT_AREA_OFFSET = 7;
constexpr float FieldHeight = 100;

GuiStyle LogStyle() {
    GuiStyle style = gui::Skin().textArea;
    style.isRich = true;
    style.looks[GuiStyle::Normal].background = nullptr;
    return style;
}

GuiStyle ListStyle() {
    GuiStyle style = LogStyle();
    style.looks[GuiStyle::Normal].background = gui::Skin().textField.looks[GuiStyle::Normal].background;
    return style;
}

float LineHeight() {
    return gui::LineHeight(gui::Skin().textArea);
}

/// -1 when there is nothing to choose from.
int Within(int index, std::size_t count) {
    // The upper bound comes last, so that a count of 0 gives -1 and not 0. With 3 entries, 5
    // becomes 2 and -1 becomes 0.
    return std::min(std::max(index, 0), static_cast<int>(count) - 1);
}

}  // namespace

void Console::Show() {
    singleton->opening = !singleton->opening;
    engine::Start(singleton, singleton->Slide(singleton->opening));
}

engine::Routine Console::Slide(bool isOpening) {
    maxConsoleHeight = static_cast<float>(engine::ScreenSize().y / 3);
    // The window is drawn while it slides shut as well; only a finished closing slide sets this
    // again.
    closed = false;
    const float goal = isOpening ? maxConsoleHeight : 0;
    // Also while the game stands still. Whoever turns the window round starts another slide.
    while (opening == isOpening && currentConsoleHeight != goal) {
        const float step = fadeSpeed * engine::Time().unscaledDelta;
        // Stops exactly at the goal, since the loop compares the heights for equality.
        currentConsoleHeight =
            isOpening ? std::min(currentConsoleHeight + step, goal) : std::max(currentConsoleHeight - step, goal);
        co_await engine::NextFrame();
    }
    // A closing slide that was turned round ends here and leaves the text alone.
    if (opening || currentConsoleHeight > 0) co_return;
    closed = true;
    inputText.clear();
}

void Console::OnGui() {
    TakeLogLines();
    if (skin) gui::SetSkin(skin);
    const gui::Ground ground(*this);
    if (consoleKey != Key::None) {
        if (engine::Input::Current().IsPressed(consoleKey)) {
            gui::ReleaseKeyboard();
            Show();
        }
        if (!closed) ShowWindow();
        ShowSendButton();
        ShowCandidates();
    }
    // Over the window, where its buttons can be reached.
    ShowGmPanel();
}

void Console::ShowWindow() {
    const auto screen = static_cast<glm::vec2>(engine::ScreenSize());
    const float height = currentConsoleHeight;
    gui::Box("", {.at = Rect{0, 0, screen.x, height}});

    // Buttons and other fields can be used meanwhile.
    if ((height == maxConsoleHeight || height == 0) && !ImGui::IsAnyItemActive()) gui::FocusNextField();
    const gui::Place place{.at = Rect{0, height, std::floor(screen.x / 2), FieldHeight}};
    const std::string before = std::exchange(inputText, gui::TextField(inputText, place));
    // Tab and the arrows below act on the candidates, so these must fit the text typed in this
    // frame.
    if (inputText != before) FindCandidates();
    // Set by a key in an earlier frame. By now the field holds the new text, and the cursor goes
    // behind its last character, counted in characters and not in bytes.
    if (std::exchange(mMovesCursor, false)) gui::SetCursor(static_cast<int>(engine::CountCharacters(inputText)));
    // Behind the field, which has what was typed before the key in the same frame.
    const bool isTypedElsewhere = ImGui::IsAnyItemActive() && !ImGui::IsItemActive();
    if (!isTypedElsewhere) HearKeys();
    ShowLog();
}

// Few lines rest on the lower edge, many fill the window from the top. With lines of 20 and a full
// height of 360, the threshold is 18: 5 lines start at 260, while 30 lines get 240 added to 360 -
// 600 and start at 0, both less the padding. During a slide the text moves along with the lower
// edge.
void Console::ShowLog() {
    const auto width = static_cast<float>(engine::ScreenSize().x);
    const float height = currentConsoleHeight;
    const float line = LineHeight();
    const auto lines = static_cast<float>(numLines);
    numLinesThreshold = maxConsoleHeight / line;
    const float text = line * std::max(lines, 1.0f);
    const float below = lines >= numLinesThreshold - 1 ? line * (lines - numLinesThreshold) : 0;
    const gui::ScrollView view(consoleScroll, {.at = Rect{0, 0, width, height}},
                               glm::vec2(width - 20, std::max(height, line * lines)));
    // Only whole lines above the view are left out, and the label moves down by the same amount.
    // Scrolled by 70 with lines of 20, 3 lines are dropped and the label sits 60 lower.
    const int hidden = static_cast<int>(ImGui::GetScrollY() / line);
    const GuiStyle style = LogStyle();
    // Or the last line would end below the window.
    const float padding = (gui::ControlHeight(style) - line) / 2;
    const float top = height - text + below - padding + line * static_cast<float>(hidden);
    gui::Label(TextBehind(hidden), {.at = Rect{0, top, width, text + TEXT_AREA_OFFSET}}, style);
}

std::string Console::TextBehind(int skippedLines) const {
    std::size_t start = 0;
    for (int i = 0; i < skippedLines; ++i) start = consoleText.find('\n', start) + 1;
    if (start == 0) return consoleText;
    constexpr std::string_view Tag = "<color=#FFFFFF>";
    // Repeats the colour that was open at the cut. The fixed length fits only tags with six
    // digits.
    return consoleText.substr(consoleText.rfind("<color=#", start), Tag.size()) + consoleText.substr(start);
}

void Console::HearKeys() {
    for (const engine::InputEvent& event : engine::Input::Current().Events()) {
        if (event.kind != engine::InputEvent::Kind::KeyDown && event.kind != engine::InputEvent::Kind::KeyRepeat)
            continue;
        // With an empty line, Return, Escape and Tab do nothing here.
        if (!inputText.empty()) HearEditingKey(event.key);
        if (event.key == Key::Up)
            MoveSelection(-1);
        else if (event.key == Key::Down)
            MoveSelection(1);
        else
            isShowHistory = false;
    }
    // MoveSelection sets both texts alike, so a difference means that the entry from the history
    // was edited or replaced. From then on the arrows choose among candidates again.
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
    mMovesCursor = true;
}

// The first press on an empty line shows the remembered entry without moving; later ones step and
// stop at the ends. With 3 entries and the last one remembered, Up gives 2, 1, 0 and then stays at
// 0. A typed text moves through the candidates instead.
void Console::MoveSelection(int step) {
    int chosen = 0;
    if ((inHistory || inputText.empty()) && !history.empty()) {
        isShowHistory = true;
        chosen = selectedHistory = Within(selectedHistory + (inHistory ? step : 0), history.size());
        inHistory = true;
        lastText = inputText = history[static_cast<std::size_t>(chosen)];
    } else if (!inputText.empty() && !inHistory) {
        chosen = selectedCandidate = Within(selectedCandidate + step, candidates.size());
    } else {
        return;
    }
    mMovesCursor = inHistory || step < 0;

    // The chosen line stays in sight.
    const float line = LineHeight();
    const float place = line * static_cast<float>(chosen);
    // Leaves a neighbour in sight in the direction of travel. With 10 lines of 20 and no
    // scrolling, going down to entry 9 puts it at 180, past 160, so the list scrolls to 20 and
    // entry 10 shows too.
    const float seen = line * static_cast<float>(numHelpCommandsToShow - (step < 0 ? 1 : 2));
    if (place < helpWindowScroll.y || place > helpWindowScroll.y + seen || (step < 0 && place == helpWindowScroll.y))
        helpWindowScroll = {0, place - (step < 0 ? line : seen)};
}

void Console::ShowSendButton() {
    const gui::Scope scope(1);
    if (engine::Trimmed(inputText).empty()) return;
    const auto middle = static_cast<float>(engine::ScreenSize().x / 2);
    // The field is 100 high, so the button begins 20 below it.
    if (gui::Button("发送", {.at = Rect{middle - 100, currentConsoleHeight + 120, 200, 120}})) PrintInput(inputText);
}

void Console::FindCandidates() {
    const bool isChosen = selectedCandidate >= 0 && selectedCandidate < std::ssize(candidates);
    // A copy, because the list is emptied next. ShowHelp gets it, as the list is rebuilt in every
    // frame that shows candidates.
    const std::string preferred = isChosen ? candidates[static_cast<std::size_t>(selectedCandidate)] : "";
    candidates.clear();
    if (!helpEnabled) return;
    if (!inputText.empty()) ShowHelp(preferred);
    if (candidates.empty() && isShowHistory) ShowHistory();
}

void Console::ShowCandidates() {
    FindCandidates();
    if (candidates.empty()) return;
    ChooseGmCommand(candidates.front());

    std::string text;
    for (int i = 0; i < std::ssize(candidates); ++i) {
        const std::string& name = candidates[static_cast<std::size_t>(i)];
        text += (i == selectedCandidate ? "<color=yellow>" + name + "</color>" : name) + "\n";
    }
    const float line = LineHeight();
    const float all = line * static_cast<float>(candidates.size()) + TEXT_AREA_OFFSET;
    // With 10 visible lines of 20, 25 candidates need 507 but get 207 and scroll, while 5
    // candidates take their full 107.
    const float seen = std::min(all, line * static_cast<float>(numHelpCommandsToShow) + TEXT_AREA_OFFSET);
    // One that scrolls ends a little above the line.
    const Rect place{0, currentConsoleHeight - seen, helpWindowWidth, seen < all ? seen - 2 : seen};
    const gui::ScrollView view(helpWindowScroll, {.at = place}, glm::vec2(helpWindowWidth - 20, all));
    gui::Label(text, {.at = Rect{0, 0, helpWindowWidth, all}}, ListStyle());
}

}  // namespace client
