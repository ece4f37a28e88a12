#include "engine/gui/Controls.h"

#include <algorithm>
#include <charconv>
#include <cstring>

#include "engine/base/Numbers.h"
#include "engine/gui/ControlPass.h"
#include "engine/gui/Gui.h"
#include "engine/object/Component.h"

namespace engine::gui {
namespace {

/// Between the edge of a control and its text.
constexpr float Padding = 3;
constexpr ImGuiWindowFlags WindowFlags = ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground |
                                         ImGuiWindowFlags_NoSavedSettings | ImGuiWindowFlags_NoScrollWithMouse;

ControlPass& Pass() {
    return Gui::Current().Controls();
}

ImDrawList& Drawing() {
    return *ImGui::GetWindowDrawList();
}

ImU32 ToColor(Color color) {
    return ImGui::ColorConvertFloat4ToU32({color.r, color.g, color.b, color.a});
}

ImU32 ToColor(ByteColor color) {
    return IM_COL32(color.r, color.g, color.b, color.a);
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

void DrawGround(const ImRect& box, const std::shared_ptr<Texture>& texture, Rect part = {0, 0, 1, 1}) {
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

/// A colour tag in a text.
struct Tag {
    /// Null when there is none.
    const char* end = nullptr;
    /// The colour of the text from here on; 0 brings back the one before.
    ImU32 color = 0;
};

Tag ReadTag(const char* from, const char* end) {
    constexpr std::string_view Closing = "</color>", Opening = "<color=";
    const std::string_view rest(from, static_cast<std::size_t>(end - from));
    if (rest.starts_with(Closing)) return {from + Closing.size()};
    const auto close = rest.substr(0, 24).find('>');
    if (!rest.starts_with(Opening) || close == rest.npos) return {};
    const std::string_view name = rest.substr(Opening.size(), close - Opening.size());
    if (name == "yellow") return {from + close + 1, IM_COL32(255, 235, 4, 255)};
    std::uint32_t number = 0;
    if (name.size() != 7 || name[0] != '#' ||
        std::from_chars(name.data() + 1, name.data() + 7, number, 16).ptr != name.data() + 7)
        return {};
    return {from + close + 1, IM_COL32(number >> 16 & 255, number >> 8 & 255, number & 255, 255)};
}

/// Goes through a text piece by piece: from line to line, and from colour to colour.
template <class Piece>
void ReadRich(const std::string& text, ImU32 color, const Piece& piece) {
    std::vector<ImU32> colors{color};
    const char* const end = text.data() + text.size();
    const char* start = text.data();
    for (const char* next = start; next <= end;) {
        next = std::find_if(next, end, [](char character) { return character == '<' || character == '\n'; });
        const bool isEnd = next >= end, isLine = !isEnd && *next == '\n';
        const Tag tag = isEnd || isLine ? Tag() : ReadTag(next, end);
        if (!isEnd && !isLine && !tag.end) {
            ++next;
            continue;
        }
        piece(start, std::min(next, end), colors.back(), isLine);
        if (isEnd) return;
        if (tag.color)
            colors.push_back(tag.color);
        else if (tag.end && colors.size() > 1)
            colors.pop_back();
        start = next = tag.end ? tag.end : next + 1;
    }
}

ImVec2 SizeOf(const std::string& text, const GuiStyle& style) {
    const ImFont& font = *FontOf(style);
    const float size = LineHeight(style);
    const auto measure = [&](const char* from, const char* end) {
        return font.CalcTextSizeA(size, FLT_MAX, 0, from, end);
    };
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

/// Writes a text from `start` on, without the parts outside of `cut`.
void Write(ImVec2 start, const std::string& text, const GuiStyle& style, ImU32 color, float size,
           const ImVec4* cut = nullptr) {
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
        if (from < end && at.y + size > sight.Min.y && at.y < sight.Max.y) {
            characters.Use({from, end});
            Drawing().AddText(font, size, at, own, from, end, 0, cut);
            if (!isLineEnd) at.x += font->CalcTextSizeA(size, FLT_MAX, 0, from, end).x;
        }
        if (isLineEnd) at = {start.x, at.y + size};
    });
}

/// A plain text that is a little too wide is written smaller. `size` is that of the text, if it is known.
void WriteInto(const ImRect& box, const std::string& text, ImVec2 size, const GuiStyle& style, GuiStyle::State state) {
    constexpr float Smallest = 0.6f;
    if (text.empty()) return;
    // A whole log is cut faster than measured.
    const bool isMeasured = !style.isRich || style.textPlace != TextPlace::TopLeft;
    if (size.y <= 0 && isMeasured) size = SizeOf(text, style);
    const float room = box.GetWidth() - 2 * Padding;
    const float scale = style.isRich || size.x <= room ? 1 : std::max(room / size.x, Smallest);
    size *= scale;
    ImVec2 start = box.Min + ImVec2(Padding, Padding);
    if (style.textPlace != TextPlace::TopLeft || scale < 1) start.y = box.Min.y + (box.GetHeight() - size.y) / 2;
    if (style.textPlace == TextPlace::Center) start.x += std::max((room - size.x) / 2, 0.0f);
    const ImVec4 cut(box.Min.x, box.Min.y, box.Max.x, box.Max.y);
    const bool fits = size.y > 0 && size.x <= room && size.y <= box.GetHeight();
    Write(start, text, style, ToColor(LookOf(style, state).text), LineHeight(style) * scale, fits ? nullptr : &cut);
}

/// A control that shows a text and hears nothing.
void Show(const std::string& text, const Place& place, const GuiStyle& style, bool shares) {
    const ImVec2 size = place.at ? ImVec2() : SizeOf(text, style);
    const ImRect box = Pass().Take(place, size.x + 2 * Padding, shares, size.y + 2 * Padding, style.margin);
    if (GroundOf(style, GuiStyle::Normal)) Pass().Touchable(box);
    if (!Pass().Shows(text, box)) return;
    DrawGround(box, GroundOf(style, GuiStyle::Normal));
    WriteInto(box, text, size, style, GuiStyle::Normal);
}

/// Gives back whether it is on now.
bool Switch(bool isOn, const std::string& text, const Place& place, const GuiStyle& style, bool shares) {
    const float tick = style.hasTick ? LineHeight(style) + 2 * Padding : 0;
    const ImVec2 size = place.at ? ImVec2() : SizeOf(text, style);
    const float width = size.x + 2 * Padding + tick;
    ImRect box = Pass().Take(place, width, shares, ControlHeight(style), style.margin);
    const auto [state, isPressed, isHeld] = Pass().Press(box, isOn);
    if (Pass().Shows(text, box)) {
        DrawGround(box, GroundOf(style, state));
        if (style.hasTick) {
            const ImU32 color = ToColor(LookOf(style, state).text);
            const float side = std::min(LineHeight(style), box.GetWidth() - 2 * Padding);
            const ImVec2 start(box.Min.x + Padding, box.GetCenter().y - side / 2);
            const ImRect square(start, start + ImVec2(side, side));
            Drawing().AddRect(square.Min, square.Max, color);
            if (isOn)
                Drawing().AddRectFilled(square.Min + ImVec2(Padding, Padding), square.Max - ImVec2(Padding, Padding),
                                        color);
            box.Min.x += tick;
        }
        WriteInto(box, text, size, style, state);
    }
    return isOn != isPressed;
}

// Text fields.

static_assert(IMGUI_VERSION_NUM == 18600, "Replace and Edit write into the library's own state: see whether it is new");

/// The GUI library keeps a text of its own while it is typed.
void Replace(ImGuiInputTextState& state, const std::string& text) {
    state.TextW.resize(static_cast<int>(text.size()) + 1);
    state.CurLenW = ImTextStrFromUtf8(state.TextW.Data, state.TextW.Size, text.c_str(), nullptr);
    state.TextA.resize(static_cast<int>(text.size()) + 1);
    std::memcpy(state.TextA.Data, text.c_str(), text.size() + 1);
    state.CurLenA = static_cast<int>(text.size());
    state.TextAIsValid = true;
    state.CursorClamp();
}

/// What the GUI library makes of a text: characters beyond 16 bits are lost.
std::string Narrowed(const std::string& text) {
    std::vector<ImWchar> wide(text.size() + 1);
    ImTextStrFromUtf8(wide.data(), static_cast<int>(wide.size()), text.c_str(), nullptr);
    std::string narrowed(3 * wide.size(), '\0');
    ImTextStrToUtf8(narrowed.data(), static_cast<int>(narrowed.size()), wide.data(), nullptr);
    return narrowed.c_str();
}

int Grow(ImGuiInputTextCallbackData* data) {
    auto& text = *static_cast<std::string*>(data->UserData);
    if (data->EventFlag == ImGuiInputTextFlags_CallbackResize) {
        text.resize(static_cast<std::size_t>(data->BufTextLen));
        data->Buf = text.data();
    }
    return 0;
}

constexpr const char* FieldName = "##";
ImGuiID FieldId(ImGuiID scope) {
    return ImHashStr(FieldName, 0, scope);
}

/// Nothing can happen to a field in this pass: no finger is near, and nobody types or goes from one to the next.
bool Rests(const ImRect& box) {
    const ImGuiContext& context = *ImGui::GetCurrentContext();
    return !context.ActiveId && !context.NavActivateInputId && !context.NavAnyRequest && !Pass().focusesNext &&
           !ImGui::IsMouseHoveringRect(box.Min, box.Max);
}

std::string Edit(const std::string& text, const ImRect& box, const GuiStyle& style, ImGuiInputTextFlags flags) {
    ControlPass& pass = Pass();
    ImGuiContext& context = *ImGui::GetCurrentContext();
    const ImGuiID scope = pass.NextId();
    pass.Touchable(box);
    const bool isLine = !(flags & ImGuiInputTextFlags_Multiline);
    const float size = LineHeight(style);
    const float top = isLine ? std::max((box.GetHeight() - size) / 2, 0.0f) : Padding;
    // Most fields rest, and the library takes its time for each.
    if (isLine && Rests(box)) {
        if (!pass.Shows(text, box)) return text;
        const ImVec4 cut(box.Min.x, box.Min.y, box.Max.x, box.Max.y);
        DrawGround(box, GroundOf(style, GuiStyle::Normal));
        Write(box.Min + ImVec2(Padding, top), text, style, ToColor(LookOf(style, GuiStyle::Normal).text), size, &cut);
        return text;
    }
    ImGui::PushOverrideID(scope);
    const ImGuiID id = FieldId(scope);
    const bool takesKeyboard = std::exchange(pass.focusesNext, false) && context.ActiveId != id;
    std::string result = text;
    if (pass.Shows(text, box) || takesKeyboard || context.ActiveId == id) {
        if (takesKeyboard) {
            context.NavActivateInputId = id;
            context.NavActivateFlags = ImGuiActivateFlags_TryToPreserveState;
        }
        ImGuiInputTextState* state = ImGui::GetInputTextState(id);
        if (state && context.ActiveId == id && state->TextAIsValid && text != state->TextA.Data) Replace(*state, text);
        // Otherwise the cursor goes to the start when a line that is typed becomes an area.
        if (state) state->Stb.single_line = isLine;

        Gui::Current().Font().Use(text);
        const GuiStyle::State look = context.ActiveId == id ? GuiStyle::Focused : GuiStyle::Normal;
        ImGui::PushFont(FontOf(style));
        ImGui::PushStyleVar(ImGuiStyleVar_FramePadding, {Padding, top});
        ImGui::PushStyleColor(ImGuiCol_FrameBg, PlainGround(style, look));
        ImGui::PushStyleColor(ImGuiCol_Text, ToColor(LookOf(style, look).text));
        ImGui::GetCurrentWindow()->DC.CursorPos = box.Min;
        ImGui::InputTextEx(FieldName, nullptr, result.data(), static_cast<int>(result.capacity() + 1), box.GetSize(),
                           flags | ImGuiInputTextFlags_CallbackResize, Grow, &result);
        ImGui::PopStyleColor(2);
        ImGui::PopStyleVar();
        ImGui::PopFont();
        if (takesKeyboard) {
            context.NavActivateInputId = 0;
            if (context.InputTextState.ID == id) context.InputTextState.ClearSelection();
        }
        // The library would bring back the text from before the typing.
        if (ImGui::IsKeyPressed(ImGui::GetKeyIndex(ImGuiKey_Escape))) result = text;
    }
    ImGui::PopID();
    if (result != text) {
        // The library may leave a 0 behind a text that got shorter. One that nobody has changed stays as it is.
        result.resize(std::strlen(result.c_str()));
        if (result == Narrowed(text)) result = text;
    }
    if (result != text) ++pass.edits;
    return result;
}

}  // namespace

GuiSkin& Skin() {
    ControlPass& pass = Pass();
    return pass.skin ? *pass.skin : *pass.ownSkin;
}

void SetSkin(std::shared_ptr<GuiSkin> skin) {
    Pass().skin = std::move(skin);
}

float LineHeight(const GuiStyle& style) {
    return style.fontSize > 0 ? style.fontSize : ImGui::GetIO().Fonts->Fonts[0]->FontSize;
}

float ControlHeight(const GuiStyle& style) {
    return LineHeight(style) + 2 * Padding;
}

void Label(const std::string& text, const Place& place, const GuiStyle& style) {
    Show(text, place, style, false);
}

void Box(const std::string& text, const Place& place, const GuiStyle& style) {
    Show(text, place, style, true);
}

bool Button(const std::string& text, const Place& place, const GuiStyle& style) {
    const ImVec2 size = place.at ? ImVec2() : SizeOf(text, style);
    const ImRect box = Pass().Take(place, size.x + 2 * Padding, true, ControlHeight(style), style.margin);
    const auto [state, isPressed, isHeld] = Pass().Press(box);
    if (Pass().Shows(text, box)) {
        DrawGround(box, GroundOf(style, state));
        WriteInto(box, text, size, style, state);
    }
    return isPressed;
}

bool Toggle(bool isOn, const std::string& text, const Place& place, const GuiStyle& style) {
    return Switch(isOn, text, place, style, false);
}

std::string TextField(const std::string& text, const Place& place, const GuiStyle& style) {
    return Edit(text, Pass().Take(place, 0, true, ControlHeight(style), style.margin), style, 0);
}

std::string TextArea(const std::string& text, const Place& place, const GuiStyle& style) {
    const auto lines = std::clamp<std::ptrdiff_t>(std::count(text.begin(), text.end(), '\n') + 1, 2, 10);
    const float height = LineHeight(style) * static_cast<float>(lines) + 2 * Padding;
    return Edit(text, Pass().Take(place, 0, true, height, style.margin), style, ImGuiInputTextFlags_Multiline);
}

std::optional<glm::vec2> Pad(Rect place) {
    const ImRect box = Pass().Take({.at = place}, 0, false, 0);
    if (!Pass().Press(box).isHeld) return {};
    const ImVec2 point = ImGui::GetMousePos() - box.Min;
    return glm::vec2(point.x, point.y);
}

int Choices(int chosen, const std::vector<std::string>& texts, const GuiStyle& style) {
    for (int i = 0; i < std::ssize(texts); ++i)
        if (Switch(i == chosen, texts[static_cast<std::size_t>(i)], {}, style, true) != (i == chosen)) chosen = i;
    return chosen;
}

void Space(float pixels) {
    ControlPass::Group& group = Pass().Innermost();
    group.next += pixels;
    if (group.isRow) group.needs.width += pixels;
}

void FlexibleSpace() {
    Pass().Take({}, 0, true, 0);
}

Rect Reserve(const Place& place, const GuiStyle& style) {
    const ImRect box = Pass().Take(place, 0, true, ControlHeight(style), style.margin);
    const ImVec2 start = box.Min - ImGui::GetCurrentWindow()->DC.CursorStartPos;
    return {start.x, start.y, box.GetWidth(), box.GetHeight()};
}

void Fill(Rect place, Color color) {
    const ImRect box = Pass().Take({.at = place}, 0, false, 0);
    Drawing().AddRectFilled(box.Min, box.Max, ToColor(color));
}

void Draw(Rect place, const std::shared_ptr<Texture>& texture, Rect part) {
    DrawGround(Pass().Take({.at = place}, 0, false, 0), texture, part);
}

Row::Row(const Place& place) {
    Pass().BeginGroup(true, place, 0);
    mIsOpen = true;
}

Row::~Row() {
    if (mIsOpen) Close();
}

void Row::Close() {
    Pass().EndGroup(0);
    mIsOpen = false;
}

void Row::Open() {
    Pass().BeginGroup(true, {}, 0);
    mIsOpen = true;
}

Column::Column(const Place& place, const GuiStyle* style) : mPadding(style ? Padding : 0) {
    Pass().BeginGroup(false, place, mPadding);
    if (!style) return;
    // How large it gets is known at its end: then the corners of this rectangle go to their places.
    const int before = Drawing().VtxBuffer.Size;
    Drawing().AddRectFilled({0, 0}, {1, 1}, PlainGround(*style, GuiStyle::Normal));
    if (Drawing().VtxBuffer.Size == before + 4) mCorners = before;
}

Column::~Column() {
    const ImRect box = Pass().EndGroup(mPadding);
    if (mCorners < 0) return;
    ImDrawVert* corners = &Drawing().VtxBuffer[mCorners];
    corners[0].pos = box.GetTL();
    corners[1].pos = box.GetTR();
    corners[2].pos = box.GetBR();
    corners[3].pos = box.GetBL();
}

ScrollView::ScrollView(glm::vec2& position, const Place& place, std::optional<glm::vec2> contentSize,
                       const GuiStyle& bar, const GuiStyle& thumb)
    : mPosition(position) {
    ControlPass& pass = Pass();
    const ImGuiWindow& window = *ImGui::GetCurrentWindow();
    mId = pass.NextId();
    // The room below it in the window, as if that was not scrolled.
    const float rest = window.ClipRect.Max.y - window.Scroll.y - pass.Innermost().next - 2 * Padding;
    const ImRect box = pass.Take(place, 0, true, std::max(rest, 0.0f));
    ImGui::SetCursorScreenPos(box.Min);
    if (contentSize) ImGui::SetNextWindowContentSize({contentSize->x, contentSize->y});
    // Clamped, because the library converts positions to int.
    const ControlPass::Scroll& known = pass.scrolls[mId];
    if (position != known.position)
        ImGui::SetNextWindowScroll({std::clamp(position.x, 0.0f, 1e9f), std::clamp(position.y, 0.0f, 1e9f)});
    ImGui::PushStyleColor(ImGuiCol_ScrollbarBg, PlainGround(bar, GuiStyle::Normal));
    ImGui::PushStyleColor(ImGuiCol_ScrollbarGrab, PlainGround(thumb, GuiStyle::Normal));
    ImGui::PushStyleColor(ImGuiCol_ScrollbarGrabHovered, PlainGround(thumb, GuiStyle::Hover));
    ImGui::PushStyleColor(ImGuiCol_ScrollbarGrabActive, PlainGround(thumb, GuiStyle::Active));
    // A size of 0 would mean all that is left. A finger moves the window around it only where there is nothing to
    // scroll.
    ImGui::BeginChild(mId, ImMax(box.GetSize(), {1, 1}), false,
                      ImGuiWindowFlags_HorizontalScrollbar | (known.isShort ? 0 : ImGuiWindowFlags_NoMove));
    ImGui::PopStyleColor(4);
    const ImGuiWindow& inside = *ImGui::GetCurrentWindow();
    pass.BeginRoot(mId, inside.DC.CursorStartPos, inside.InnerRect.GetWidth());
}

ScrollView::~ScrollView() {
    ControlPass& pass = Pass();
    pass.FollowFinger();
    const ImGuiWindow& inside = *ImGui::GetCurrentWindow();
    mPosition = {inside.Scroll.x, inside.Scroll.y};
    pass.scrolls[mId] = {mPosition, inside.ScrollMax.x <= 0 && inside.ScrollMax.y <= 0};
    pass.EndRoot();
    ImGui::EndChild();
}

Ground::Ground(const Component& owner) {
    ImGui::SetNextWindowPos({0, 0});
    ImGui::SetNextWindowSize(ImGui::GetIO().DisplaySize);
    ImGui::PushStyleVar(ImGuiStyleVar_WindowPadding, {0, 0});
    ImGui::Begin("##ground", nullptr,
                 WindowFlags | ImGuiWindowFlags_NoMove | ImGuiWindowFlags_NoBringToFrontOnFocus |
                     ImGuiWindowFlags_NoFocusOnAppearing);
    ImGui::PopStyleVar();
    Pass().mGround = ImGui::GetCurrentWindow()->ID;
    Pass().BeginRoot(owner.Id(), {0, 0}, ImGui::GetIO().DisplaySize.x);
}

Ground::~Ground() {
    Pass().EndRoot();
    ImGui::End();
}

namespace {

std::string WindowName(int number) {
    return "##" + ToText(static_cast<std::int64_t>(number));
}

struct OpenWindow {
    ~OpenWindow() {
        Pass().EndRoot();
        ImGui::End();
    }
};

}  // namespace

Rect Window(int number, Rect place, const std::string& title, const GuiStyle& style, bool isMovable,
            const std::function<void()>& content) {
    constexpr float Margin = 8;
    const std::string name = WindowName(number);
    const ImGuiContext& context = *ImGui::GetCurrentContext();
    const ImGuiWindow* known = ImGui::FindWindowByName(name.c_str());
    const bool isMoving = known && context.MovingWindow == known;
    if (isMoving) {
        place.x = known->Pos.x;
        place.y = known->Pos.y;
    }
    ImGui::SetNextWindowPos({place.x, place.y});
    ImGui::SetNextWindowSize({place.width, place.height});
    ImGui::PushStyleVar(ImGuiStyleVar_WindowPadding, {0, 0});
    ImGui::PushStyleVar(ImGuiStyleVar_WindowMinSize, {1, 1});
    ImGui::PushStyleVar(ImGuiStyleVar_WindowBorderSize, 0);
    ImGui::Begin(name.c_str(), nullptr, WindowFlags | (isMovable ? 0 : ImGuiWindowFlags_NoMove));
    ImGui::PopStyleVar(3);

    const ImGuiWindow& window = *ImGui::GetCurrentWindow();
    const float top = title.empty() ? Margin : ControlHeight(style);
    Pass().BeginRoot(window.ID, window.Pos + ImVec2(Margin, top), place.width - 2 * Margin);
    const OpenWindow open;
    const GuiStyle::State state = isMoving                           ? GuiStyle::Active
                                  : context.HoveredWindow == &window ? GuiStyle::Hover
                                                                     : GuiStyle::Normal;
    DrawGround(window.Rect(), GroundOf(style, state));
    const float titleStart = (place.width - SizeOf(title, style).x) / 2;
    Write(window.Pos + ImVec2(titleStart, Padding), title, style, ToColor(LookOf(style, state).text),
          LineHeight(style));
    content();
    return place;
}

void BringToFront(int window) {
    if (ImGuiWindow* found = ImGui::FindWindowByName(WindowName(window).c_str()))
        ImGui::BringWindowToDisplayFront(found);
}

Rect WindowPlace() {
    const ImRect place = ImGui::GetCurrentWindow()->Rect();
    return {place.Min.x, place.Min.y, place.GetWidth(), place.GetHeight()};
}

Scope::Scope(std::uint32_t id) {
    Pass().BeginScope(id);
}

Scope::~Scope() {
    Pass().PopScope();
}

Lines::Lines(float height) : mHeight(height + ControlPass::Gap) {
    const float start = Pass().Innermost().next;
    const ImRect& sight = ImGui::GetCurrentWindow()->ClipRect;
    mFirst = static_cast<int>((sight.Min.y - start) / mHeight) - 1;
    mEnd = static_cast<int>((sight.Max.y - start) / mHeight) + 1;
}

void Lines::KeepSkipped() {
    if (mSkipped > 0) Pass().Skip(static_cast<float>(std::exchange(mSkipped, 0)) * mHeight - ControlPass::Gap);
}

void FocusNextField() {
    Pass().focusesNext = true;
}

std::optional<std::string> TypedText() {
    const ImGuiID id = FieldId(Pass().PeekId());
    const ImGuiInputTextState* state = ImGui::GetInputTextState(id);
    if (!state || !state->TextAIsValid || ImGui::GetActiveID() != id) return {};
    return state->TextA.Data;
}

void SetCursor(int position) {
    ImGuiInputTextState& state = ImGui::GetCurrentContext()->InputTextState;
    state.Stb.cursor = position;
    state.ClearSelection();
    state.CursorClamp();
    state.CursorFollow = true;
}

void ReleaseKeyboard() {
    ImGui::ClearActiveID();
    ImGui::GetIO().ClearInputCharacters();
}

void ReleaseTouch() {
    ImGui::GetCurrentContext()->MovingWindow = nullptr;
    // Keeps the text field active that the user types into.
    if (!ImGui::GetIO().WantTextInput) ImGui::ClearActiveID();
}

int Edits() {
    return Pass().edits;
}

void CountEdit() {
    ++Pass().edits;
}

void RememberControls() {
    Pass().remembers = true;
}

const std::vector<DrawnControl>& DrawnControls() {
    return Pass().drawn;
}

}  // namespace engine::gui
