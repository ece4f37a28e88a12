/*
 * Connects the window's widgets with the Console in both directions. Typed text reaches the
 * console through ChangeStr, while events bring a code that tells OnSetGMEvent which part of the
 * console's state to fetch and show. The handlers are registered only between OnEnable and
 * OnDisable. Closing is merely noted by the event and done in OnFrame. SetGrid serves both
 * candidates and history, and isShowCandidate decides whose selected index it marks.
 */
#include "client/tools/Gmlogic.h"

#include "client/core/EventSystem.h"
#include "client/tools/Console.h"
#include "client/tools/DebugHelper.h"
#include "client/ui/UIRootLua.h"
#include "engine/object/World.h"
#include "engine/widget/WidgetGrid.h"
#include "engine/widget/WidgetInput.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetProgressBar.h"

namespace client {

using engine::Node;
using engine::Ref;

namespace {

constexpr const char* respath = "UI/Gm/GM";
constexpr int TipSize = 30;
constexpr engine::Color White{1, 1, 1, 1}, Yellow{1, 235 / 255.0f, 4 / 255.0f, 1};

}  // namespace

void Gmlogic::OnEnable() {
    // Without a DebugHelper the console is not fetched here, which is why the methods below test
    // it.
    if (DebugHelper::helperInstance) console = DebugHelper::helperInstance->Get<Console>();
    EventSystem& events = EventSystem::Instance();
    events.RegEventExt(EventID::Event_SetGMText, this, [this](std::uint64_t) { OnSetGMText(); });
    events.RegEventExt(EventID::Event_SetGMEvent, this, [this](std::uint64_t code) { OnSetGMEvent(code); });
    gminput->GetNode().SetActive(true);
    gminput->SetIsSelected(true);
}

// The handlers capture this, so they must not outlive the enabled window.
void Gmlogic::OnDisable() {
    EventSystem::Instance().RemoveEventExt(EventID::Event_SetGMText, this);
    EventSystem::Instance().RemoveEventExt(EventID::Event_SetGMEvent, this);
}

void Gmlogic::OnFrame() {
    // The exchange resets the flag as it reads it, so one Close event closes the window once.
    if (!std::exchange(isNeedClose, false)) return;
    gminput->SetIsSelected(false);
    UIRootLua::Instance->CloseUI(respath, 2, 0, 0, "");
}

void Gmlogic::ChangeStr(const std::string& text) {
    if (text == oldStr) return;
    // Stored before the console is told, so that a nested call with the same text ends at the
    // check above.
    oldStr = text;
    if (console) console->SetGMInputText(text);
    gminput->SetIsSelected(true);
    gminput->UpdateLabel();
}

void Gmlogic::OnSetGMText() {
    Log(gminput->Value());
    gminput->SetValue("");
}

void Gmlogic::OnSetGMEvent(std::uint64_t code) {
    const auto event = static_cast<GmEvent>(code);
    // These three need only the window itself. The codes in the switch read from the console, so
    // they come after the check for it.
    if (event == GmEvent::Focus) gminput->SetIsSelected(true);
    if (event == GmEvent::HideTips) Container->SetActive(false);
    if (event == GmEvent::Close) isNeedClose = true;
    if (!console) return;
    switch (event) {
        case GmEvent::Candidates:
            return SetGrid(*TipGrid, console->Candidates());
        case GmEvent::Line:
            return ShowLine();
        case GmEvent::History:
            return SetGrid(*TipGrid, console->History());
        case GmEvent::HistoryLine:
            isShowCandidate = false;
            selectedHistory = console->SelectedHistory();
            // A negative index becomes a huge unsigned number and fails the same bounds check as
            // one that is too large.
            if (const auto index = static_cast<std::size_t>(selectedHistory); index < console->History().size())
                gminput->SetValue(console->History()[index]);
            return;
        case GmEvent::Candidate:
            isShowCandidate = true;
            selectedCandidate = console->SelectedCandidate();
            return;
        case GmEvent::Error:
            return Log("[FF0000]" + console->Errortext() + "[-]");
        case GmEvent::ChosenCommand:
            return ShowChosenCommand();
        default:
            return;
    }
}

void Gmlogic::Log(const std::string& line) {
    input->SetText(input->Text() + "\n" + line);
}

void Gmlogic::ShowLine() {
    gminput->SetValue(console->GMInputText());
    gminput->SetIsSelected(true);
    gminput->UpdateLabel();
    // An empty selection at the end puts the cursor behind the last character.
    gminput->Select(gminput->Value().size(), gminput->Value().size());
}

void Gmlogic::ShowChosenCommand() {
    inputTips->SetText(console->GmDesc());
    // Commands without parameters have no element 0 to read, so the label is then left alone.
    if (const auto parameters = console->GmContent(); !parameters.empty()) GmContent->SetText(parameters[0]);
}

// The first child serves as the pattern for new rows, so a grid without children stays empty. Rows
// are reused and never removed: with 3 rows, 5 texts make 2 copies, and 2 texts afterwards hide 3
// rows.
void Gmlogic::SetGrid(engine::WidgetGrid& grid, const std::vector<std::string>& texts) {
    Container->SetActive(true);
    std::vector<Ref<Node>> rows = grid.GetNode().Children();
    if (rows.empty()) return;
    while (rows.size() < texts.size()) {
        const Ref<Node> copy = engine::Instantiate(*rows[0], grid.GetNode());
        copy->SetLocalPosition({0, 0, 0});
        copy->SetLocalScale(glm::vec3(0.5f));
        rows.push_back(copy);
    }
    const int selected = isShowCandidate ? selectedCandidate : selectedHistory;
    for (std::size_t i = 0; i < rows.size(); ++i) {
        rows[i]->SetActive(i < texts.size());
        if (i >= texts.size()) continue;
        const auto label = rows[i]->GetBelow<engine::WidgetLabel>(engine::Search::All);
        const bool isSelected = static_cast<int>(i) == selected;
        label->SetText(texts[i]);
        label->SetFontSize(TipSize);
        label->SetColor(isSelected ? Yellow : White);
        // Scrolls in proportion to the marked row: index 3 of 8 texts gives 4 / 8 = 0.5, and the
        // last one gives 1.
        if (isSelected) TipScrollBar->SetValue(static_cast<float>(i + 1) / static_cast<float>(texts.size()));
    }
    grid.Reposition();
}

}  // namespace client
