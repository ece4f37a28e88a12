#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/widget/WidgetEventDelegate.h"

namespace engine {

class WidgetLabel;
class WidgetScrollView;

/// Shows the text of the label on its node character by character. While disabled it pauses.
class WidgetTypewriterEffect : public Component {
public:
    static constexpr std::string_view symbolStart = "[d]";
    static constexpr std::string_view symbolEnd = "[d]";

    int charsPerSecond = 20;
    /// Seconds until a new character is opaque.
    float fadeInTime = 0;
    /// Seconds more after the end of a sentence or of a line.
    float delayOnPeriod = 0;
    float delayOnNewLine = 0;
    /// Follows the text as it grows.
    Ref<WidgetScrollView> scrollView;
    /// The label is as large as the whole text from the start.
    bool keepFullDimensions = false;
    WidgetEventDelegate::List onFinished;

    /// Types the present text of the label from the next frame on.
    void ResetToBeginning();
    /// Shows all that is left.
    void Finish();
    bool isActive() const { return mActive; }
    /// Takes the pauses [d]SECONDS[d] out of a text and remembers where they were.
    void OperationSymbol(std::string& text);

protected:
    void OnEnable() override;
    void OnDisable() override { mView = false; }
    void OnFrame() override;

private:
    struct FadeEntry {
        std::size_t index;
        std::size_t length;
        float alpha;
    };

    void Begin();
    void Reveal();
    /// Where the next character stands, behind the markup at a byte.
    std::size_t SkipSymbols(std::size_t offset) const;
    /// How long the next character from a byte on is held up by the text itself.
    double PauseBefore(std::size_t offset) const;
    /// How long the character that was just revealed holds up the next one.
    double DelayAfter(char32_t character) const;
    void Fade();
    std::string ShownText() const;
    void End();
    void FollowText();

    Ref<WidgetLabel> mLabel;
    /// The text of the label before the run, with its pauses.
    std::string mGivenText;
    std::string mFullText;
    /// How many bytes are revealed.
    std::size_t mCurrentOffset = 0;
    double mNextChar = 0;
    std::vector<FadeEntry> mFade;
    /// Seconds that the typewriter waits longer before the character at a byte.
    std::map<std::size_t, float> symbolValueDic;
    bool mReset = true;
    bool mActive = false;
    bool mView = false;

    BOOST_DESCRIBE_CLASS(WidgetTypewriterEffect, (Component),
                         (charsPerSecond, fadeInTime, delayOnPeriod, delayOnNewLine, scrollView, keepFullDimensions,
                          onFinished, ResetToBeginning, Finish),
                         (), ())
};

}  // namespace engine
