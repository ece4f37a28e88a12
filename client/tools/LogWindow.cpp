/*
 * Slides the log window by changing its height and draws the log's text against its lower edge.
 * Unfold has to run before Move, because it sets the height that Move opens to. Draw skips the
 * lines scrolled out above, and jumps to the end when something new was printed into a full
 * window.
 */
#include "client/tools/LogWindow.h"

#include <imgui.h>

#include <algorithm>

#include "client/tools/ConsoleLog.h"
#include "engine/gui/Controls.h"
#include "engine/render/RenderDevice.h"

namespace client {

using engine::GuiStyle;
using engine::Rect;
namespace gui = engine::gui;

namespace {

/// Beyond any log: the view stops at its end.
constexpr float Bottom = 1e9f;

}  // namespace

void LogWindow::Unfold() {
    mMost = static_cast<float>(engine::ScreenSize().y / 3);
    mIsFolded = false;
}

bool LogWindow::Move(float pixels) {
    const float goal = mIsOpening ? mMost : 0;
    if (mHeight == goal) return false;
    // Clamping lands exactly on the goal, which the equality tests here and in Rests need: 290 +
    // 20 with a goal of 300 gives 300.
    mHeight = mIsOpening ? std::min(mHeight + pixels, goal) : std::max(mHeight - pixels, goal);
    return true;
}

void LogWindow::Draw(const ConsoleLog& log) {
    const auto width = static_cast<float>(engine::ScreenSize().x);
    GuiStyle style = gui::Skin().textArea;
    style.isRich = true;
    style.looks[GuiStyle::Normal].background = nullptr;

    const float line = gui::LineHeight(style);
    const auto lines = static_cast<float>(log.Lines());
    const float most = mMost / line;
    const bool isFull = lines >= most - 1;
    if (std::exchange(mShownPrints, log.Prints()) != log.Prints() && isFull) mScroll = {0, Bottom};
    const float text = line * std::max(lines, 1.0f);
    const float below = isFull ? line * (lines - most) : 0;
    const gui::ScrollView view(mScroll, {.at = Rect{0, 0, width, mHeight}},
                               glm::vec2(width - 20, std::max(mHeight, line * lines)));
    const int hidden = static_cast<int>(ImGui::GetScrollY() / line);
    // Without the padding the last line would end below the window.
    const float padding = (gui::ControlHeight(style) - line) / 2;
    // With lines of 20 and an open height of 300, 40 lines give 300 - 800 + 500 = 0, before
    // padding. Each hidden line moves the shortened text down by 20.
    const float top = mHeight - text + below - padding + line * static_cast<float>(hidden);
    gui::Label(log.TextBehind(hidden), {.at = Rect{0, top, width, text + TEXT_AREA_OFFSET}}, style);
}

}  // namespace client
