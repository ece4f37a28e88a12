/*
 * Shows the table of GM commands as a scrolling list, with a form for the chosen row below it, and
 * sends the finished command to the console. A row is chosen by its button or by a text that
 * contains its name; either way the form opens with empty parameters. The form keeps what is typed
 * between frames and joins it to a command line when the button is pressed.
 */
#include "client/tools/GmForm.h"

#include "client/core/EventSystem.h"
#include "client/tables/Table.h"
#include "client/tools/Console.h"
#include "client/tools/Gmlogic.h"
#include "engine/gui/Controls.h"
#include "engine/render/RenderDevice.h"

namespace client {

using engine::Rect;
namespace gui = engine::gui;

namespace {

constexpr auto ChosenCommand = static_cast<std::uint64_t>(GmEvent::ChosenCommand);

// Worked out from the screen at each drawing, so it follows a change of size. On 1500 by 1000 the
// list is 300 wide and begins at 1000, 100; the form starts at 415 and its next row at 465.
struct Layout {
    glm::vec2 screen = engine::ScreenSize();
    float left = std::floor(2 * screen.x / 3);
    float top = std::floor(screen.y / 10);
    float width = 0.2f * screen.x;
    float row = 0.05f * screen.y;
    float list = 0.3f * screen.y;
    float form = top + list * 1.05f;

    /// A place in a row of the form, from one share of the width to another.
    gui::Place Row(int index, float from, float to) const {
        return {.at = Rect{left + from * width, form + row * static_cast<float>(index), (to - from) * width, row}};
    }
};

}  // namespace

void GmForm::Draw(Console& console) {
    const Layout layout;
    const auto& rows = Table::GMCommand.Rows();
    {
        const glm::vec2 content(0.9f * layout.width, layout.row * static_cast<float>(rows.size()));
        const gui::ScrollView view(mScroll, {.at = Rect{layout.left, layout.top, layout.width, layout.list}}, content);
        for (float top = 0; const auto& row : rows) {
            const float inView = top - mScroll.y;
            // Only rows that are at least partly in view become buttons. With rows of 50, a list
            // of 300 and a scroll of 120, these are the rows 2 to 8, counted from 0.
            const bool isSeen = inView > -layout.row && inView < layout.list;
            if (isSeen && gui::Button(row->Command, {.at = Rect{0, top, layout.width, layout.row}})) Choose(row);
            // Hidden rows take their space too, or those after them would move up.
            top += layout.row;
        }
    }
    if (mIsOpen) DrawForm(console);
}

// Needs a chosen row; Choose sets it before it opens the form.
void GmForm::DrawForm(Console& console) {
    const Layout layout;
    const GMCommandRecord& row = *mRow;
    // Without a fixed number of parameters, one field takes them all as free text.
    const bool isFree = row.Count <= 0;
    gui::Box(row.Command + (isFree ? "," : ""), layout.Row(0, 0, 0.75f));
    gui::Box(Desc(), layout.Row(1, 0, 1));
    const auto field = [&](int i, const std::string& name, std::string& value) {
        gui::Box(name, layout.Row(i + 2, 0, 0.4f));
        value = gui::TextField(value, layout.Row(i + 2, 0.4f, 1));
    };
    // Keeps the values typed so far, as the size changes only with the row.
    mParameters.resize(isFree ? 0 : static_cast<std::size_t>(row.Count));
    for (std::size_t i = 0; i < mParameters.size(); ++i)
        field(static_cast<int>(i), i < row.Content.size() ? row.Content[i] : "", mParameters[i]);
    if (isFree) field(0, "参数:", mFreeText);
    EventSystem::Instance().PushEventExt(EventID::Event_SetGMEvent, ChosenCommand);
    if (!gui::Button("执行", layout.Row(0, 0.75f, 1))) return;

    // "gold" with the values 5 and 7 becomes "!!gold,5,7". For free text the list of parameters is
    // empty, so only one of the two ways adds anything.
    std::string command = "!!" + row.Command;
    if (isFree) command += "," + mFreeText;
    for (const std::string& value : mParameters) command += "," + value;
    engine::LogInfo(command);
    console.PrintInput(command);
    mFreeText.clear();
}

void GmForm::Choose(std::shared_ptr<const GMCommandRecord> row) {
    mRow = std::move(row);
    mParameters.clear();
    mIsOpen = true;
}

// The last row whose name occurs in the text wins: if "go" stands before "gold" in the table,
// "!!gold" chooses "gold". Without a match the form stays as it was.
void GmForm::Choose(const std::string& text) {
    std::shared_ptr<const GMCommandRecord> last;
    for (const auto& row : Table::GMCommand.Rows())
        if (text.find(row->Command) != std::string::npos) last = row;
    // Keep the text that was typed into the form.
    if (last && (last != mRow || !mIsOpen)) Choose(last);
    EventSystem::Instance().PushEventExt(EventID::Event_SetGMEvent, ChosenCommand);
}

std::string GmForm::Desc() const {
    if (!mRow) return {};
    return mRow->Desc.empty() ? "暂无说明" : mRow->Desc;
}

std::vector<std::string> GmForm::Content() const {
    return mRow ? mRow->Content : std::vector<std::string>();
}

}  // namespace client
