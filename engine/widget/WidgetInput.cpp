/*
 * Edits UTF-8 text that is shown through a label. Typed text, pastes and deletions all end in
 * Insert, which rebuilds the value around the selection, filters new characters and tells the
 * change handlers. UpdateLabel then hands the visible part to the label and places the caret and
 * selection marks. Byte places come in three kinds: in the value, in the shown text with its
 * stars, and in the label's wrapped text; InShown, ToLabel and FromLabel convert between them.
 * Init must run before the label is written, because it first takes the label's colour and default
 * text.
 */
#include "engine/widget/WidgetInput.h"

#include <algorithm>
#include <cmath>

#include "engine/input/Input.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/run/Clock.h"
#include "engine/text/Characters.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetHooks.h"
#include "engine/widget/WidgetInputMark.h"
#include "engine/widget/WidgetLabel.h"

namespace engine {
namespace {

/// Seconds for which the caret is shown, and then hidden.
constexpr double BlinkTime = 0.5;
// ShowPart keeps this much room free in a clamped line, so that a caret behind the last character
// still fits.
constexpr float CaretWidth = 2;

bool IsDigit(char32_t c) {
    return c >= '0' && c <= '9';
}
bool IsCapital(char32_t c) {
    return c >= 'A' && c <= 'Z';
}
bool IsEnglishLetter(char32_t c) {
    return IsCapital(c) || (c >= 'a' && c <= 'z');
}

// Steps back over continuation bytes (10xxxxxx) to the first byte of a character. In "aé", bytes
// 61 C3 A9, place 3 skips A9 and gives 1.
std::size_t Before(std::string_view text, std::size_t place) {
    if (place == 0) return 0;
    do --place;
    while (place > 0 && (static_cast<unsigned char>(text[place]) & 0xC0) == 0x80);
    return place;
}

std::size_t After(std::string_view text, std::size_t place) {
    return place >= text.size() ? text.size() : place + CharacterAt(text, place).length;
}

}  // namespace

void WidgetInput::Init() {
    // The flag is set before the work, since UpdateLabel does nothing without it. Creation, Set
    // and OnSelect all call Init, and whichever comes first does the work.
    if (std::exchange(mReady, true)) return;
    if (!label) label = GetNode().Get<WidgetLabel>();
    if (!label) return;
    // Must be read before UpdateLabel, which may put activeTextColor in its place.
    mDefaultColor = label->GetColor();
    label->SetEncoding(false);
    // A default text that is already there is kept unless a dictionary id replaces it; with
    // neither, the label's own text becomes the default.
    if (mDefaultText.empty() || mDictionaryId >= 1) InitDictionary();
    mCaret = mSelectionStart = mValue.size();
    UpdateLabel();
}

void WidgetInput::SetDictionaryId(int id) {
    if (id == mDictionaryId) return;
    mDictionaryId = id;
    InitDictionary();
}

void WidgetInput::InitDictionary() {
    if (!label) return;
    if (mDictionaryId < 1) {
        mDefaultText = label->Text();
        return;
    }
    const auto& localText = WidgetHooks::Current().localText;
    // The text goes into the default text, so no label node is passed. Without a hook or an entry
    // the default stays as it was.
    const auto text = localText ? localText(mDictionaryId, nullptr) : std::nullopt;
    if (text) SetDefaultText(*text);
}

void WidgetInput::SetDefaultText(std::string text) {
    mDefaultText = std::move(text);
    UpdateLabel();
}

// Replaces the whole value without validation or character limit. An equal value moves no caret
// and tells nobody.
void WidgetInput::Set(std::string value, bool notify) {
    Init();
    if (value == mValue) return;
    mValue = std::move(value);
    mCaret = mSelectionStart = mValue.size();
    UpdateLabel();
    if (notify) Tell(onChange);
}

void WidgetInput::OnEdited() {
    // The value may have been edited directly and be shorter now, so the old places could lie past
    // its end.
    mCaret = mSelectionStart = mValue.size();
    UpdateLabel();
}

void WidgetInput::Tell(WidgetEventDelegate::List& handlers) {
    // The former input is put back afterwards, so a handler that changes a second input still
    // finds the first in `current` when it goes on.
    const Ref<WidgetInput> before = std::exchange(current, Ref<WidgetInput>(this));
    const engine::Value arguments[] = {mValue};
    WidgetEventDelegate::Execute(handlers, arguments);
    current = before;
}

void WidgetInput::Submit() {
    Tell(onSubmit);
}

bool WidgetInput::isSelected() const {
    return WidgetCamera::SelectedObject() == GetNode();
}

void WidgetInput::SetIsSelected(bool selected) {
    // Compared first, so that deselecting a field that is not selected does not take the selection
    // from another one.
    if (selected != isSelected()) WidgetCamera::SetSelectedObject(selected ? Ref<Node>(GetNode()) : Ref<Node>());
}

void WidgetInput::OnDisable() {
    if (!isSelected()) return;
    SetIsSelected(false);
    // Disabled components hear of no events.
    if (!Enabled()) OnSelect(false);
}

void WidgetInput::OnSelect(bool selected) {
    Init();
    Input::Current().SetTextInput(selected);
    // Restarts the blinking with the caret shown.
    mLastCaretMove = Time().Real();
    UpdateLabel();
    if (selected) return;
    const engine::Value arguments[] = {mValue};
    WidgetEventDelegate::Execute(onEndEdit, arguments);
}

// Validation.

bool WidgetInput::CheckNameBox(char32_t character) {
    // Without a hook no further characters are allowed.
    const auto& check = WidgetHooks::Current().checkNameBox;
    return check && check(character);
}

char32_t WidgetInput::Validate(std::string_view before, std::string_view after, char32_t character) {
    // Fonts of pictures lack most characters.
    if (label && label->GetFont()->FixedSize() > 0 && label->GetFont()->Advance(character, label->GetFontStyle()) <= 0)
        return 0;
    if (validation == Validation::Nothing || !Enabled()) return character;
    const char32_t accepted = ValidateKind(before, after, character);
    // Insert validates character by character, so one paste can call this several times.
    if (accepted == 0 && tipCallback) tipCallback();
    return accepted;
}

// The text before the caret includes what the same Insert has already accepted, so the rules hold
// within a paste too: "1.2.3" pasted into an empty Float field becomes "1.23", as the second point
// finds the first.
char32_t WidgetInput::ValidateKind(std::string_view before, std::string_view after, char32_t character) {
    const auto when = [character](bool accepted) { return accepted ? character : 0; };
    // An empty start counts as a blank, so a name cannot begin with a blank, hyphen or apostrophe.
    const char last = before.empty() ? ' ' : before.back();
    switch (validation) {
        case Validation::Integer:
            return when(IsDigit(character) || (character == '-' && before.empty()));
        case Validation::Float:
            return when(IsDigit(character) || (character == '-' && before.empty()) ||
                        (character == '.' && before.find('.') == std::string_view::npos &&
                         after.find('.') == std::string_view::npos));
        case Validation::Alphanumeric:
            return when(IsDigit(character) || IsEnglishLetter(character));
        case Validation::Username:
            // 'Q' is 16 after 'A', which gives 'q'.
            if (IsCapital(character)) return character - 'A' + 'a';
            return when(IsDigit(character) || IsEnglishLetter(character));
        case Validation::Name:
            if (character == ' ' || character == '-' || character == '\'')
                return when(last != ' ' && last != '-' && last != '\'');
            return when(IsLetter(character));
        case Validation::Filename: {
            constexpr std::u32string_view refused = U":/\\<>|*?\"";
            // Insert drops control characters itself, except the line break of a multi-line field,
            // which is refused here.
            return when(character >= ' ' && refused.find(character) == std::u32string_view::npos);
        }
        case Validation::PlayerName:
            return when(IsDigit(character) || IsEnglishLetter(character) || character == U'\u00B7' ||
                        character == U'\u30FB' || CheckNameBox(character));
        default:
            return character;
    }
}

// Writing.

void WidgetInput::Insert(const std::string& text) {
    // The caret may stand at either end of the selection, so the ends are sorted. Leaving out the
    // bytes between them is what replaces the selection.
    const std::size_t from = std::min(mCaret, mSelectionStart), to = std::max(mCaret, mSelectionStart);
    std::string before = mValue.substr(0, from);
    const std::string after = mValue.substr(to);
    std::size_t count = CountCharacters(before) + CountCharacters(after);
    // Takes characters until the limit, which counts characters and not bytes. With a limit of 5
    // and "bc" selected in "abcd", the count starts at 2; inserting "xyzw" takes x, y and z and
    // gives "axyzd".
    for (std::size_t i = 0; i < text.size();) {
        const auto [character, length] = CharacterAt(text, i);
        i += length;
        if (characterLimit > 0 && count >= std::size_t(characterLimit)) break;
        if (character < ' ' && !(character == '\n' && multiLine)) continue;
        const char32_t accepted = Validate(before, after, character);
        if (accepted == 0) continue;
        AppendCharacter(before, accepted);
        ++count;
    }
    // Writing the same text over itself moves the caret but is not told as a change.
    const bool isOther = before + after != mValue;
    mValue = before + after;
    mCaret = mSelectionStart = before.size();
    mLastCaretMove = Time().Real();
    UpdateLabel();
    // Comes last, when value, caret and label agree, because a handler may change the value again.
    if (isOther) Tell(onChange);
}

// Without a selection, one character is selected first and then replaced by nothing: in "aé" with
// the caret at 3, backspace selects from 1 and leaves "a". At either end of the text the places
// stay equal and nothing happens.
void WidgetInput::Erase(bool backwards) {
    if (mCaret == mSelectionStart) mSelectionStart = backwards ? Before(mValue, mCaret) : After(mValue, mCaret);
    if (mCaret != mSelectionStart) Insert("");
}

// Leaving mSelectionStart alone is what extends a selection. The place must lie between characters
// within the value, as it is not checked here.
void WidgetInput::MoveCaret(std::size_t place, bool select) {
    mCaret = place;
    if (!select) mSelectionStart = place;
    mLastCaretMove = Time().Real();
    UpdateLabel();
}

// The end becomes the caret and may lie before the start. Both are cut to the value's size but not
// moved to the edge of a character.
void WidgetInput::Select(std::size_t start, std::size_t end) {
    mSelectionStart = std::min(start, mValue.size());
    MoveCaret(std::min(end, mValue.size()), true);
}

void WidgetInput::OnFrame() {
    // Needed each frame because the blinking depends on the time.
    if (isSelected()) PlaceMarks();
}

void WidgetInput::HandleKeys() {
    const auto events = Input::Current().Events();
    for (const InputEvent& event : events) {
        const Ref<Node> selected = WidgetCamera::SelectedObject();
        const auto input = selected ? selected->Get<WidgetInput>() : nullptr;
        if (input && input->IsRunning()) Guarded(*input, [&] { input->Handle(event); });
    }
}

void WidgetInput::Handle(const InputEvent& event) {
    // Characters to write come as text events. Key events serve editing and shortcuts only, so a
    // plain letter key does nothing below.
    if (event.kind == InputEvent::Kind::Text) Insert(event.text);
    if (event.kind != InputEvent::Kind::KeyDown && event.kind != InputEvent::Kind::KeyRepeat) return;
    switch (event.key) {
        case Key::Backspace:
            return Erase(true);
        case Key::Delete:
            return Erase(false);
        case Key::Left:
            return MoveCaret(Before(mValue, mCaret), event.withShift);
        case Key::Right:
            return MoveCaret(After(mValue, mCaret), event.withShift);
        case Key::Home:
            return MoveCaret(0, event.withShift);
        case Key::End:
            return MoveCaret(mValue.size(), event.withShift);
        case Key::Return:
            // The line break goes through Insert, so validation and the limit apply to it as well.
            return multiLine ? Insert("\n") : Submit();
        case Key::Escape:
            return SetIsSelected(false);
        default:
            // HandleShortcut relies on letter keys having the code of the small letter.
            if (event.withControl) HandleShortcut(static_cast<char>(event.key));
    }
}

void WidgetInput::HandleShortcut(char letter) {
    const std::size_t from = std::min(mCaret, mSelectionStart), to = std::max(mCaret, mSelectionStart);
    Device& device = ThisDevice();
    if (letter == 'a') Select(0, mValue.size());
    // Pasted text meets the same validation and limit as typed text.
    if (letter == 'v') Insert(device.clipboard());
    // Nobody reads a password by copying it.
    if ((letter != 'c' && letter != 'x') || from == to || inputType == InputType::Password) return;
    device.setClipboard(mValue.substr(from, to - from));
    if (letter == 'x') Insert("");
}

void WidgetInput::OnPress(bool pressed) {
    if (!pressed) return;
    // The player may have put the keyboard away meanwhile.
    if (isSelected()) Input::Current().SetTextInput(true);
    // The press also selects the field; its caret is placed either way.
    MoveCaret(PlaceUnderFinger(), false);
}

void WidgetInput::OnDrag(glm::vec2) {
    // Only the caret follows the finger, so the selection starts where the press put it.
    MoveCaret(PlaceUnderFinger(), true);
}

// Showing.

std::string WidgetInput::ShownValue() const {
    // One star of one byte stands for each character, so a place among the stars is a count of
    // characters.
    return inputType == InputType::Password ? std::string(CountCharacters(mValue), '*') : mValue;
}

std::size_t WidgetInput::InShown(std::size_t place) const {
    // In the password "aéb", place 3 follows two characters and becomes 2.
    return inputType == InputType::Password ? CountCharacters(std::string_view(mValue).substr(0, place)) : place;
}

// Walks through the shown value and the label's text side by side, from the first visible byte,
// until the place is reached. For "ab cd" wrapped to "ab\ncd", place 4 passes "ab", skips the
// blank, then the added break, then matches "c" and gives 4. The label must not be null.
std::size_t WidgetInput::ToLabel(std::size_t place) const {
    place = InShown(place);
    const std::string shown = ShownValue();
    const std::string& laid = label->ProcessedText();
    std::size_t source = mDrawStart, target = 0;
    if (place <= source) return 0;
    // Line breaks were added, or took the place of blanks.
    while (source < place && target < laid.size()) {
        if (laid[target] == shown[source]) {
            ++source, ++target;
        } else if (laid[target] == '\n' && shown[source] != ' ') {
            ++target;
        } else {
            ++source;
        }
    }
    return target;
}

// Tries each character's start and keeps the last one whose place in the label is not beyond the
// given one. In "ab cd" wrapped to "ab\ncd", both 2 and 3 lie at 2 in the label, so 3 is returned.
// Each try walks the text anew, so the cost grows with the square of its length.
std::size_t WidgetInput::FromLabel(std::size_t place) const {
    std::size_t found = 0;
    for (std::size_t at = 0;; at = After(mValue, at)) {
        if (ToLabel(at) > place) break;
        found = at;
        if (at >= mValue.size()) break;
    }
    return found;
}

std::size_t WidgetInput::PlaceUnderFinger() const {
    const Ref<Camera> camera = WidgetCamera::CurrentCamera();
    if (!label || !camera || mValue.empty()) return 0;
    const Node& node = label->GetNode();
    // A touch has no depth, so the label's own is used to find the point at the label's distance
    // from the camera.
    const float depth = camera->WorldToScreen(node.Position()).z;
    const glm::vec2 point =
        glm::vec2(node.ToLocal(camera->ScreenToWorld(glm::vec3(WidgetCamera::CurrentTouch().position, depth))));
    const glm::vec2 place = point - label->TextOrigin();
    // Must come before LineHeight is read, because Layout sets the shared text settings to those
    // of this label.
    const TextLayout& layout = label->Layout();
    const int line =
        std::clamp(int(-place.y / float(WidgetText::settings.LineHeight())), 0, int(layout.lineWidths.size()) - 1);
    std::size_t found = label->ProcessedText().size();
    // Finds the first character in the line whose middle is not left of the finger. For one at x
    // 10 with an advance of 8 the middle is 14: 13 puts the caret before it, 15 goes on. A line
    // break ends the search, so the caret stays in its line.
    for (const PlacedCharacter& character : layout.characters) {
        if (character.line < line) continue;
        if (character.line == line && character.code != '\n' && place.x > character.x + character.advance * 0.5f)
            continue;
        found = character.index;
        break;
    }
    return FromLabel(found);
}

void WidgetInput::UpdateLabel() {
    // Before its start the label still holds the default text.
    if (!label || !mReady) return;
    const bool isActive = isSelected();
    // A selected field shows its empty value rather than the default text.
    if (mValue.empty() && !isActive) {
        mDrawStart = 0;
        label->SetColor(mDefaultColor);
        label->SetText(mDefaultText);
    } else {
        label->SetColor(activeTextColor);
        ShowPart(ShownValue());
    }
    // Made at the first selection, the highlight one depth step below the label and the caret one
    // above.
    if (isActive && !mHighlight) {
        mHighlight = MakeMark("Input Highlight", -1);
        mCaretMark = MakeMark("Input Caret", 1);
    }
    // Follows the change of text, since the marks are measured on what the label now holds.
    PlaceMarks();
}

void WidgetInput::ShowPart(std::string shown) {
    mDrawStart = std::min(mDrawStart, shown.size());
    if (multiLine || label->GetOverflow() != WidgetLabel::Overflow::ClampContent) {
        mDrawStart = 0;
        label->SetText(shown);
        return;
    }
    const std::size_t caret = InShown(mCaret);
    const float width = float(label->Width());
    // Loads the label's settings and then lifts the width limit, so that the whole line is
    // measured without wrapping.
    label->UpdateTextSettings();
    WidgetText::settings.regionWidth = TextSettings::Endless;
    const auto places = WidgetText::Lay(shown).characters;
    // The left edge of the first character at or after a byte, or the right end of the line when
    // there is none.
    const auto leftOf = [&](std::size_t index) {
        for (const PlacedCharacter& place : places)
            if (place.index >= index) return place.x;
        return places.empty() ? 0 : places.back().x + places.back().advance;
    };
    // The caret stays in sight, and no room is wasted at the end.
    const float room = width - CaretWidth, end = leftOf(shown.size());
    // With a width of 52, room is 50. Eight characters of 10 with the caret at the end need a
    // start of 3, since 80 - 30 fits. Cut down to four, the line fits whole, and the start goes
    // back to 0.
    mDrawStart = std::min(mDrawStart, caret);
    while (mDrawStart < caret && leftOf(caret) - leftOf(mDrawStart) > room) mDrawStart = After(shown, mDrawStart);
    while (mDrawStart > 0 && end - leftOf(Before(shown, mDrawStart)) <= room) mDrawStart = Before(shown, mDrawStart);
    // Characters that would pass the label's right edge are left out one by one.
    std::size_t last = shown.size();
    while (last > mDrawStart && leftOf(last) - leftOf(mDrawStart) > width) last = Before(shown, last);
    label->SetText(shown.substr(mDrawStart, last - mDrawStart));
}

Ref<WidgetInputMark> WidgetInput::MakeMark(const char* name, int depthStep) {
    const Ref<Node> node = NewNode(name, label->GetNode());
    // With no offset, scale or turn against the label, areas in the label's coordinates can be
    // used as they are.
    node->SetLocalPosition(glm::vec3(0));
    node->SetLocalScale(glm::vec3(1));
    node->SetLocalRotation({1, 0, 0, 0});
    node->SetLayer(label->GetNode().Layer());
    const Ref<WidgetInputMark> mark = node->Add<WidgetInputMark>();
    mark->SetDepth(label->Depth() + depthStep);
    if (blend) blend->AddWid(mark);
    return mark;
}

void WidgetInput::PlaceMarks() {
    if (!mCaretMark || !mHighlight) return;
    if (!isSelected()) {
        mCaretMark->Show({});
        mHighlight->Show({});
        return;
    }
    const std::size_t caret = ToLabel(mCaret);
    const std::size_t from = ToLabel(std::min(mCaret, mSelectionStart)),
                      to = ToLabel(std::max(mCaret, mSelectionStart));
    // Comes before the settings are read, as in PlaceUnderFinger.
    const TextLayout& layout = label->Layout();
    const float lineHeight = float(WidgetText::settings.LineHeight()), height = float(WidgetText::settings.fontSize);
    const glm::vec2 origin = label->TextOrigin();
    const auto areaAt = [&](float x, int line, float width) {
        return Rect{origin.x + x, origin.y - float(line) * lineHeight - height, width, height};
    };
    const auto lineStart = [&](int line) {
        return areaAt(layout.lineStarts[static_cast<std::size_t>(line)], line, CaretWidth);
    };
    // Stays so when no character precedes the caret, as in an empty text.
    Rect caretArea = lineStart(0);
    std::vector<Rect> selection;
    // The last character before the caret decides its place: at that character's right edge, or at
    // the start of the next line after a break. The selection gets one area per character, so it
    // needs no joining across lines.
    for (const PlacedCharacter& place : layout.characters) {
        if (place.index < caret)
            caretArea = place.code == '\n' ? lineStart(place.line + 1)
                                           : areaAt(place.x + place.advance, place.line, CaretWidth);
        if (place.index >= from && place.index < to) selection.push_back(areaAt(place.x, place.line, place.advance));
    }
    // The period is one second: 1.3 seconds after the last move the remainder is 0.3 and the caret
    // shows, at 1.7 it is hidden.
    const bool isSeen = std::fmod(Time().Real() - mLastCaretMove, 2 * BlinkTime) < BlinkTime;
    mCaretMark->SetColor(caretColor);
    mCaretMark->Show(isSeen ? std::vector{caretArea} : std::vector<Rect>{});
    mHighlight->SetColor(selectionColor);
    mHighlight->Show(std::move(selection));
}

void WidgetInput::DescribeProperties(PropertyList<WidgetInput>& list) {
    // Both names lead to the same value, and setting either tells onChange.
    for (const char* name : {"value", "text"})
        list.Add<&WidgetInput::Value, &WidgetInput::SetValue>(name).isSecretOf = [](const void* input) {
            return static_cast<const WidgetInput*>(input)->inputType == InputType::Password;
        };
    list.Add<&WidgetInput::DefaultText, &WidgetInput::SetDefaultText>("defaultText");
    list.Add<&WidgetInput::DictionaryId, &WidgetInput::SetDictionaryId>("DictionaryId");
    // The value may be a password.
    list.Hide<&WidgetInput::mValue>();
}

}  // namespace engine
