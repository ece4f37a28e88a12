/*
 * Reveals the text of a label over real time, with pauses written into the text and an optional
 * fade of new characters. Resetting or enabling arms a run, and the next frame begins it: the
 * label's text is taken, its pauses are cut out, and later frames reveal, fade and write back what
 * is shown. Offsets are bytes into the text without pauses, shared by the reveal, the pauses and
 * the fades. When everything is revealed and opaque, the run ends and the listeners are called.
 */
#include "engine/widget/WidgetTypewriterEffect.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"
#include "engine/text/Characters.h"
#include "engine/text/Markup.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetScrollView.h"

namespace engine {

void WidgetTypewriterEffect::OnEnable() {
    mView = true;
    // A run that has ended is not repeated, one that has not begun begins.
    if (mReset) mActive = true;
    // Real time went on while the component was disabled. Without this, Reveal would catch up and
    // show a whole run of characters at once.
    mNextChar = Time().Real();
}

void WidgetTypewriterEffect::ResetToBeginning() {
    // A run that is cut off leaves only a part of its text.
    if (mActive && !mReset && mLabel && mLabel->Text() == ShownText()) mLabel->SetText(mGivenText);
    mCurrentOffset = 0;
    mReset = mActive = true;
    mFade.clear();
    mLabel = GetNode().Get<WidgetLabel>();
    // The label stays hidden until Begin, or its raw text with the pauses in it could be seen
    // first.
    if (mLabel)
        mLabel->SetEnabled(false);
    else
        LogError(GetNode().Path() + "-->Label is NULL ");
    FollowText();
}

// Keys are offsets in the shortened text. "Hi[d]0.5[d] you" becomes "Hi you" with 0.5 seconds at
// byte 2.
void WidgetTypewriterEffect::OperationSymbol(std::string& text) {
    symbolValueDic.clear();
    std::string copy;
    for (std::size_t index = 0; index < text.size();) {
        if (text.compare(index, symbolStart.size(), symbolStart) != 0) {
            copy += text[index++];
            continue;
        }
        index += symbolStart.size();
        const std::size_t end = std::min(text.find('[', index), text.size());
        const std::string number = text.substr(index, end - index);
        if (const auto seconds = ParseReal(number))
            symbolValueDic[copy.size()] = float(*seconds);
        else
            LogError("ERROR symbol " + number);
        index = end;
        if (end == text.size())
            LogError("ERROR !!! symbolEnd == null");
        else if (text.compare(end, symbolEnd.size(), symbolEnd) == 0)
            index += symbolEnd.size();
    }
    text = std::move(copy);
}

void WidgetTypewriterEffect::Begin() {
    mReset = false;
    mCurrentOffset = 0;
    mFade.clear();
    mLabel = GetNode().Get<WidgetLabel>();
    if (!mLabel) return;
    mLabel->SetEnabled(true);
    mGivenText = mLabel->Text();
    mFullText = mLabel->ProcessedText();
    OperationSymbol(mFullText);
    mNextChar = Time().Real() + PauseBefore(0);
    FollowText();
}

void WidgetTypewriterEffect::OnFrame() {
    if (!mActive) return;
    const bool isFirst = mReset;
    if (isFirst) Begin();
    if (!mLabel) return;
    const std::size_t before = mCurrentOffset;
    Reveal();
    // Asked before Fade, which drops the entries that are done: the text must be written once more
    // to lose their opacity tags.
    const bool hadFades = !mFade.empty();
    Fade();
    if (isFirst || mCurrentOffset != before || hadFades) {
        mLabel->SetText(ShownText());
        FollowText();
    }
    if (mCurrentOffset >= mFullText.size() && mFade.empty()) End();
}

void WidgetTypewriterEffect::Reveal() {
    const double now = Time().Real();
    while (mCurrentOffset < mFullText.size() && mNextChar <= now) {
        const std::size_t place = SkipSymbols(mCurrentOffset);
        mCurrentOffset = place;
        if (place == mFullText.size()) break;
        const auto [character, length] = CharacterAt(mFullText, place);
        mCurrentOffset += length;
        // Counts on from the planned time, not from now, so slow frames lose nothing. At 20
        // characters a second, with 10.0 planned and 10.12 reached, three characters appear and
        // the next is due at 10.15.
        mNextChar += DelayAfter(character) + PauseBefore(mCurrentOffset);
        if (fadeInTime > 0) mFade.push_back({place, length, 0});
    }
}

std::size_t WidgetTypewriterEffect::SkipSymbols(std::size_t offset) const {
    while (offset < mFullText.size()) {
        const Symbol symbol = SymbolAt(mFullText, offset);
        if (symbol.kind == Symbol::Kind::None) break;
        offset += symbol.length;
    }
    return offset;
}

double WidgetTypewriterEffect::PauseBefore(std::size_t offset) const {
    double pause = 0;
    // The upper bound includes pauses behind markup, since markup is skipped together with the
    // character that follows it.
    const auto end = symbolValueDic.upper_bound(SkipSymbols(offset));
    for (auto row = symbolValueDic.lower_bound(offset); row != end; ++row) pause += row->second;
    return pause;
}

double WidgetTypewriterEffect::DelayAfter(char32_t character) const {
    // At least one character a second, so zero or a negative speed neither divides by zero nor
    // runs backwards.
    double delay = 1.0 / std::max(1, charsPerSecond);
    if (character == '\n') delay += delayOnNewLine;
    constexpr std::u32string_view ends = U".!?。！？";
    if (ends.find(character) != std::u32string_view::npos) delay += delayOnPeriod;
    return delay;
}

void WidgetTypewriterEffect::Fade() {
    for (FadeEntry& entry : mFade) entry.alpha += Time().unscaledDelta / fadeInTime;
    std::erase_if(mFade, [](const FadeEntry& entry) { return entry.alpha >= 1; });
}

std::string WidgetTypewriterEffect::ShownText() const {
    std::string text;
    std::size_t index = 0;
    constexpr char digits[] = "0123456789ABCDEF";
    for (const FadeEntry& entry : mFade) {
        const int alpha = int(Clamp01(entry.alpha) * 255);
        text += mFullText.substr(index, entry.index - index);
        // The opacity becomes two hexadecimal digits: 0.5 gives 127 and so [7F].
        text += {'[', digits[alpha >> 4], digits[alpha & 15], ']'};
        text += mFullText.substr(entry.index, entry.length) + "[-]";
        index = entry.index + entry.length;
    }
    text += mFullText.substr(index, mCurrentOffset - index);
    // The hidden rest loses its markup, whose colours would show parts of it.
    if (keepFullDimensions && mCurrentOffset < mFullText.size())
        text += "[00]" + WidgetText::StripSymbols(std::string_view(mFullText).substr(mCurrentOffset));
    return text;
}

void WidgetTypewriterEffect::End() {
    mActive = false;
    if (mLabel) {
        mCurrentOffset = mFullText.size();
        mFade.clear();
        mLabel->SetText(mFullText);
        mLabel->DialogueEndControlPos();
    }
    FollowText();
    // Comes last, so a listener may call ResetToBeginning and the new run is not switched off
    // again.
    WidgetEventDelegate::Execute(onFinished);
}

void WidgetTypewriterEffect::Finish() {
    if (!mView || !mActive) return;
    // Until it begins, the label is hidden.
    if (mReset) Begin();
    End();
}

void WidgetTypewriterEffect::FollowText() {
    if (keepFullDimensions && scrollView) scrollView->UpdatePosition();
}

}  // namespace engine
