/*
 * Draws the list of GM commands and, below it, the form of the chosen one, anew at each drawing
 * from the console's fields. A click and a text match both end in the ChooseGmCommand that takes a
 * row, which sets mGmRow and then gmFlag. ShowGmForm dereferences mGmRow, so gmFlag may be true
 * only while a row is set. The form's button builds a "!!" line and gives it to PrintInput.
 */
#include "client/core/EventSystem.h"
#include "client/tables/Table.h"
#include "client/tools/Console.h"
#include "engine/gui/Controls.h"
#include "engine/render/RenderDevice.h"

namespace client {

using engine::Rect;
namespace gui = engine::gui;

namespace {

/// The code for "another GM command is chosen".
constexpr std::uint64_t ChosenCommand = 10;

// Later members are computed from earlier ones, so their order matters. A screen of 1200 x 800
// gives left 800, top 80, width 240, row 40, list 240 and form 332.
struct Layout {
    glm::vec2 screen = engine::ScreenSize();
    float left = std::floor(2 * screen.x / 3);
    float top = std::floor(screen.y / 10);
    float width = 0.2f * screen.x;
    float row = 0.05f * screen.y;
    float list = 0.3f * screen.y;
    float form = top + list * 1.05f;

    /// A part of a row of the form, from one share of the width to another.
    gui::Place Row(int index, float from, float to) const {
        // With those numbers Row(0, 0.75, 1) starts at x 980 and y 332, and is 60 wide.
        return {.at = Rect{left + from * width, form + row * static_cast<float>(index), (to - from) * width, row}};
    }
};

}  // namespace

void Console::ShowGmPanel() {
    const gui::Scope scope(0);
    if (!gmShow) {
        gmFlag = false;
        return;
    }
    const Layout layout;
    const auto& rows = Table::GMCommand.Rows();
    {
        const glm::vec2 content(0.9f * layout.width, layout.row * static_cast<float>(rows.size()));
        const gui::ScrollView view(gmScrollPosition, {.at = Rect{layout.left, layout.top, layout.width, layout.list}},
                                   content);
        for (float top = 0; const auto& row : rows) {
            // Rows outside the view are skipped but still add to top. With rows of 40 and a list
            // of 240, scrolled to 200, the row at 400 is drawn and those at 160 and 440 are not.
            const float inView = top - gmScrollPosition.y;
            const bool isSeen = inView > -layout.row && inView < layout.list;
            if (isSeen && gui::Button(row->Command, {.at = Rect{0, top, layout.width, layout.row}}))
                ChooseGmCommand(row);
            top += layout.row;
        }
    }
    if (gmFlag) ShowGmForm();
}

void Console::ShowGmForm() {
    const Layout layout;
    const GMCommandRecord& row = *mGmRow;
    const bool isFree = row.Count <= 0;
    gui::Box(row.Command + (isFree ? "," : ""), layout.Row(0, 0, 0.75f));
    gui::Box(GmDesc(), layout.Row(1, 0, 1));
    const auto field = [&](int i, const std::string& name, std::string& value) {
        gui::Box(name, layout.Row(i + 2, 0, 0.4f));
        value = gui::TextField(value, layout.Row(i + 2, 0.4f, 1));
    };
    // Resizing keeps what was typed at earlier drawings, and fills up with empty texts after a new
    // choice has cleared the list.
    gmParam.resize(isFree ? 0 : static_cast<std::size_t>(row.Count));
    for (std::size_t i = 0; i < gmParam.size(); ++i)
        field(static_cast<int>(i), i < row.Content.size() ? row.Content[i] : "", gmParam[i]);
    if (isFree) field(0, "参数:", gmInputText);
    EventSystem::Instance().PushEventExt(EventID::Event_SetGMEvent, ChosenCommand);
    if (!gui::Button("执行", layout.Row(0, 0.75f, 1))) return;

    // One parameter "100" gives "!!gold,100". An empty field keeps its comma, so the later values
    // stay in their places.
    std::string command = "!!" + row.Command;
    if (isFree) command += "," + gmInputText;
    for (const std::string& value : gmParam) command += "," + value;
    engine::LogInfo(command);
    PrintInput(command);
    gmInputText.clear();
}

void Console::ChooseGmCommand(std::shared_ptr<const GMCommandRecord> row) {
    mGmRow = std::move(row);
    // Otherwise values typed for the previous command would appear in the new one's fields.
    gmParam.clear();
    gmFlag = true;
}

void Console::ChooseGmCommand(const std::string& candidate) {
    std::shared_ptr<const GMCommandRecord> last;
    for (const auto& row : Table::GMCommand.Rows())
        if (candidate.find(row->Command) != std::string::npos) last = row;
    // What is typed into its form stays there.
    if (last && (last != mGmRow || !gmFlag)) ChooseGmCommand(last);
    EventSystem::Instance().PushEventExt(EventID::Event_SetGMEvent, ChosenCommand);
}

}  // namespace client
