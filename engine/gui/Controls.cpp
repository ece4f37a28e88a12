/*
 * Carries out the controls that a GUI pass calls one after another. A typical control measures its
 * text, takes a place from the pass, asks Press about touches, and draws itself only if it is in
 * sight. Rows, columns, scroll views, grounds and scopes open in their constructors and close in
 * their destructors; as they share the stacks of the pass, they must end in the reverse order of
 * their beginning. Sizes within rows settle only in the pass after a change.
 */
#include "engine/gui/Controls.h"

#include <algorithm>
#include <utility>

#include "engine/base/Numbers.h"
#include "engine/gui/ControlLook.h"
#include "engine/object/Component.h"

namespace engine::gui {
namespace {

// The library paints no background, because Window draws the ground of its style itself.
constexpr ImGuiWindowFlags WindowFlags = ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoBackground |
                                         ImGuiWindowFlags_NoSavedSettings | ImGuiWindowFlags_NoScrollWithMouse;

/// A control that shows a text and hears nothing.
void Show(const std::string& text, const Place& place, const GuiStyle& style, bool shares) {
    // A fixed rectangle needs no size for the layout. WriteInto measures later if it has to, and
    // so only for what is in sight.
    const ImVec2 size = place.at ? ImVec2() : SizeOf(text, style);
    const ImRect box = Pass().Take(place, size.x + 2 * Padding, shares, size.y + 2 * Padding, style.margin);
    // A text without a ground lets touches through to the game.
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
            // Moves only the text; the ground is already drawn over the whole box.
            box.Min.x += tick;
        }
        WriteInto(box, text, size, style, state);
    }
    // A press flips the state: on and pressed gives off, off and pressed gives on.
    return isOn != isPressed;
}

}  // namespace

GuiSkin& Skin() {
    ControlPass& pass = Pass();
    // Setting a null skin therefore brings back the pass's own one.
    return pass.skin ? *pass.skin : *pass.ownSkin;
}

void SetSkin(std::shared_ptr<GuiSkin> skin) {
    Pass().skin = std::move(skin);
}

float LineHeight(const GuiStyle& style) {
    // Has to pick the same font as FontOf, or texts would be measured and drawn in different
    // sizes.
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
    // Comes before the drawing, since the state picks the ground and the text colour of this very
    // pass.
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

// The point counts from the top left of the rectangle. It can lie outside of it, since a finger
// that began there still holds the pad after leaving. Takes an id, but no room in the group.
std::optional<glm::vec2> Pad(Rect place) {
    const ImRect box = ControlPass::OnScreen(place);
    if (!Pass().Press(box).isHeld) return {};
    const ImVec2 point = ImGui::GetMousePos() - box.Min;
    return glm::vec2(point.x, point.y);
}

int Choices(int chosen, const std::vector<std::string>& texts, const GuiStyle& style) {
    // A result that differs from what went in means a press. Pressing the chosen one sets the same
    // index again, so a choice cannot be switched off. Example: with 2 chosen, a press on 0 makes
    // 0 the choice at once, and 2 is already drawn as off.
    for (int i = 0; i < std::ssize(texts); ++i)
        if (Switch(i == chosen, texts[static_cast<std::size_t>(i)], {}, style, true) != (i == chosen)) chosen = i;
    return chosen;
}

void Space(float pixels) {
    ControlPass::Group& group = Pass().Innermost();
    // The group still counts as empty after a leading space, so the first control gets no gap.
    group.next += pixels;
    // Without this a row would find too much spare width in the next pass and run over its end.
    if (group.isRow) group.needs.width += pixels;
}

void FlexibleSpace() {
    // Needs nothing but takes a share of what is left. Example: before a label in a row without
    // other sharers, it pushes the label to the right end.
    Pass().Take({}, 0, true, 0);
}

Rect Reserve(const Place& place, const GuiStyle& style) {
    const ImRect box = Pass().Take(place, 0, true, ControlHeight(style), style.margin);
    // Back to coordinates of the window, because Pad, Fill and Draw put them through OnScreen
    // again.
    const ImVec2 start = box.Min - ImGui::GetCurrentWindow()->DC.CursorStartPos;
    return {start.x, start.y, box.GetWidth(), box.GetHeight()};
}

void Fill(Rect place, Color color) {
    const ImRect box = ControlPass::OnScreen(place);
    Drawing().AddRectFilled(box.Min, box.Max, ToColor(color));
}

void Draw(Rect place, const std::shared_ptr<Texture>& texture, Rect part) {
    DrawGround(ControlPass::OnScreen(place), texture, part);
}

Row::Row(const Place& place) {
    Pass().BeginGroup(true, place, 0);
    mIsOpen = true;
}

Row::~Row() {
    // A row that was closed early must not end a second group.
    if (mIsOpen) Close();
}

void Row::Close() {
    Pass().EndGroup(0);
    mIsOpen = false;
}

// Expects the row to be closed, since one flag cannot stand for two open groups.
void Row::Open() {
    Pass().BeginGroup(true, {}, 0);
    mIsOpen = true;
}

Column::Column(const Place& place, const GuiStyle* style) : mPadding(style ? Padding : 0) {
    Pass().BeginGroup(false, place, mPadding);
    if (!style) return;
    // How large it gets is known at its end: then the corners of this rectangle go to their places.
    const int before = Drawing().VtxBuffer.Size;
    // Drawn ahead of the contents, so that it lies beneath them.
    Drawing().AddRectFilled({0, 0}, {1, 1}, PlainGround(*style, GuiStyle::Normal));
    // A fully transparent colour, such as that of a picture, adds no corners, and then there is
    // nothing to move later.
    if (Drawing().VtxBuffer.Size == before + 4) mCorners = before;
}

Column::~Column() {
    // Ends the group in any case; only the ground is optional.
    const ImRect box = Pass().EndGroup(mPadding);
    if (mCorners < 0) return;
    // Found by index, because the buffer may have moved while the contents were drawn. The library
    // writes a plain rectangle clockwise from the top left, and the lines below rely on that
    // order.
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
    // Also the key under which the scroll position is remembered between passes.
    mId = pass.NextId();
    // The room below it in the window, as if that was not scrolled.
    const float rest = window.ClipRect.Max.y - window.Scroll.y - pass.Innermost().next - 2 * Padding;
    // Example: with the window's sight ending at 600, a scroll of 50 and the next control at 150,
    // 600 - 50 - 150 - 6 leaves 394.
    const ImRect box = pass.Take(place, 0, true, std::max(rest, 0.0f));
    ImGui::SetCursorScreenPos(box.Min);
    if (contentSize) ImGui::SetNextWindowContentSize({contentSize->x, contentSize->y});
    // Clamped, because the library converts positions to int.
    const ControlPass::Scroll& known = pass.scrolls[mId];
    // Only a position that the caller changed since the last pass is set. Setting it each time
    // would undo what the finger, wheel or bar has scrolled.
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
    // The child has drawn its bars in BeginChild, so the colours are no longer needed and must not
    // reach its contents.
    ImGui::PopStyleColor(4);
    const ImGuiWindow& inside = *ImGui::GetCurrentWindow();
    // The view's id as scope keeps its controls apart from equal ones elsewhere. The inner width
    // leaves out the scroll bar.
    pass.BeginRoot(mId, inside.DC.CursorStartPos, inside.InnerRect.GetWidth());
}

ScrollView::~ScrollView() {
    ControlPass& pass = Pass();
    // Comes first, while the view is still the current window.
    pass.FollowFinger();
    const ImGuiWindow& inside = *ImGui::GetCurrentWindow();
    mPosition = {inside.Scroll.x, inside.Scroll.y};
    // The next pass compares the caller's position with this one, and learns whether the view has
    // anything to scroll.
    pass.scrolls[mId] = {mPosition, inside.ScrollMax.x <= 0 && inside.ScrollMax.y <= 0};
    pass.EndRoot();
    ImGui::EndChild();
}

Ground::Ground(const Component& owner) {
    ImGui::SetNextWindowPos({0, 0});
    ImGui::SetNextWindowSize(ImGui::GetIO().DisplaySize);
    // Without padding, coordinates on the ground are those of the display.
    ImGui::PushStyleVar(ImGuiStyleVar_WindowPadding, {0, 0});
    ImGui::Begin("##ground", nullptr,
                 WindowFlags | ImGuiWindowFlags_NoMove | ImGuiWindowFlags_NoBringToFrontOnFocus |
                     ImGuiWindowFlags_NoFocusOnAppearing);
    ImGui::PopStyleVar();
    // Lets IsGround recognise this window, so that places of controls on it are noted for
    // OnGround.
    Pass().mGround = ImGui::GetCurrentWindow()->ID;
    // Grounds of several components share one window by its name; the owner's id keeps their
    // controls apart.
    Pass().BeginRoot(owner.Id(), {0, 0}, ImGui::GetIO().DisplaySize.x);
}

Ground::~Ground() {
    Pass().EndRoot();
    ImGui::End();
}

namespace {

std::string WindowName(int number) {
    // Made from the number alone, so a window stays the same one when its title changes.
    return "##" + ToText(static_cast<std::int64_t>(number));
}

// Closes in reverse order, and does so even when the content throws.
struct OpenWindow {
    ~OpenWindow() {
        Pass().EndRoot();
        ImGui::End();
    }
};

}  // namespace

// Gives back where the window stands. The caller should pass that in next time, or a dragged
// window jumps back once it is let go.
Rect Window(int number, Rect place, const std::string& title, const GuiStyle& style, bool isMovable,
            const std::function<void()>& content) {
    constexpr float Margin = 8;
    const std::string name = WindowName(number);
    const ImGuiContext& context = *ImGui::GetCurrentContext();
    const ImGuiWindow* known = ImGui::FindWindowByName(name.c_str());
    const bool isMoving = known && context.MovingWindow == known;
    // During a drag the library's position wins over the caller's, which would otherwise hold the
    // window in place.
    if (isMoving) {
        place.x = known->Pos.x;
        place.y = known->Pos.y;
    }
    ImGui::SetNextWindowPos({place.x, place.y});
    ImGui::SetNextWindowSize({place.width, place.height});
    ImGui::PushStyleVar(ImGuiStyleVar_WindowPadding, {0, 0});
    // Lets windows get smaller than the library's usual minimum.
    ImGui::PushStyleVar(ImGuiStyleVar_WindowMinSize, {1, 1});
    ImGui::PushStyleVar(ImGuiStyleVar_WindowBorderSize, 0);
    ImGui::Begin(name.c_str(), nullptr, WindowFlags | (isMovable ? 0 : ImGuiWindowFlags_NoMove));
    ImGui::PopStyleVar(3);

    const ImGuiWindow& window = *ImGui::GetCurrentWindow();
    const float top = title.empty() ? Margin : ControlHeight(style);
    // Example: a window 300 wide leaves 284 for its controls, and a title pushes them down by the
    // height of one control.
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

// Does nothing for a number that no window has had yet.
void BringToFront(int window) {
    if (ImGuiWindow* found = ImGui::FindWindowByName(WindowName(window).c_str()))
        ImGui::BringWindowToDisplayFront(found);
}

Rect WindowPlace() {
    const ImRect place = ImGui::GetCurrentWindow()->Rect();
    return {place.Min.x, place.Min.y, place.GetWidth(), place.GetHeight()};
}

Scope::Scope(std::uint32_t id) {
    // Counting starts afresh inside, so an entry that shows more or fewer controls does not shift
    // the ids of the next entry.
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
    // Skip adds a gap of its own, so one is taken off: 5 lines of 24 become 116. Resetting the
    // count makes a second call harmless.
    if (mSkipped > 0) Pass().Skip(static_cast<float>(std::exchange(mSkipped, 0)) * mHeight - ControlPass::Gap);
}

void ReleaseTouch() {
    // Ends a drag that the library has begun.
    ImGui::GetCurrentContext()->MovingWindow = nullptr;
    // Keeps the text field active that the user types into.
    if (!ImGui::GetIO().WantTextInput) ImGui::ClearActiveID();
}

int Edits() {
    // Begin does not reset the count, so compare two readings to learn whether something was
    // edited in between.
    return Pass().edits;
}

void CountEdit() {
    ++Pass().edits;
}

void RememberControls() {
    // Controls drawn before this call are missing from the list of the pass.
    Pass().remembers = true;
}

const std::vector<DrawnControl>& DrawnControls() {
    // Holds what was drawn since the last Begin, which empties it.
    return Pass().drawn;
}

}  // namespace engine::gui
