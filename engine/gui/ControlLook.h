#pragma once

#include "engine/gui/ControlPass.h"

/// What the controls of this folder are drawn with: grounds and texts.
namespace engine::gui {

/// Between the edge of a control and its text.
inline constexpr float Padding = 3;

/// That of the current GUI.
ControlPass& Pass();
/// That of the current window.
ImDrawList& Drawing();

ImU32 ToColor(Color color);
const GuiStyle::Look& LookOf(const GuiStyle& style, GuiStyle::State state);

/// That of the normal state where this one has none; null where neither has.
const std::shared_ptr<Texture>& GroundOf(const GuiStyle& style, GuiStyle::State state);
/// Its colour; none where it is a picture.
ImU32 PlainGround(const GuiStyle& style, GuiStyle::State state);
void DrawGround(const ImRect& box, const std::shared_ptr<Texture>& texture, Rect part = {0, 0, 1, 1});

ImFont* FontOf(const GuiStyle& style);
ImVec2 SizeOf(const std::string& text, const GuiStyle& style);
/// Writes a text from `start` on, without the parts outside of `cut`.
void Write(ImVec2 start, const std::string& text, const GuiStyle& style, ImU32 color, float size,
           const ImVec4* cut = nullptr);
/// Writes where the style wants it; a plain text that is a little too wide gets smaller. `size` is that of the text, if
/// it is known.
void WriteInto(const ImRect& box, const std::string& text, ImVec2 size, const GuiStyle& style, GuiStyle::State state);

}  // namespace engine::gui
