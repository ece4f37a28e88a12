/*
 * Wraps a text into the label's box and draws it as quads from the font's texture. ProcessText
 * stores the wrapped text, its height and the font size really used, and may resize the widget to
 * fit; TextOrigin, Layout and OnFill build on these results. WidgetText::settings is shared, so it
 * is filled anew before each measuring or drawing.
 */
#include "engine/widget/WidgetLabel.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "engine/base/Text.h"
#include "engine/widget/WidgetHooks.h"
#include "engine/widget/WidgetMaterial.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetRoot.h"

namespace engine {
namespace {

/// Where the copies of a text go that make its shadow or outline.
std::span<const glm::vec2> CopiesOf(WidgetLabel::Effect effect) {
    static constexpr glm::vec2 copies[] = {{1, -1}, {-1, 1}, {1, 1}, {-1, -1}, {-1, 0}, {1, 0}, {0, 1}, {0, -1}};
    // How many copies are taken from the front of the list: none, one to the lower right, the four
    // diagonals or all eight. The values of Effect index it, so their order must match.
    static constexpr std::size_t counts[] = {0, 1, 4, 8};
    return {copies, counts[static_cast<std::size_t>(effect)]};
}

}  // namespace

void WidgetLabel::SetText(const std::string& value) {
    // The stored text already has the name in it. Setting a text with its placeholder again
    // therefore counts as new and picks up the present name.
    if (value == mText) return;
    mText = value;
    const auto& playerName = WidgetHooks::Current().playerName;
    if (mIsExpression && playerName && !replaceStr.empty()) ReplaceAll(mText, replaceStr, playerName());
    ProcessText();
}

void WidgetLabel::SetDictionaryId(int id) {
    if (id == mDictionaryId) return;
    mDictionaryId = id;
    InitDictionary();
}

void WidgetLabel::InitDictionary() {
    const auto& localText = WidgetHooks::Current().localText;
    if (mDictionaryId < 1 || !localText) return;
    if (const auto text = localText(mDictionaryId, GetNode())) SetText(*text);
}

void WidgetLabel::UpdateTextSettings() const {
    TextSettings& settings = WidgetText::settings;
    const Ref<WidgetRoot> root = Root();
    settings.font = GetFont();
    settings.fontSize = mShownSize;
    settings.fontStyle = mFontStyle;
    settings.pixelDensity = root ? root->PixelSizeAdjustment() : 1;
    settings.spacingX = std::clamp(mSpacingX, -TextSettings::Largest, TextSettings::Largest);
    settings.spacingY = std::clamp(mSpacingY, -TextSettings::Largest, TextSettings::Largest);
    // Only a freely resizing label never wraps by width. The height counts only where the text
    // must shrink or be cut.
    settings.regionWidth = mOverflow == Overflow::ResizeFreely ? TextSettings::Endless : mWidth;
    const bool isHeightFixed = mOverflow == Overflow::ShrinkContent || mOverflow == Overflow::ClampContent;
    settings.regionHeight = isHeightFixed ? std::min(mHeight, TextSettings::Endless) : TextSettings::Endless;
    settings.maxLines = mMaxLineCount;
    settings.encoding = mEncoding;
    // Enough for measuring; UpdateShownSettings puts in the real alignment.
    settings.alignment = TextAlignment::Left;
    settings.tint = {};
    settings.gradientTop = mApplyGradient ? mGradientTop : Color{};
    settings.gradientBottom = mApplyGradient ? mGradientBottom : Color{};
}

void WidgetLabel::ProcessText() {
    // Resizing below can come back here through OnSizeChanged.
    if (mProcessing) return;
    mProcessing = true;
    // Starts from the full size each time, so a text that was shrunk can grow again.
    mShownSize = std::min(mFontSize, TextSettings::Largest);
    UpdateTextSettings();
    if (!WidgetText::WrapText(mText, mProcessed) && mOverflow == Overflow::ShrinkContent) Shrink();
    // The 0.01 absorbs rounding errors: 40.004 stays 40, while 40.2 becomes 41. The upper bound
    // keeps the cast to int in range.
    const glm::vec2 size = glm::min(glm::ceil(WidgetText::PrintedSize(mProcessed) - 0.01f), 1e9f);
    mTextHeight = int(size.y);
    if (mOverflow == Overflow::ResizeFreely) Resize(int(size.x), mTextHeight);
    if (mOverflow == Overflow::ResizeHeight) Resize(mWidth, mTextHeight);
    mProcessing = false;
    MarkAsChanged();
}

void WidgetLabel::Shrink() {
    // The largest size that fits; 1 when none does.
    int fits = 1, tooLarge = mShownSize;
    // Halves the range between a size taken as fitting and one that is too large. From 20, with 13
    // the largest that fits, it tries 10, 15, 12, 13 and 14.
    while (tooLarge - fits > 1) {
        const int middle = (fits + tooLarge) / 2;
        WidgetText::settings.fontSize = middle;
        if (WidgetText::WrapText(mText, mProcessed))
            fits = middle;
        else
            tooLarge = middle;
    }
    mShownSize = WidgetText::settings.fontSize = fits;
    // The last try may have been too large, so the text is wrapped again at the size found.
    WidgetText::WrapText(mText, mProcessed);
}

void WidgetLabel::Resize(int width, int height) {
    const int before = mHeight;
    SetSize(width, height);
    if (mDialogueMaxLine < 1 || mOverflow != Overflow::ResizeHeight || before == height || mFontSize < 1) return;
    // A dialogue that grows by at most one font size and reaches its line count is held at the
    // bottom from then on. With size 20 and 3 lines, going from 40 to 60 does this.
    if (std::abs(before - height) <= mFontSize && mPivot == WidgetPivot::Left && height / mFontSize >= mDialogueMaxLine)
        SetPivot(WidgetPivot::BottomLeft);
}

void WidgetLabel::OnSizeChanged() {
    // A freely resizing label gets its box from the text, so a new box does not change the
    // wrapping.
    if (mOverflow != Overflow::ResizeFreely) ProcessText();
}

void WidgetLabel::OnEdited() {
    ProcessText();
    Widget::OnEdited();
}

void WidgetLabel::DialogueReset() {
    Node& node = GetNode();
    // Recorded only once, so later resets return to the first height even after
    // DialogueEndControlPos has moved the node.
    if (!isRecord) {
        nInitPosY = node.LocalPosition().y;
        isRecord = true;
    }
    SetPivot(WidgetPivot::Left);
    node.SetLocalPosition({node.LocalPosition().x, nInitPosY, 0});
    SetText("");
}

void WidgetLabel::DialogueEndControlPos() {
    const Ref<WidgetPanel> panel = GetNode().GetAbove<WidgetPanel>();
    if (mPivot == WidgetPivot::BottomLeft || !panel) return;
    const int over = mHeight / 2 - int(panel->FinalClipRegion().w);
    if (over < 0) return;
    const glm::vec3 position = GetNode().LocalPosition();
    // Counted from nInitPosY, so repeated calls do not add up. A height of 200 and a w of 60 give
    // 40, which raises the node by 20.
    GetNode().SetLocalPosition({position.x, nInitPosY + float(over) * 0.5f, position.z});
}

TextAlignment WidgetLabel::FinalAlignment() const {
    if (mAlignment != TextAlignment::Automatic) return mAlignment;
    constexpr TextAlignment byColumn[] = {TextAlignment::Left, TextAlignment::Center, TextAlignment::Right};
    // Relies on the pivots being numbered row by row, three to a row.
    return byColumn[static_cast<int>(mPivot) % 3];
}

glm::vec2 WidgetLabel::TextOrigin() const {
    const Rect rect = LocalRect();
    // An empty text stands where its first line will.
    const float room = rect.height - float(mProcessed.empty() ? mShownSize : mTextHeight);
    // The pivot shares out the free height: with 60 free and an offset of 0.5, the text starts 30
    // below the top.
    return {std::round(rect.x), std::round(rect.y + rect.height - room * (1 - PivotOffset().y))};
}

void WidgetLabel::UpdateShownSettings() const {
    UpdateTextSettings();
    // The text is already wrapped, but aligning it needs the real width, even where wrapping used
    // an endless one.
    WidgetText::settings.regionWidth = mWidth;
    WidgetText::settings.alignment = FinalAlignment();
}

const TextLayout& WidgetLabel::Layout() const {
    UpdateShownSettings();
    return WidgetText::Lay(mProcessed);
}

void WidgetLabel::OnFill(WidgetGeometry& geometry, Color color) {
    if (mProcessed.empty()) return;
    UpdateShownSettings();
    WidgetText::settings.tint = color;
    static std::vector<GlyphQuad> quads;
    quads.clear();
    // Read before Print, which may bring new characters into the font's texture.
    const int generation = GetFont()->Generation();
    WidgetText::Print(mProcessed, quads);
    mFontGeneration = GetFont()->Generation();
    // The characters of other labels have moved in the font's texture.
    if (mFontGeneration != generation) WidgetPanel::UpdateAgain();

    const glm::vec2 origin = TextOrigin();
    const auto add = [&](const GlyphQuad& quad, glm::vec2 shift, Color top, Color bottom) {
        const glm::vec2 place = origin + shift;
        geometry.AddQuad({quad.place.x + place.x, quad.place.y + place.y, quad.place.width, quad.place.height}, quad.uv,
                         ByteColor(top), ByteColor(bottom));
    };
    // The copies go in first, so that the text lies over them.
    for (const glm::vec2 copy : CopiesOf(mEffect))
        for (const GlyphQuad& quad : quads) {
            // Multiplied by the text's opacity, so the effect fades along with it.
            const Color shade{mEffectColor.r, mEffectColor.g, mEffectColor.b, mEffectColor.a * quad.top.a};
            add(quad, copy * mEffectDistance, shade, shade);
        }
    for (const GlyphQuad& quad : quads) add(quad, {0, 0}, quad.top, quad.bottom);
}

std::shared_ptr<Material> WidgetLabel::GetMaterial() const {
    return DefaultWidgetMaterial();
}
std::shared_ptr<Texture> WidgetLabel::GetTexture() const {
    return GetFont()->GetTexture();
}

void WidgetLabel::DescribeProperties(PropertyList<WidgetLabel>& list) {
    list.Add<&WidgetLabel::Text, &WidgetLabel::SetText>("text");
    list.Add<&WidgetLabel::FontSize, &WidgetLabel::SetFontSize>("fontSize");
    list.Add<&WidgetLabel::DictionaryId, &WidgetLabel::SetDictionaryId>("DictionaryId");
    list.Add<&WidgetLabel::isExpression, &WidgetLabel::SetIsExpression>("isExpression");
}

}  // namespace engine
