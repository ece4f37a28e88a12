/*
 * Measures and draws the texts and grounds of controls in the current window. WriteInto places a
 * text in its box, shrinks it or has it cut, and hands it to Write. SizeOf and Write both walk
 * rich texts through ReadRich, so they agree on line breaks and give colour tags no width.
 */
#include "engine/gui/ControlLook.h"

#include <algorithm>
#include <charconv>

#include "engine/gui/Gui.h"

namespace engine::gui {
namespace {

ImU32 ToColor(ByteColor color) {
    return IM_COL32(color.r, color.g, color.b, color.a);
}

/// A colour tag in a text.
struct Tag {
    /// Null when there is none.
    const char* end = nullptr;
    /// The colour of the text from here on; 0 brings back the one before.
    ImU32 color = 0;
};

// Expects `from` at a '<'. What is no known tag gives a null end, and the caller then keeps it as
// plain text. Example: "<color=#ff8000>" has its '>' at 14, so the name is "#ff8000", the colour
// 255, 128, 0 and the end 15 characters on.
Tag ReadTag(const char* from, const char* end) {
    constexpr std::string_view Closing = "</color>", Opening = "<color=";
    const std::string_view rest(from, static_cast<std::size_t>(end - from));
    if (rest.starts_with(Closing)) return {from + Closing.size()};
    // The limit spares a search through the whole text for each lone '<'.
    const auto close = rest.substr(0, 24).find('>');
    if (!rest.starts_with(Opening) || close == rest.npos) return {};
    const std::string_view name = rest.substr(Opening.size(), close - Opening.size());
    if (name == "yellow") return {from + close + 1, IM_COL32(255, 235, 4, 255)};
    std::uint32_t number = 0;
    // The parser stops at the first character that is no hex digit, so its end pointer proves that
    // all six were read.
    if (name.size() != 7 || name[0] != '#' ||
        std::from_chars(name.data() + 1, name.data() + 7, number, 16).ptr != name.data() + 7)
        return {};
    return {from + close + 1, IM_COL32(number >> 16 & 255, number >> 8 & 255, number & 255, 255)};
}

/// Goes through a text piece by piece: from line to line, and from colour to colour.
template <class Piece>
void ReadRich(const std::string& text, ImU32 color, const Piece& piece) {
    // A stack with the base colour at the bottom, which surplus closing tags never remove.
    std::vector<ImU32> colors{color};
    const char* const end = text.data() + text.size();
    const char* start = text.data();
    // Runs at the end itself too, so that the last piece is reported, even an empty one.
    for (const char* next = start; next <= end;) {
        next = std::find_if(next, end, [](char character) { return character == '<' || character == '\n'; });
        const bool isEnd = next >= end, isLine = !isEnd && *next == '\n';
        const Tag tag = isEnd || isLine ? Tag() : ReadTag(next, end);
        // A '<' that begins no tag stays part of the current piece.
        if (!isEnd && !isLine && !tag.end) {
            ++next;
            continue;
        }
        piece(start, std::min(next, end), colors.back(), isLine);
        if (isEnd) return;
        // Even a black tag is not 0, because its alpha is 255.
        if (tag.color)
            colors.push_back(tag.color);
        else if (tag.end && colors.size() > 1)
            colors.pop_back();
        // Example: "a<color=yellow>b</color>c" gives "a" in the base colour, "b" in yellow and "c"
        // in the base colour again.
        start = next = tag.end ? tag.end : next + 1;
    }
}

}  // namespace

ControlPass& Pass() {
    return Gui::Current().Controls();
}

ImDrawList& Drawing() {
    return *ImGui::GetWindowDrawList();
}

// Grounds.

ImU32 ToColor(Color color) {
    return ImGui::ColorConvertFloat4ToU32({color.r, color.g, color.b, color.a});
}

const GuiStyle::Look& LookOf(const GuiStyle& style, GuiStyle::State state) {
    return style.looks[state];
}

const std::shared_ptr<Texture>& GroundOf(const GuiStyle& style, GuiStyle::State state) {
    const auto& background = LookOf(style, state).background;
    return background ? background : LookOf(style, GuiStyle::Normal).background;
}

ImU32 PlainGround(const GuiStyle& style, GuiStyle::State state) {
    const auto* pixel = dynamic_cast<const PixelTexture*>(GroundOf(style, state).get());
    return pixel ? ToColor(pixel->color) : 0;
}

void DrawGround(const ImRect& box, const std::shared_ptr<Texture>& texture, Rect part) {
    if (!texture) return;
    if (const auto* pixel = dynamic_cast<const PixelTexture*>(texture.get()))
        return Drawing().AddRectFilled(box.Min, box.Max, ToColor(pixel->color));
    // The GUI counts from the top left, textures from the bottom left.
    Drawing().AddImage(Gui::Current().Image(texture), box.Min, box.Max, {part.x, part.y + part.height},
                       {part.x + part.width, part.y});
}

// Texts.

ImFont* FontOf(const GuiStyle& style) {
    return style.fontSize > 0 ? Gui::Current().Font().OfSize(style.fontSize) : ImGui::GetIO().Fonts->Fonts[0];
}

ImVec2 SizeOf(const std::string& text, const GuiStyle& style) {
    const ImFont& font = *FontOf(style);
    const float size = LineHeight(style);
    const auto measure = [&](const char* from, const char* end) {
        return font.CalcTextSizeA(size, FLT_MAX, 0, from, end);
    };
    // Without a text a control still gets the height of one line.
    if (text.empty()) return {0, size};
    if (!style.isRich) return measure(text.data(), text.data() + text.size());
    ImVec2 all(0, size);
    float line = 0;
    ReadRich(text, 0, [&](const char* from, const char* end, ImU32, bool isLineEnd) {
        line += measure(from, end).x;
        all.x = std::max(all.x, line);
        if (!isLineEnd) return;
        line = 0;
        all.y += size;
    });
    return all;
}

void Write(ImVec2 start, const std::string& text, const GuiStyle& style, ImU32 color, float size, const ImVec4* cut) {
    if (text.empty()) return;
    ImFont* font = FontOf(style);
    GuiFont& characters = Gui::Current().Font();
    if (!style.isRich) {
        characters.Use(text);
        return Drawing().AddText(font, size, start, color, text.data(), text.data() + text.size(), 0, cut);
    }
    const ImRect sight = ImGui::GetCurrentWindow()->ClipRect;
    ImVec2 at = start;
    ReadRich(text, color, [&](const char* from, const char* end, ImU32 own, bool isLineEnd) {
        // Lines out of sight are neither drawn nor measured. Their `at.x` falls behind, but the
        // whole line is hidden and the next one starts afresh.
        if (from < end && at.y + size > sight.Min.y && at.y < sight.Max.y) {
            characters.Use({from, end});
            Drawing().AddText(font, size, at, own, from, end, 0, cut);
            if (!isLineEnd) at.x += font->CalcTextSizeA(size, FLT_MAX, 0, from, end).x;
        }
        if (isLineEnd) at = {start.x, at.y + size};
    });
}

void WriteInto(const ImRect& box, const std::string& text, ImVec2 size, const GuiStyle& style, GuiStyle::State state) {
    constexpr float Smallest = 0.6f;
    if (text.empty()) return;
    // A whole log is cut faster than measured.
    const bool isMeasured = !style.isRich || style.textPlace != TextPlace::TopLeft;
    if (size.y <= 0 && isMeasured) size = SizeOf(text, style);
    const float room = box.GetWidth() - 2 * Padding;
    // Example: in a room of 100, a text 125 wide is scaled by 0.8. One 200 wide would need 0.5,
    // gets 0.6, and is cut at 120.
    const float scale = style.isRich || size.x <= room ? 1 : std::max(room / size.x, Smallest);
    size *= scale;
    ImVec2 start = box.Min + ImVec2(Padding, Padding);
    // A shrunken text is centred vertically even in the top left style.
    if (style.textPlace != TextPlace::TopLeft || scale < 1) start.y = box.Min.y + (box.GetHeight() - size.y) / 2;
    // A text wider than the room keeps its beginning in view.
    if (style.textPlace == TextPlace::Center) start.x += std::max((room - size.x) / 2, 0.0f);
    const ImVec4 cut(box.Min.x, box.Min.y, box.Max.x, box.Max.y);
    // An unmeasured text has height 0 and so counts as not fitting, which leaves it to the cut.
    const bool fits = size.y > 0 && size.x <= room && size.y <= box.GetHeight();
    Write(start, text, style, ToColor(LookOf(style, state).text), LineHeight(style) * scale, fits ? nullptr : &cut);
}

}  // namespace engine::gui
