#pragma once

#include <functional>
#include <string>

#include "engine/object/Component.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetEventDelegate.h"
#include "engine/widget/WidgetEvents.h"

namespace engine {

class UIWidgetBlend;
class WidgetInputMark;
class WidgetLabel;
struct InputEvent;

/// Lets the player write the text of a label. Places in the text are counted in bytes of UTF-8.
class WidgetInput : public Component, public WidgetEvents {
public:
    /// The characters that may be typed.
    enum class Validation {
        Nothing,       ///< all
        Integer,       ///< digits, and a minus at the start
        Float,         ///< the same with one point
        Alphanumeric,  ///< letters and digits of English
        Username,      ///< the same in lower case; capitals become small
        Name,          ///< letters of any script, and single blanks, hyphens and apostrophes between them
        Filename,      ///< all but control characters and :/\<>|*?"
        PlayerName,  ///< letters and digits of English, the dots between foreign names, and what the application allows
        ChatBox      ///< all that the font has
    };
    enum class InputType { Standard, Password };
    BOOST_DESCRIBE_NESTED_ENUM(Validation, Nothing, Integer, Float, Alphanumeric, Username, Name, Filename, PlayerName,
                               ChatBox)
    BOOST_DESCRIBE_NESTED_ENUM(InputType, Standard, Password)

    /// The input whose change is being told.
    static inline Ref<WidgetInput> current;

    /// Null: the label of the same node.
    Ref<WidgetLabel> label;
    InputType inputType = InputType::Standard;
    Validation validation = Validation::Nothing;
    /// 0 for any number.
    int characterLimit = 0;
    /// The return key writes a line break instead of submitting.
    bool multiLine = false;
    Color activeTextColor{1, 1, 1, 1};
    Color caretColor{1, 1, 1, 0.8f};
    Color selectionColor{1, 0.87f, 0.55f, 0.5f};
    // All are called with the text.
    WidgetEventDelegate::List onSubmit;
    WidgetEventDelegate::List onChange;
    WidgetEventDelegate::List onEndEdit;
    /// A typed character was refused.
    std::function<void()> tipCallback;
    /// The warp that bends the caret and the selection too.
    Ref<UIWidgetBlend> blend;

    const std::string& Value() const { return mValue; }
    void SetValue(const std::string& value) { Set(value, true); }
    void Set(std::string value, bool notify);
    const std::string& DefaultText() const { return mDefaultText; }
    /// Shown while nothing is written.
    void SetDefaultText(std::string text);
    bool isSelected() const;
    void SetIsSelected(bool selected);
    int DictionaryId() const { return mDictionaryId; }
    void SetDictionaryId(int id);
    void InitDictionary();

    void UpdateLabel();
    void Submit();
    /// Writes at the caret, over what is selected.
    void Insert(const std::string& text);
    std::size_t Caret() const { return mCaret; }
    void Select(std::size_t start, std::size_t end);
    bool CheckNameBox(char32_t character);
    /// Hands each key of this frame to whoever has the keyboard then: one may give it to the next field.
    static void HandleKeys();

    void OnPress(bool pressed) override;
    void OnDrag(glm::vec2 delta) override;
    void OnSelect(bool selected) override;

    static void DescribeProperties(PropertyList<WidgetInput>& list);

protected:
    void OnCreate() override { Init(); }
    void OnEdited() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void Init();
    /// Returns the character to insert, possibly another one; 0 when it is refused.
    char32_t Validate(std::string_view before, std::string_view after, char32_t character);
    char32_t ValidateKind(std::string_view before, std::string_view after, char32_t character);
    void Handle(const InputEvent& event);
    /// With the control key: selects all, copies, cuts and pastes.
    void HandleShortcut(char letter);
    void Erase(bool backwards);
    void MoveCaret(std::size_t place, bool select);
    /// Calls the handlers with the text.
    void Tell(WidgetEventDelegate::List& handlers);
    /// The value as it is shown: with stars for a password.
    std::string ShownValue() const;
    /// Where a byte of the value is in the shown value.
    std::size_t InShown(std::size_t place) const;
    /// Shows the part around the caret where a line is longer than the label.
    void ShowPart(std::string shown);
    /// Where a byte of the value is in the text of the label, and the other way round.
    std::size_t ToLabel(std::size_t place) const;
    std::size_t FromLabel(std::size_t place) const;
    std::size_t PlaceUnderFinger() const;
    void PlaceMarks();
    Ref<WidgetInputMark> MakeMark(const char* name, int depthStep);

    std::string mValue;
    std::string mDefaultText;
    int mDictionaryId = -2;
    Color mDefaultColor;
    bool mReady = false;
    std::size_t mCaret = 0;
    /// Equal to the caret when nothing is selected.
    std::size_t mSelectionStart = 0;
    /// The first byte that is shown of a long line.
    std::size_t mDrawStart = 0;
    double mLastCaretMove = 0;
    Ref<WidgetInputMark> mCaretMark;
    Ref<WidgetInputMark> mHighlight;

    BOOST_DESCRIBE_CLASS(WidgetInput, (Component),
                         (label, inputType, validation, characterLimit, multiLine, activeTextColor, caretColor,
                          selectionColor, onSubmit, onChange, onEndEdit, Submit),
                         (), (mValue, mDefaultText, mDictionaryId))
};

}  // namespace engine
