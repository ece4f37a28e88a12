#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/gui/GuiStyle.h"

namespace engine {
class Component;
}

/// Controls for the GUI pass of a component: each is called with what it shows, and gives back what the player made of
/// it. Controls stand in rows and columns, or where their rectangle says. Points count from the top left of the window.
///
///     void Counter::OnGui() {
///         const gui::Ground ground(*this);
///         const gui::Row row;
///         gui::Label("Count : " + std::to_string(mCount));
///         if (gui::Button("More")) ++mCount;
///     }
namespace engine::gui {

/// Where a control goes.
struct Place {
    /// Exactly this wide. Without it, labels are as wide as their text; the others share what is left of the row.
    float width = 0;
    /// Cuts its text down to this where the row is too narrow.
    float minWidth = 0;
    float maxWidth = 0;
    float height = 0;
    /// Instead of the next place of the row or column.
    std::optional<Rect> at;
};

GuiSkin& Skin();
/// Null brings back the GUI's own skin.
void SetSkin(std::shared_ptr<GuiSkin> skin);

// Controls.

void Label(const std::string& text, const Place& place = {}, const GuiStyle& style = Skin().label);
void Box(const std::string& text, const Place& place = {}, const GuiStyle& style = Skin().box);
/// True in the pass in which it is let go.
bool Button(const std::string& text, const Place& place = {}, const GuiStyle& style = Skin().button);
/// Gives back whether it is on now.
bool Toggle(bool isOn, const std::string& text, const Place& place = {}, const GuiStyle& style = Skin().toggle);
/// Gives back the text with what was typed in this pass. It shows what it is given: what the caller does not keep is
/// gone in the next pass.
std::string TextField(const std::string& text, const Place& place = {}, const GuiStyle& style = Skin().textField);
std::string TextArea(const std::string& text, const Place& place = {}, const GuiStyle& style = Skin().textArea);
/// Draws nothing. Says where a finger is that went down there, from the top left of the place; it may have left it
/// since.
std::optional<glm::vec2> Pad(Rect place);
/// A column of texts, one of which is chosen; gives back the choice.
int Choices(int chosen, const std::vector<std::string>& texts, const GuiStyle& style);

void Space(float pixels);
/// Takes what is left of the row.
void FlexibleSpace();
/// Keeps a place free and says where it is.
Rect Reserve(const Place& place, const GuiStyle& style = Skin().label);

// Pictures.

void Fill(Rect place, Color color);
/// Stretches `part` of a texture, in its own coordinates, which count from the bottom left.
void Draw(Rect place, const std::shared_ptr<Texture>& texture, Rect part = {0, 0, 1, 1});

// Rows, columns, and what else holds controls. Whatever is thrown inside, they end in order.

/// Puts its controls side by side.
class Row {
public:
    explicit Row(const Place& place = {});
    ~Row();
    Row(const Row&) = delete;
    /// Ends the row. Controls that follow stand below it; opening it again begins a new row.
    void Close();
    void Open();

private:
    bool mIsOpen = false;
};

/// Puts its controls below each other, on the ground of the style.
class Column {
public:
    explicit Column(const Place& place = {}, const GuiStyle* style = nullptr);
    ~Column();
    Column(const Column&) = delete;

private:
    float mPadding;
    /// The first corner of its ground among the drawn vertices; -1 without one.
    int mCorners = -1;
};

/// Holds more than fits. Moves `position` when the player scrolls, and follows it when the caller does; beyond the end
/// it is the end. Without a height, it takes what is left of the window.
class ScrollView {
public:
    explicit ScrollView(glm::vec2& position, const Place& place = {}, std::optional<glm::vec2> contentSize = {},
                        const GuiStyle& bar = Skin().verticalScrollbar,
                        const GuiStyle& thumb = Skin().verticalScrollbarThumb);
    ~ScrollView();
    ScrollView(const ScrollView&) = delete;

private:
    glm::vec2& mPosition;
    unsigned mId = 0;
};

/// The whole screen, behind all windows. Only its controls keep touches from the game.
class Ground {
public:
    explicit Ground(const Component& owner);
    ~Ground();
    Ground(const Ground&) = delete;
};

/// Gives back its rectangle, which changes when the player drags the window. Its number must be its own.
Rect Window(int number, Rect place, const std::string& title, const GuiStyle& style, bool isMovable,
            const std::function<void()>& content);
/// Puts a window above all others, without giving it the keyboard.
void BringToFront(int window);
/// The place of the current window on the screen.
Rect WindowPlace();

/// Many lines of one height, of which only those in sight are drawn:
///
///     gui::Lines lines(gui::ControlHeight(style));
///     for (const Sailor& sailor : crew)
///         if (!lines.Skips()) gui::Button(sailor.name, {}, style);
class Lines {
public:
    explicit Lines(float height);
    ~Lines() { KeepSkipped(); }
    Lines(const Lines&) = delete;
    /// True when the next one is out of sight.
    bool Skips() {
        const bool isSeen = mLine >= mFirst && mLine < mEnd;
        ++mLine;
        if (isSeen && mSkipped > 0) KeepSkipped();
        mSkipped += !isSeen;
        return !isSeen;
    }

private:
    void KeepSkipped();

    float mHeight;
    int mLine = 0;
    /// The lines in sight, from the first up to the second.
    int mFirst, mEnd;
    /// Lines out of sight since the last one that was drawn.
    int mSkipped = 0;
};

/// For a single line among others: true when it is out of sight, and need not be drawn.
inline bool SkipsLine(float height) {
    return Lines(height).Skips();
}

/// Controls are known by their number in the innermost scope: what can come and go before others has one of its own,
/// whose id is like no other's there.
class Scope {
public:
    explicit Scope(std::uint32_t id);
    ~Scope();
    Scope(const Scope&) = delete;
};

/// The height of a line of text.
float LineHeight(const GuiStyle& style);
/// The height of a control that shows one line.
float ControlHeight(const GuiStyle& style);

// The keyboard, and the finger.

/// Gives the keyboard to the next text field.
void FocusNextField();
/// The text in the next text field, if that has the keyboard.
std::optional<std::string> TypedText();
/// Puts the cursor behind so many characters of the text field that has the keyboard.
void SetCursor(int position);
/// Takes the keyboard from its text field; what was typed in this pass is lost.
void ReleaseKeyboard();
/// The value under a held finger stays as it is until the finger goes down anew.
void ReleaseTouch();

// Controls that change a value.

/// Grows whenever a control gives back something else than it was given, and when a button is pressed.
int Edits();
/// Counts an edit that no control made.
void CountEdit();

// For tests, which touch controls as a player does.

struct DrawnControl {
    std::string text;
    /// On the screen.
    Rect place;
};
/// From now on, `DrawnControls` has those of the last pass, in the order in which they were drawn.
void RememberControls();
const std::vector<DrawnControl>& DrawnControls();

}  // namespace engine::gui
