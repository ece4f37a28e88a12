/*
 * Turns an encoded chat message into rows of labels, pictures and voice pieces under a background
 * widget. SetContent sets the old pieces aside, reads the message into items and hands them to
 * Build, which first measures whether all fits on one line and then places piece after piece.
 * PositionX and mPositionY are the writing position; their _Test partners belong to the measuring
 * pass, whose result decides alignment, background size and bubble. Pieces come from the spare
 * ones first and from the object pool otherwise, and what stays unused goes back to the pool.
 */
#include "client/widgets/TextImageView.h"

#include <algorithm>
#include <cmath>
#include <exception>

#include "client/resources/ComplexObjectPool.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/Node.h"
#include "engine/text/Characters.h"
#include "engine/text/WidgetText.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/WidgetAtlas.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

using engine::FormatError;
using engine::Node;
using engine::Ref;
using engine::Widget;
using engine::WidgetLabel;
using engine::WidgetSprite;
using engine::WidgetText;

/// A piece of the message, as it was read.
struct TextImageView::Item {
    enum class Kind { Text, Image, Voice };
    Kind kind = Kind::Text;
    std::string touchId;
    /// The text, the atlas or the seconds.
    std::string content;
    // Filled for images only: the sprite's name within the atlas.
    std::string sprite;
    // Filled for voices only; it decides how wide the piece becomes.
    double seconds = 0;
};

namespace {

constexpr const char* ImagePath = "UI2/TextImage/TextImageNodeSprite.prefab";
constexpr const char* VoicePath = "UI2/TextImage/TextImageNodeVoice.prefab";
/// The least room at the end of a line for a text to begin there.
constexpr int LeastRoom = 3;

// Cuts one record off the front: three digits of length, then that many UTF-16 units.
// "005hello003abc" yields "hello" and leaves "003abc". The result is a view into the message and
// must not outlive it.
std::string_view TakeRecord(std::string_view& content) {
    const std::string_view digits = content.substr(0, 3);
    if (digits.size() < 3 || digits.find_first_not_of("0123456789") != digits.npos)
        throw FormatError("A message has no length where a record begins");
    int units = (digits[0] - '0') * 100 + (digits[1] - '0') * 10 + (digits[2] - '0');
    std::size_t length = 3;
    for (; units > 0; --units) {
        if (length >= content.size()) throw FormatError("A record runs past the end of its message");
        const engine::CharacterStep character = engine::CharacterAt(content, length);
        // A character above 0xFFFF takes two UTF-16 units. After "002" one such character fills
        // the record; after "001" units drops to -1 and the record is refused below.
        if (character.code > 0xFFFF) --units;
        length += character.length;
    }
    if (units < 0) throw FormatError("A record ends inside a character");
    const std::string_view record = content.substr(3, length - 3);
    content.remove_prefix(length);
    return record;
}

/// Links are told by the touch id: only their text is shown.
std::string WithoutLinks(std::string text) {
    constexpr std::string_view end = "[/url]";
    for (std::size_t at; (at = text.find(end)) != text.npos;) text.erase(at, end.size());
    // "[url=5]Hi[/url] [b]x" has lost its end tag by now and becomes "Hi [b]x" here: tags without
    // "url" stay. After an erase the search goes on from the same place, where the next tag may
    // have moved up.
    for (std::size_t at = 0; (at = text.find('[', at)) != text.npos;) {
        const std::size_t close = text.find(']', at);
        if (close == text.npos) break;
        if (std::string_view(text).substr(at, close - at).find("url") != text.npos)
            text.erase(at, close + 1 - at);
        else
            at = close;
    }
    return text;
}

/// How much wider than high a sprite is; square when the atlas lacks it.
float AspectOf(const std::shared_ptr<engine::WidgetAtlas>& atlas, const std::string& name) {
    const engine::WidgetSpriteData* sprite = atlas ? atlas->GetSprite(name) : nullptr;
    if (!sprite) return 1;
    const auto units = [&](int pixels) { return std::round(static_cast<float>(pixels) * atlas->pixelSize); };
    const float height = units(sprite->height + sprite->paddingTop + sprite->paddingBottom);
    // Padding counts as part of the picture. A height that rounds to 0 gives 0 instead of a
    // division by it.
    return height == 0 ? 0 : units(sprite->width + sprite->paddingLeft + sprite->paddingRight) / height;
}

int RoundedUp(float width) {
    // The small deduction keeps float noise from costing a unit: 12.005 stays 12, while 12.3
    // becomes 13.
    return static_cast<int>(std::ceil(width - 0.01f));
}

/// A widget to measure with, for as long as this lives: of a spare piece, or of one from the pool.
template <class T>
class Sample {
public:
    // A spare piece is only borrowed and stays in the list, so that building can still take it.
    Sample(const std::vector<Ref<Node>>& spare, const std::string& path) {
        for (const Ref<Node>& node : spare)
            if (node && (widget = node->Get<T>())) return;
        mOwn = ComplexObjectPool::NewObjectSync(path);
        if (mOwn) widget = mOwn->Get<T>();
    }
    ~Sample() {
        if (mOwn) ComplexObjectPool::Release(mOwn);
    }
    // A copy would release the same node a second time.
    Sample(const Sample&) = delete;
    Sample& operator=(const Sample&) = delete;

    Ref<T> widget;

private:
    // Set only when the piece came from the pool; a borrowed one isn't released here.
    Ref<Node> mOwn;
};

/// The room that a line of the label takes in the background. Each letter of a bitmap font counts whole units.
int RoomFor(const WidgetLabel& label, const std::string& line, int width) {
    if (label.GetFont()->FixedSize() == 0) return width;
    int room = 0;
    // Rounding each letter can exceed the rounded line: two letters of 7.2 take 16 units, not 15.
    for (const engine::PlacedCharacter& letter : WidgetText::Lay(line).characters) room += RoundedUp(letter.advance);
    return room;
}

}  // namespace

/// Reads the message piece by piece.
struct TextImageView::Reader {
    std::string_view rest;

    // Records come in pairs, the piece and then its touch id. Items read before a FormatError stay
    // in the vector, and SetContent still builds them.
    void ReadAll(std::vector<Item>& items) {
        while (!rest.empty()) {
            const std::string_view piece = TakeRecord(rest);
            // A piece without touch id at the end is none.
            if (rest.empty()) return;
            const std::string_view touchId = TakeRecord(rest);
            Read(engine::Split(piece, '\b'), std::string(touchId), items);
        }
    }

private:
    static void Read(const std::vector<std::string>& fields, std::string touchId, std::vector<Item>& items) {
        const auto field = [&](std::size_t index) {
            if (index >= fields.size()) throw FormatError("A piece of a message lacks a part: " + fields[0]);
            return fields[index];
        };
        Item item{.touchId = std::move(touchId)};
        if (fields[0] == "text" || fields[0] == "textn") {
            item.content = field(1);
            if (fields[0] == "textn")
                for (std::size_t at; (at = item.content.find('\n')) != item.content.npos;)
                    item.content.replace(at, 1, "\\n");
            item.content = WithoutLinks(std::move(item.content));
        } else if (fields[0] == "image") {
            item.kind = Item::Kind::Image;
            item.content = field(1);
            item.sprite = field(2);
        } else if (fields[0] == "voice") {
            item.kind = Item::Kind::Voice;
            item.content = field(1);
            const auto seconds = engine::ParseReal(item.content);
            if (!seconds) throw FormatError("A recorded message has no length: " + item.content);
            item.seconds = *seconds;
        } else {
            // A piece of an unknown kind is passed over without an error, and reading goes on
            // behind it.
            return;
        }
        items.push_back(std::move(item));
    }
};

/// Gives back to the pool what a new message doesn't need, however its building ends.
struct TextImageView::Leftovers {
    TextImageView& view;
    ~Leftovers() {
        // The list is emptied before the first release. This also runs on an early return and when
        // an exception leaves SetContent.
        for (const Ref<Node>& node : std::exchange(view.mSpare, {})) ComplexObjectPool::Release(node);
    }
};

void TextImageView::SetContent(const std::string& content) {
    // Must come before the reset and the building: it turns the pieces of the last message into
    // the spare ones that TakeNode uses up.
    Clear();
    const Leftovers leftovers{*this};
    PositionX = PositionX_Test = voicePosX = voicePosX_Test = BeginOffset;
    mPositionY = lineMaxWidth = 0;
    mLineImage = bIsHaveVoice = false;
    mIsLineEmpty = true;
    if (content.empty()) return;
    std::vector<Item> items;
    // A damaged message still shows the pieces before the damage; the error goes on to the caller
    // only after they are built.
    std::exception_ptr damage;
    try {
        Reader{content}.ReadAll(items);
    } catch (const FormatError&) {
        damage = std::current_exception();
    }
    Build(items);
    if (damage) std::rethrow_exception(damage);
}

void TextImageView::Clear() {
    // The next view that gets them may stand straight.
    for (const Ref<Widget>& piece : std::exchange(mBlended, {}))
        if (WidgetBlend && piece) WidgetBlend->RemoveWid(piece);
    mLableFixed.clear();
    // This overwrites mSpare, which Leftovers has emptied at the end of the previous SetContent.
    mSpare = std::exchange(NodeList, {});
}

void TextImageView::OnDestroy() {
    for (const Ref<Node>& node : NodeList) ComplexObjectPool::NotifyDestroied(node);
}

float TextImageView::GetHeight() const {
    return static_cast<float>(BackGround->Height());
}

engine::WidgetPivot TextImageView::GetPivotType() const {
    return BackGround->Pivot();
}

void TextImageView::OnLate() {
    // Pieces are kept one above the background's depth; they are touched only when that depth has
    // changed.
    if (!BackGround || BackGround->Depth() + 1 == mDepth) return;
    mDepth = BackGround->Depth() + 1;
    for (const Ref<Node>& node : NodeList)
        if (const auto widget = node ? node->Get<Widget>() : nullptr) widget->SetDepth(mDepth);
}

void TextImageView::Build(const std::vector<Item>& items) {
    if (!WidgetBlend) WidgetBlend = GetNode().GetAbove<engine::UIWidgetBlend>();
    // Set before any piece is taken, since TakeNode gives each one this depth.
    mDepth = BackGround->Depth() + 1;
    const bool isOneLine = Measure(items);
    // Only a single line can be aligned before it is built. With a MaxLineWidth of 300 and 100
    // measured, it starts at 100 for Middle and at 200 for Right.
    if (isOneLine && mRightAlign == Align::Middle) PositionX = MaxLineWidth / 2 - PositionX_Test / 2;
    if (isOneLine && mRightAlign == Align::Right) PositionX = MaxLineWidth - PositionX_Test;
    if (mRightAlign == Align::Right) voicePosX = MaxLineWidth - voicePosX_Test;

    for (const Item& item : items) {
        if (item.kind == Item::Kind::Text) CreateText(item.content, item.touchId);
        if (item.kind == Item::Kind::Image) CreateImage(item);
        if (item.kind == Item::Kind::Voice) CreateVoice(item);
    }
    // The last line never passes through NewLine, so its width is counted here.
    lineMaxWidth = std::max(lineMaxWidth, PositionX);

    const int shift = isOneLine ? 0 : MoveLinesRight();
    const int lastLine =
        mLineImage ? FontSize + static_cast<int>((IamgeScale - 1) * static_cast<float>(FontSize)) : FontSize;
    const bool isTight = isOneLine && mRightAlign == Align::Left;
    // mPositionY runs downwards from 0. Two text lines with a FontSize of 20 and an offset of 4
    // leave it at -24, which gives a height of 24 + 20 + 4 = 48. Only a single line at the left
    // shrinks the width to its content.
    BackGround->SetSize(isTight ? std::max(PositionX_Test, voicePosX_Test) : MaxLineWidth,
                        -mPositionY + lastLine + mLineOffset);
    if (BackSprite) FitBubble(isOneLine, shift);
}

int TextImageView::MoveLinesRight() const {
    // The widest line sets the shift for all pieces, so the lines keep a common left edge. With
    // 300 available and a FontSize of 20, a widest line of 260 moves everything by 40, while one
    // of 285 leaves 15, which is too little to move.
    const int shift = MaxLineWidth - lineMaxWidth;
    if (mRightAlign != Align::Right || shift <= FontSize) return 0;
    for (const Ref<Node>& node : NodeList)
        if (!node->Get<TextImageNodeVoice>()) node->SetLocalPosition(node->LocalPosition() + glm::vec3(shift, 0, 0));
    return shift;
}

void TextImageView::FitBubble(bool isOneLine, int shift) {
    int left = BeginOffset - RightAnchorOffset, right = LeftAnchorOffset;
    if (mRightAlign == Align::Middle) {
        // With a MaxLineWidth of 300, 100 measured, a LeftAnchorOffset of 10 and a BeginOffset of
        // 0, left becomes 90 and right -90, so the bubble is inset alike on both sides.
        left = MaxLineWidth / 2 - PositionX_Test / 2 - LeftAnchorOffset;
        right = LeftAnchorOffset - BeginOffset + PositionX_Test / 2 - MaxLineWidth / 2;
    } else if (mRightAlign == Align::Right && isOneLine) {
        // TestVoice leaves the waves out unless the view is aligned left, so their room is added
        // here.
        const int voice = voicePosX_Test + ImageHeight();
        left = MaxLineWidth - LeftAnchorOffset - (bIsHaveVoice ? std::max(PositionX_Test, voice) : PositionX_Test);
        right = RightAnchorOffset - BeginOffset;
    } else if (mRightAlign == Align::Right) {
        left = shift + BeginOffset - LeftAnchorOffset;
        right = RightAnchorOffset;
    }
    BackSprite->leftAnchor.absolute = left;
    BackSprite->rightAnchor.absolute = right;
    BackSprite->ResetAndUpdateAnchors();
}

// Measuring.

bool TextImageView::Measure(const std::vector<Item>& items) {
    bool isOneLine = true;
    for (const Item& item : items) {
        // Voices are measured even after the text has overflowed, because voicePosX_Test is needed
        // in either case. Once isOneLine is false, further texts and images are skipped.
        if (item.kind == Item::Kind::Voice)
            TestVoice(item.seconds);
        else if (isOneLine)
            isOneLine = item.kind == Item::Kind::Text ? TestText(item.content) : TestImage(item.sprite);
    }
    return isOneLine;
}

bool TextImageView::TestText(const std::string& text) {
    const Sample<WidgetLabel> label(mSpare, textPath);
    if (!label.widget) return true;
    const int room = MaxLineWidth - PositionX_Test;
    // The same limit makes CreateText begin a new line, so both passes agree on it.
    if (room < LeastRoom) return false;
    const auto lines = Wrap(*label.widget, text, room);
    if (LacksRoom(lines.front(), room)) return false;
    PositionX_Test += RoomFor(*label.widget, lines.front().text, lines.front().width);
    // The first line's room has been added by now, even when the text goes on below it.
    return lines.size() == 1;
}

bool TextImageView::TestImage(const std::string& sprite) {
    const Sample<WidgetSprite> picture(mSpare, ImagePath);
    const int height = ImageHeight();
    const int width = engine::ToInt32(AspectOf(picture.widget ? picture.widget->uiAtlas() : nullptr, sprite) * height);
    // A picture that ends exactly at MaxLineWidth still fits: 255 + 45 of 300 is accepted.
    if (PositionX_Test + width > MaxLineWidth) return false;
    PositionX_Test += width;
    return true;
}

void TextImageView::TestVoice(double seconds) {
    bIsHaveVoice = true;
    const int width = VoiceWidth(seconds), withWaves = width + ImageHeight();
    voicePosX_Test = mRightAlign == Align::Left && withWaves > voicePosX_Test ? withWaves : width;
}

int TextImageView::VoiceWidth(double seconds) const {
    const int least = MaxLineWidth / 5, most = MaxLineWidth / 2;
    // With a MaxLineWidth of 300 the width runs from 60 to 150, at 3 units a second: 10 seconds
    // give 90, and 30 or more give 150. The division by 30 is a whole-number one and drops its
    // remainder.
    return static_cast<int>(std::clamp<double>(seconds * ((most - least) / 30) + least, least, most));
}

std::vector<TextImageView::Line> TextImageView::Wrap(const WidgetLabel& label, const std::string& text,
                                                     int room) const {
    // Called before the fields are set, so that the values below win over those of the label. The
    // settings are shared, so no other label should be measured in between.
    label.UpdateTextSettings();
    engine::TextSettings& settings = WidgetText::settings;
    settings.fontSize = FontSize;
    // The room may be 0 or negative when the line is full; at least 1 is passed on.
    settings.regionWidth = std::max(room, 1);
    settings.regionHeight = engine::TextSettings::Endless;
    settings.maxLines = 0;
    std::string wrapped;
    // The last argument is the room of a fresh line, as the lines after the first have it;
    // regionWidth holds only what is left of the current one.
    WidgetText::WrapText(text, wrapped, false, true, false, std::max(MaxLineWidth - BeginOffset, 1));
    // Lines are measured without a limit, so that one that is too wide shows its true width.
    settings.regionWidth = engine::TextSettings::Endless;
    std::vector<Line> lines;
    for (std::string& line : engine::Split(wrapped, '\n')) {
        const int width = RoundedUp(WidgetText::PrintedSize(line).x);
        lines.push_back({std::move(line), width});
    }
    // "Hi" with a line break behind it counts as one line. The size test keeps at least one line
    // for callers that read the first.
    if (lines.size() > 1 && WidgetText::StripSymbols(lines.back().text).empty()) lines.pop_back();
    return lines;
}

bool TextImageView::LacksRoom(const Line& line, int room) {
    // Tells a lone character that is wider than the room: one of 20 units in a room of 12 belongs
    // on the next line.
    return line.width > room && engine::CountCharacters(WidgetText::StripSymbols(line.text)) == 1;
}

// Building.

template <class T>
Ref<T> TextImageView::TakeNode(const std::string& path) {
    const auto spare = std::ranges::find_if(mSpare, [](const Ref<Node>& node) { return node && node->Get<T>(); });
    Ref<Node> node;
    if (spare != mSpare.end()) {
        node = *spare;
        // Taken off the list, or Leftovers would give a piece in use back to the pool.
        mSpare.erase(spare);
    } else if ((node = ComplexObjectPool::NewObjectSync(path))) {
        // Only a piece fresh from the pool needs this; a spare one already hangs below the
        // background.
        node->SetParent(BackGround->GetNode(), engine::Keep::LocalPose);
        node->SetLocalScale({1, 1, 1});
        node->SetActive(true);
        engine::WidgetRect::ParentHasChanged(*node);
        // Drags on it move the list that it stands in now.
        node->SendMessage("ResetDragScrollView");
    } else {
        // Callers leave the piece out when the pool has none to give.
        return nullptr;
    }
    NodeList.push_back(node);
    if (const auto widget = node->Get<Widget>()) widget->SetDepth(mDepth);
    return node->Get<T>();
}

void TextImageView::Blend(const Ref<Widget>& piece) {
    if (!WidgetBlend) return;
    WidgetBlend->AddWid(piece);
    // Remembered so that Clear can take it out of the blend before the piece is used again.
    mBlended.push_back(piece);
}

void TextImageView::CreateText(const std::string& text, const std::string& touchId) {
    // An empty line is never ended, which would only leave a gap.
    if (MaxLineWidth - PositionX < LeastRoom && !mIsLineEmpty) NewLine();
    std::vector<Line> lines;
    // The first round always runs: the lines are known only once there is a label to wrap them
    // with.
    for (std::size_t i = 0; i == 0 || i < lines.size(); ++i) {
        const auto piece = TakeNode<TextImageNodeLable>(textPath);
        if (!piece) return;
        const Ref<WidgetLabel> label = piece->Lable;
        label->SetFontSize(FontSize);
        if (i == 0) lines = Wrap(*label, text, MaxLineWidth - PositionX);
        // Only the first line can be cramped, as it alone shares its row with earlier pieces. The
        // text is then wrapped anew for the full row, and lines[0] is replaced before it is shown.
        const bool isCramped = i == 0 && !mIsLineEmpty && LacksRoom(lines[0], MaxLineWidth - PositionX);
        if (i > 0 || isCramped) NewLine();
        if (isCramped) lines = Wrap(*label, text, MaxLineWidth - PositionX);
        label->SetText(lines[i].text);
        Node& node = piece->GetNode();
        node.SetLocalPosition({PositionX, mPositionY - (mLineImage ? Drop() : 0), 0});
        // Kept in case an image follows on this row and the text has to be lowered after all.
        if (!mLineImage) mLableFixed.push_back(node);
        // Has to follow SetText, because the collider takes its size from the label.
        piece->SetTouchId(touchId);
        piece->SetCallBackFunc(CallBackFunc);
        PositionX += lines[i].width;
        mIsLineEmpty = false;
        Blend(label);
    }
}

void TextImageView::CreateImage(const Item& item) {
    const auto piece = TakeNode<TextImageNodeSprite>(ImagePath);
    const auto picture = piece ? piece->GetNode().Get<WidgetSprite>() : nullptr;
    if (!picture) return;
    // The name comes from another player: it names a picture, no path.
    const std::string& atlas = item.content;
    if (atlas.find('/') == atlas.npos && atlas.find("..") == atlas.npos) picture->SetAtlas(atlas, item.sprite);
    if (picture->AtlasName() != atlas)
        engine::LogError("CreateImage resObj is null ; bundle:UI/AtlasNew/" + atlas + ".asset");
    picture->SetSpriteName(item.sprite);
    piece->SetTouchId(item.touchId);
    const int height = ImageHeight();
    const int width = engine::ToInt32(AspectOf(picture->uiAtlas(), item.sprite) * height);
    picture->SetSize(width, height);
    // A picture wider than a whole line stays on an empty one, since a new line wouldn't help.
    if (PositionX + width > MaxLineWidth && !mIsLineEmpty) NewLine();
    // The first image of a row lowers the texts already standing there; later ones are lowered as
    // they are placed. The exchange empties the list, so none is moved twice.
    if (!mLineImage)
        for (const Ref<Node>& text : std::exchange(mLableFixed, {}))
            text->SetLocalPosition(text->LocalPosition() - glm::vec3(0, Drop(), 0));
    mLineImage = true;
    mIsLineEmpty = false;
    piece->GetNode().SetLocalPosition({PositionX, mPositionY, 0});
    PositionX += width;
    Blend(picture);
}

void TextImageView::CreateVoice(const Item& item) {
    const auto piece = TakeNode<TextImageNodeVoice>(VoicePath);
    if (!piece) return;
    const int width = VoiceWidth(item.seconds);
    if (const auto widget = piece->GetNode().Get<Widget>()) widget->SetSize(width, FontSize);
    // A voice leaves PositionX and mPositionY as they are, so it takes no room from the texts and
    // images.
    piece->GetNode().SetLocalPosition({voicePosX, mPositionY, 0});
    piece->SetTouchId(item.touchId);
    piece->SetLabelContent(item.content, FontSize);
    // The piece may have played the last message.
    piece->SetVoiceAnimState(false);
    // Comes after SetLabelContent, because the place of the time label depends on its width.
    piece->ResetSpriteAniPos(mRightAlign, FontSize, width);
}

void TextImageView::NewLine() {
    lineMaxWidth = std::max(lineMaxWidth, PositionX);
    // A text row with a FontSize of 20 and an offset of 4 moves down by 24; with an ImageHeight of
    // 30 it is 34.
    mPositionY -= (mLineImage ? ImageHeight() : FontSize) + mLineOffset;
    PositionX = BeginOffset;
    // Without this, an image on the next row would lower the texts of this one.
    mLableFixed.clear();
    mLineImage = false;
    mIsLineEmpty = true;
}

}  // namespace client
