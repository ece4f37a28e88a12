#pragma once

#include <string>
#include <vector>

#include "client/widgets/TextImageNodes.h"
#include "client/widgets/UIScrollViewSimpleCellLua.h"

namespace engine {
class UIWidgetBlend;
}

namespace client {

/// Shows a message of texts, small pictures and recorded voices in lines, with a background and a bubble that fit them.
///
/// The content is a row of records, "009" and nine characters, by twos: a piece and its touch id. The parts of a piece
/// stand between U+0008: "text" and the text, "textn" and a text that shows its line breaks as "\n", "image", the atlas
/// and the sprite, "voice" and the seconds. Characters beyond U+FFFF count as two.
class TextImageView : public UIScrollViewSimpleCellLua {
public:
    using Align = TextImageNodeVoice::Align;

    /// Bends the pieces too. The nearest one above when none is set.
    engine::Ref<engine::UIWidgetBlend> WidgetBlend;
    /// The parent of all pieces.
    engine::Ref<engine::Widget> BackGround;
    /// The bubble around them.
    engine::Ref<engine::WidgetSprite> BackSprite;
    int FontSize = 20;
    int MaxLineWidth = 400;
    /// How high pictures are, in lines.
    float IamgeScale = 2;
    int mLineOffset = 2;
    std::string textPath = "UI2/TextImage/TextImageNodeLable.prefab";
    Align mRightAlign = Align::Left;
    /// The script function for touched texts.
    std::string CallBackFunc;
    int BeginOffset = 10;
    /// Units by which the bubble is wider than its text, on the side away from its tail and on that of the tail.
    int LeftAnchorOffset = 20, RightAnchorOffset = 30;

    /// Shows another message, or none; then the size stays. A damaged message is shown up to the damage, and throws.
    void SetContent(const std::string& content);

    float GetHeight() const override;
    engine::WidgetPivot GetPivotType() const override;

protected:
    /// The pieces stay right above the background.
    void OnLate() override;
    /// The pieces go with it.
    void OnDestroy() override;

private:
    struct Item;
    struct Reader;
    struct Leftovers;

    void Clear();
    void Build(const std::vector<Item>& items);
    /// False when the pieces need more than one line.
    bool Measure(const std::vector<Item>& items);
    bool TestText(const std::string& text);
    bool TestImage(const std::string& sprite);
    void TestVoice(double seconds);
    /// Puts several lines together at the right, if that is their side; answers with how far they went.
    int MoveLinesRight() const;
    void FitBubble(bool isOneLine, int shift);

    void CreateText(const std::string& text, const std::string& touchId);
    void CreateImage(const Item& item);
    void CreateVoice(const Item& item);
    void NewLine();
    void Blend(const engine::Ref<engine::Widget>& piece);
    template <class T>
    engine::Ref<T> TakeNode(const std::string& path);

    struct Line {
        std::string text;
        int width;
    };
    /// Breaks a text into lines, at least one. The first has only `room`.
    std::vector<Line> Wrap(const engine::WidgetLabel& label, const std::string& text, int room) const;
    /// True when not even one character fits: each line holds one, even when it sticks out.
    static bool LacksRoom(const Line& line, int room);
    int ImageHeight() const { return static_cast<int>(IamgeScale * static_cast<float>(FontSize)); }
    /// How much lower texts stand beside pictures.
    int Drop() const { return static_cast<int>((IamgeScale - 1) * static_cast<float>(FontSize) * 0.5f); }
    int VoiceWidth(double seconds) const;

    std::vector<engine::Ref<engine::Node>> NodeList;
    /// Pieces of the last message, for the one that is being built.
    std::vector<engine::Ref<engine::Node>> mSpare;
    /// Texts of the present line, as long as no picture has moved them down.
    std::vector<engine::Ref<engine::Node>> mLableFixed;
    std::vector<engine::Ref<engine::Widget>> mBlended;
    /// Where the next piece stands, and how far the pieces reach when they are measured.
    int PositionX = 0, PositionX_Test = 0;
    int voicePosX = 0, voicePosX_Test = 0;
    int mPositionY = 0;
    bool mLineImage = false;
    bool mIsLineEmpty = true;
    int lineMaxWidth = 0;
    bool bIsHaveVoice = false;
    int mDepth = 0;

    BOOST_DESCRIBE_CLASS(TextImageView, (UIScrollViewSimpleCellLua),
                         (WidgetBlend, BackGround, BackSprite, FontSize, MaxLineWidth, IamgeScale, mLineOffset,
                          textPath, mRightAlign, CallBackFunc, BeginOffset, LeftAnchorOffset, RightAnchorOffset,
                          SetContent),
                         (), ())
};

}  // namespace client
