#pragma once

#include <string>

#include "engine/text/WidgetText.h"
#include "engine/widget/Widget.h"

namespace engine {

/// Shows a text. It is laid out inside the setter: its size is final when the call returns.
class WidgetLabel : public Widget {
public:
    /// Decides whether the text or the widget gives way when they do not fit each other.
    enum class Overflow {
        ShrinkContent,  ///< the text becomes smaller
        ClampContent,   ///< what does not fit is cut off
        ResizeFreely,   ///< the widget is as large as the text, whose lines are broken only where it says so
        ResizeHeight    ///< the height follows the text
    };
    enum class Effect { Nothing, Shadow, Outline, Outline8 };
    BOOST_DESCRIBE_NESTED_ENUM(Overflow, ShrinkContent, ClampContent, ResizeFreely, ResizeHeight)
    BOOST_DESCRIBE_NESTED_ENUM(Effect, Nothing, Shadow, Outline, Outline8)

    const std::string& Text() const { return mText; }
    void SetText(const std::string& value);
    /// The text with the line breaks that it is shown with.
    const std::string& ProcessedText() const { return mProcessed; }

    /// The default one when none is set.
    const std::shared_ptr<Font>& GetFont() const { return mFont ? mFont : Font::Default(); }
    void SetFont(std::shared_ptr<Font> font) { Change(mFont, std::move(font)); }
    int FontSize() const { return mFontSize; }
    void SetFontSize(int size) { Change(mFontSize, size); }
    FontStyle GetFontStyle() const { return mFontStyle; }
    Overflow GetOverflow() const { return mOverflow; }
    void SetOverflow(Overflow overflow) { Change(mOverflow, overflow); }
    void SetSpacingY(int spacing) { Change(mSpacingY, spacing); }
    /// Whether the text may hold markup.
    void SetEncoding(bool encoding) { Change(mEncoding, encoding); }

    Effect GetEffect() const { return mEffect; }
    void SetEffect(Effect effect) { Change(mEffect, effect); }
    const Color& EffectColor() const { return mEffectColor; }
    void SetEffectColor(Color color) { Change(mEffectColor, color); }
    void SetGradientTop(Color color) { Change(mGradientTop, color); }
    void SetGradientBottom(Color color) { Change(mGradientBottom, color); }
    void SetApplyGradient(bool apply) { Change(mApplyGradient, apply); }

    /// Values of 1 or more name a text of the dictionary.
    int DictionaryId() const { return mDictionaryId; }
    void SetDictionaryId(int id);
    void InitDictionary();
    /// Whether the placeholder `replaceStr` in texts becomes the player's name.
    bool isExpression() const { return mIsExpression; }
    void SetIsExpression(bool is) { mIsExpression = is; }
    std::string replaceStr = "{name}";

    /// A label with this many lines or more grows upward, as dialogues do; 0 switches that off.
    int mDialogueMaxLine = 0;
    /// Goes back to the place of the first reset, without text.
    void DialogueReset();
    /// Moves a text that is higher than its panel so that its beginning can be read.
    void DialogueEndControlPos();

    /// Makes the shared text engine measure and wrap as this label does.
    void UpdateTextSettings() const;
    /// The characters as they are shown, from TextOrigin on. Stays valid until the next text is laid out.
    const TextLayout& Layout() const;
    /// The top left corner of the text in the widget's space.
    glm::vec2 TextOrigin() const;

    static void DescribeProperties(PropertyList<WidgetLabel>& list);

protected:
    void OnCreate() override { ProcessText(); }
    void OnSizeChanged() override;
    void OnEdited() override;
    void OnFill(WidgetGeometry& geometry, Color color) override;
    std::shared_ptr<Material> GetMaterial() const override;
    std::shared_ptr<Texture> GetTexture() const override;
    bool IsGeometryOld() override { return mFontGeneration != GetFont()->Generation(); }

private:
    template <class T>
    void Change(T& field, T value) {
        if (field == value) return;
        field = std::move(value);
        ProcessText();
    }
    void ProcessText();
    void Shrink();
    void Resize(int width, int height);
    TextAlignment FinalAlignment() const;
    /// The settings for a text that is broken into lines already, and stands inside of the widget.
    void UpdateShownSettings() const;

    std::string mText;
    std::shared_ptr<Font> mFont;
    int mFontSize = 16;
    FontStyle mFontStyle = FontStyle::Normal;
    Overflow mOverflow = Overflow::ShrinkContent;
    TextAlignment mAlignment = TextAlignment::Automatic;
    int mSpacingX = 0;
    int mSpacingY = 0;
    /// 0 for any number.
    int mMaxLineCount = 0;
    bool mEncoding = true;
    bool mApplyGradient = false;
    Color mGradientTop{1, 1, 1, 1};
    Color mGradientBottom{0.7f, 0.7f, 0.7f, 1};
    Effect mEffect = Effect::Nothing;
    Color mEffectColor{0, 0, 0, 1};
    glm::vec2 mEffectDistance{1, 1};

    int mDictionaryId = -2;
    bool mIsExpression = false;
    /// The place to which DialogueReset returns, once `isRecord` is set.
    bool isRecord = false;
    float nInitPosY = 0;

    std::string mProcessed;
    /// Smaller than the font size when the text had to shrink.
    int mShownSize = 16;
    int mTextHeight = 0;
    int mFontGeneration = 0;
    bool mProcessing = false;

    BOOST_DESCRIBE_CLASS(WidgetLabel, (Widget), (replaceStr, mDialogueMaxLine, InitDictionary, DialogueReset), (),
                         (mText, mFont, mFontSize, mFontStyle, mOverflow, mAlignment, mSpacingX, mSpacingY,
                          mMaxLineCount, mEncoding, mApplyGradient, mGradientTop, mGradientBottom, mEffect,
                          mEffectColor, mEffectDistance, mDictionaryId, mIsExpression))
};

}  // namespace engine
