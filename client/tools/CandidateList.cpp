/*
 * Draws the console's list of texts as one rich label inside a scroll view, with the selected text
 * in yellow. Draw shows what the offset in mScroll leaves in sight, and Follow shifts that offset
 * as the selection moves, so both must reckon with the same line height, taken from the skin's
 * text area.
 */
#include "client/tools/CandidateList.h"

#include <algorithm>

#include "client/tools/LogWindow.h"
#include "engine/gui/Controls.h"

namespace client {

using engine::GuiStyle;
using engine::Rect;
namespace gui = engine::gui;

namespace {

float LineHeight() {
    return gui::LineHeight(gui::Skin().textArea);
}

}  // namespace

void CandidateList::Draw(const std::vector<std::string>& texts, int selected, float bottom, float width, int rows) {
    std::string text;
    for (int i = 0; i < std::ssize(texts); ++i) {
        const std::string& name = texts[static_cast<std::size_t>(i)];
        text += (i == selected ? "<color=yellow>" + name + "</color>" : name) + "\n";
    }
    const float line = LineHeight();
    const float all = line * static_cast<float>(texts.size()) + LogWindow::TEXT_AREA_OFFSET;
    const float seen = std::min(all, line * static_cast<float>(rows) + LogWindow::TEXT_AREA_OFFSET);
    GuiStyle style = gui::Skin().textArea;
    style.isRich = true;
    style.looks[GuiStyle::Normal].background = gui::Skin().textField.looks[GuiStyle::Normal].background;
    // A scrolling list ends a little above the line.
    const Rect place{0, bottom - seen, width, seen < all ? seen - 2 : seen};
    const gui::ScrollView view(mScroll, {.at = place}, glm::vec2(width - 20, all));
    gui::Label(text, {.at = Rect{0, 0, width, all}}, style);
}

void CandidateList::Follow(int chosen, int step, int rows) {
    const float line = LineHeight();
    const float place = line * static_cast<float>(chosen);
    // Going down keeps a line free below the chosen one: with 5 rows of 20 and no scrolling yet,
    // row 4 at 80 passes 60, so the list scrolls to 20. Going up keeps one free above.
    const float seen = line * static_cast<float>(rows - (step < 0 ? 1 : 2));
    if (place < mScroll.y || place > mScroll.y + seen || (step < 0 && place == mScroll.y))
        mScroll = {0, place - (step < 0 ? line : seen)};
}

}  // namespace client
