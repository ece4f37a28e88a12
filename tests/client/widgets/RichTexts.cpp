/*
 * Feeds encoded chat messages to a text and image view and checks which pieces appear, where they
 * stand and what a touch on them calls; notices, typewriters and sliding labels follow. A message
 * is a row of records, alternately the fields of a piece and its touch id, and SetContent turns it
 * into pooled nodes below the background. The fixture supplies a font with letters 10 wide, so
 * that positions can be worked out by hand. Animated parts need loop steps before their state is
 * read, and the pool is emptied for each test.
 */
#include "client/core/GameLayer.h"
#include "client/resources/ComplexObjectPool.h"
#include "client/ui/binding/LuaBindData.h"
#include "client/widgets/Notices.h"
#include "client/widgets/Registration.h"
#include "client/widgets/TextImageView.h"
#include "client/widgets/TweenLabelTextOneByOne.h"
#include "client/widgets/TypewriterEffectEx.h"
#include "engine/physics/Collider.h"
#include "engine/render/Texture.h"
#include "engine/text/BitmapFont.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/WidgetAtlas.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"
#include "tests/client/core/PlainGame.h"
#include "tests/client/ui/Windows.h"

using namespace client;
using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

/// With pieces whose letters are 10 wide at the size 20.
class RichTexts : public WithWindows {
protected:
    RichTexts() {
        RegisterWidgets(Types::All());
        RegisterPhysicsTypes(Types::All());
        GAMELAYER::Register();
        const auto font = std::make_shared<BitmapFont>();
        font->size = 20;
        font->texture = std::make_shared<Texture>(2, 2);
        // The backslash and the n have letters of their own because one kind of text shows a line
        // break as these two characters.
        for (const char* letter : {"a", "b", "c", "d", "e", "f", "g", " ", "海", "😀", "\\", "n"})
            font->characters.push_back({.text = letter, .advance = 10});
        const auto atlas = std::make_shared<WidgetAtlas>();
        atlas->sprites = {{.name = "square", .width = 8, .height = 8}, {.name = "wide", .width = 16, .height = 8}};
        bundles->assets["UI/AtlasNew/Small.asset"] = atlas;
        AddTemplate("UI2/TextImage/TextImageNodeLable.prefab", R"({"name": "Text", "layer": "UI", "components": [
            {"WidgetLabel": {"pivot": "TopLeft", "overflow": "ResizeFreely"}}, {"BoxCollider": {}},
            {"TextImageNodeLable": {"Lable": "Text", "Collider": "Text"}}]})");
        AddTemplate("UI2/TextImage/TextImageNodeSprite.prefab", R"({"name": "Picture", "layer": "UI", "components": [
            {"WidgetSprite": {"pivot": "TopLeft"}}, {"TextImageNodeSprite": {}}]})");
        AddTemplate("UI2/TextImage/TextImageNodeVoice.prefab", R"({"name": "Voice", "layer": "UI", "components": [
            {"Widget": {"pivot": "TopLeft"}},
            {"TextImageNodeVoice": {"VoiceTime": "Voice/Time", "MineTweenContainer": "Voice/Mine",
                                    "OthersTweenContainer": "Voice/Others"}}],
            "children": [{"name": "Time", "components": [{"WidgetLabel": {"overflow": "ResizeFreely"}}]},
                {"name": "Mine", "components": [{"Widget": {"width": 12}}], "children": [
                    {"name": "1", "components": [{"WidgetSprite": {}}]}, {"name": "2", "components": [{"WidgetSprite": {}}]}]},
                {"name": "Others", "components": [{"Widget": {"width": 12}}]}]})");
        const auto text =
            std::static_pointer_cast<Template>(bundles->assets["UI2/TextImage/TextImageNodeLable.prefab"]);
        // Set on the template itself, so the labels made from it measure with this font. The
        // positions in the tests below depend on its widths.
        text->Root().Get<WidgetLabel>()->SetFont(font);
        const auto node = NewNode("View", root->list[0]);
        view = node->Add<TextImageView>();
        view->BackGround = NewNode("Back", node)->Add<Widget>();
        view->BackGround->SetPivot(WidgetPivot::TopLeft);
        view->CallBackFunc = "Touched";
        Run("function Touched(id) Note('text', id) end  function UIChatButtonChatLink(id) Note('link', id) end");
        // The pool is reached without the fixture and may hold pieces of an earlier test. These
        // would change the count of requests and could carry old settings.
        ComplexObjectPool::ChangeSceneClearPool();
    }

    // Writes the length as three digits before the text, so 7 becomes "007". The caller gives the
    // units because they are not always the bytes of the text. More than three digits would make
    // the count of zeros wrap around, so units must stay below 1000.
    static std::string Record(const std::string& text, int units) {
        const std::string digits = std::to_string(units);
        return std::string(3 - digits.size(), '0') + digits + text;
    }
    /// A piece of plain letters with its touch id.
    static std::string Piece(std::string fields, const std::string& touchId = "0") {
        // The fields are parted by a backspace character; the tests write a tilde for it.
        // Piece("text~ab") gives "007", the seven characters of the fields, and then "0010" for
        // the touch id "0". The length is that of the bytes, so this works for plain ASCII alone.
        std::ranges::replace(fields, '~', '\b');
        return Record(fields, static_cast<int>(fields.size())) + Record(touchId, static_cast<int>(touchId.size()));
    }
    std::vector<Ref<Node>> Pieces() const { return view->BackGround->GetNode().Children(); }
    /// "ab 10 -10" for each piece: its text or sprite, and where it stands.
    std::vector<std::string> Shown() const {
        std::vector<std::string> shown;
        for (const auto& piece : Pieces()) {
            const auto label = piece->Get<WidgetLabel>();
            const auto sprite = piece->Get<WidgetSprite>();
            const glm::vec3 place = piece->LocalPosition();
            shown.push_back((label    ? label->Text()
                             : sprite ? sprite->SpriteName()
                                      : "voice") +
                            " " + ToText(place.x) + " " + ToText(place.y));
        }
        return shown;
    }
    glm::ivec2 Size() const { return {view->BackGround->Width(), view->BackGround->Height()}; }

    Ref<TextImageView> view;
    Ref<Game> game = NewNode("Game")->Add<PlainGame>();
};

TEST_F(RichTexts, PicturesStandBetweenWords) {
    view->SetContent(Piece("text~ab") + Piece("image~Small~square") + Piece("text~cd"));
    // A line starts at 10: two letters reach 30, the picture of 40 reaches 70 and two more letters
    // reach 90, the width. The text stands 10 lower to be centred on the higher picture, and the
    // line is 2 higher than the picture, which makes 42.
    EXPECT_THAT(Shown(), ElementsAre("ab 10 -10", "square 30 0", "cd 70 -10"));
    EXPECT_EQ(Size(), glm::ivec2(90, 42));
    EXPECT_EQ(view->GetHeight(), 42);
    const auto picture = Pieces()[1]->Get<WidgetSprite>();
    EXPECT_EQ(glm::ivec2(picture->Width(), picture->Height()), glm::ivec2(40));
    // The next message takes the pieces of this one.
    const auto asked = bundles->asked.size();
    view->SetContent(Piece("text~a") + Piece("image~Small~wide") + Piece("image~Small~wide") + Piece("text~b"));
    EXPECT_THAT(Shown(), testing::Contains("wide 20 0"));
    EXPECT_EQ(bundles->asked.size(), asked + 2);  // one more picture, and its atlas
    view->SetContent("");
    EXPECT_THAT(Pieces(), IsEmpty());
    // An empty message takes the pieces away, but the background keeps its height.
    EXPECT_EQ(Size().y, 42);
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST_F(RichTexts, LongOnesAreBrokenAndKeepTheirColours) {
    view->MaxLineWidth = 60;
    view->SetContent(Piece("text~[FF0000]aaa bbb ccc[-]") + Piece("image~Small~square") + Piece("text~d"));
    // At 60 a second word would end at 80, so each word gets its own line, loses the space before
    // it and is wrapped in the colour tags again. Text lines are 22 high. The picture starts at
    // -66 and the letter after it, centred, at -76.
    EXPECT_THAT(Shown(), ElementsAre("[FF0000]aaa[-] 10 0", "[FF0000]bbb[-] 10 -22", "[FF0000]ccc[-] 10 -44",
                                     "square 10 -66", "d 50 -76"));
    // Three text lines and one with a picture: 3 * 22 + 42 = 108.
    EXPECT_EQ(Size(), glm::ivec2(60, 108));
    // A character that would stick out begins the next line.
    view->MaxLineWidth = 65;
    view->SetContent(Piece("text~aaaaa") + Piece("text~bb") + Piece("text~ccc") + Piece("text~ d"));
    // After "aaaaa" ends at 60 the first b would reach 70, beyond 65, so "bb" starts a line. The
    // space at 60 sticks out as well but stays at the end of its line, and the d behind it moves
    // on.
    EXPECT_THAT(Shown(), ElementsAre("aaaaa 10 0", "bb 10 -22", "ccc 30 -22", " 60 -22", "d 10 -44"));
    // Nobody has less room than one character.
    view->MaxLineWidth = 11;
    view->SetContent(Piece("text~ab") + Piece("text~c"));
    // Beside the margin of 10 there is just 1 unit of room. A line still takes one character, or
    // breaking the text would not come to an end.
    EXPECT_THAT(Shown(), ElementsAre("a 10 0", "b 10 -22", "c 10 -44"));
}

TEST_F(RichTexts, AreAlignedWithTheirBubble) {
    struct Case {
        TextImageView::Align align;
        std::string content;
        std::string first;
        int left, right;
    };
    using Align = TextImageView::Align;
    // The long message has 18 letters, which fill the line from 10 to 190, so its " bb" must be
    // broken off.
    const std::string word = Piece("text~ab"), longer = Piece("text~" + std::string(18, 'a') + " bb");
    // The word with its margin is 30 wide, so Right puts it at 200 - 30 = 170 and Middle at half
    // of that, 85. In the last case the second line is the widest, 10 + 130 = 140, and moves the
    // whole message by 60: the first piece goes from 10 to 70. The bubble's left edge is 20 before
    // the first piece under Right, and its right offset is 20 for one line and 30 for broken ones.
    const Case cases[] = {
        {Align::Left, word, "ab 10 0", -20, 20},
        {Align::Middle, word, "ab 85 0", 65, -75},
        {Align::Right, word, "ab 170 0", 150, 20},
        {Align::Left, longer, "aaaaaaaaaaaaaaaaaa 10 0", -20, 20},
        {Align::Right, longer, "aaaaaaaaaaaaaaaaaa 10 0", -10, 30},
        {Align::Right, Piece("text~aaaaaaa") + Piece("text~bbbb bbbbbbbbbbbbb"), "aaaaaaa 70 0", 50, 30},
    };
    view->MaxLineWidth = 200;
    view->BackSprite = NewNode("Bubble", view->GetNode())->Add<WidgetSprite>();
    for (const Case& c : cases) {
        view->mRightAlign = c.align;
        view->SetContent(c.content);
        EXPECT_EQ(Shown()[0], c.first);
        EXPECT_EQ(view->BackSprite->leftAnchor.absolute, c.left) << c.first;
        EXPECT_EQ(view->BackSprite->rightAnchor.absolute, c.right) << c.first;
    }
}

TEST_F(RichTexts, TheBackgroundHasRoomForLettersOfWholeUnits) {
    view->FontSize = 15;  // the letters are 7.5 wide
    view->SetContent(Piece("text~abc") + Piece("text~d"));
    EXPECT_THAT(Shown(), ElementsAre("abc 10 0", "d 33 0"));
    // Each letter is counted as 8 whole units, so the width is 42 although the last letter, from
    // 33 on, ends at 40.5.
    EXPECT_EQ(Size().x, 10 + 4 * 8);
}

TEST_F(RichTexts, LengthsCountAsScriptsCountThem) {
    // Lengths are counted in UTF-16 units: the Chinese character is one and the emoji two. With
    // "text" and the separator that makes 6 and 5 + 2 + 1 = 8, where UTF-8 bytes would be 8 and
    // 10.
    view->SetContent(Record("text\b海", 6) + Record("0", 1) + Record("text\b😀a", 8) + Record("0", 1) + Piece("text~b"));
    EXPECT_THAT(Shown(), ElementsAre("海 10 0", "😀a 20 0", "b 40 0"));
    // The line break becomes a visible backslash and n, so the first piece has four letters and
    // the next starts at 50. The url tags are dropped, a piece of an unknown kind is passed over,
    // and the last one is not shown because no touch id follows it.
    view->SetContent(Piece("textn~a\nb") + Piece("text~[url=x]c[/url]") + Piece("odd~x") + Record("text\bd", 6));
    EXPECT_THAT(Shown(), ElementsAre("a\\nb 10 0", "c 50 0"));
}

TEST_F(RichTexts, DamagedOnesShowWhatWasRead) {
    // A negative length, too few digits, a length beyond the end and a character that is no digit.
    // The error is thrown after the pieces before the damage have been placed, so "ab" stays.
    for (const std::string damage : {"-03abc", "0", "009ab", "00x"}) {
        EXPECT_THROW(view->SetContent(Piece("text~ab") + damage), FormatError) << damage;
        EXPECT_THAT(Shown(), ElementsAre("ab 10 0")) << damage;
    }
    // Here the lengths are right but a field is missing or is no number. The piece behind the
    // damaged one is not shown either.
    for (const char* damage : {"text", "image~Small", "voice~x"}) {
        EXPECT_THROW(view->SetContent(Piece("text~ab") + Piece(damage) + Piece("text~c")), FormatError) << damage;
        EXPECT_THAT(Shown(), ElementsAre("ab 10 0")) << damage;
    }
    // An atlas that cannot be found is logged and does not throw.
    view->SetContent(Piece("image~../Small~square"));
    EXPECT_THAT(log.Take(), ElementsAre("error CreateImage resObj is null ; bundle:UI/AtlasNew/../Small.asset"));
}

TEST_F(RichTexts, TouchesAreTold) {
    view->SetContent(Piece("text~ab", "hero") + Piece("text~c") + Piece("image~Small~square", "7") +
                     Piece("image~Small~square"));
    const auto pieces = Pieces();
    const auto collider = pieces[0]->Get<BoxCollider>();
    EXPECT_TRUE(collider->Enabled());
    // The label is 20 by 20 and hangs from its top left corner, so its middle is 10 to the right
    // and 10 down.
    EXPECT_EQ(collider->center, glm::vec3(10, -10, 0));
    EXPECT_FALSE(pieces[1]->Get<BoxCollider>()->Enabled());
    pieces[0]->Get<TextImageNodeLable>()->OnClickNode();
    for (const int place : {2, 3}) pieces[place]->Get<TextImageNodeSprite>()->OnClickNode();
    // A text calls the function named by CallBackFunc, a picture calls UIChatButtonChatLink. The
    // picture with the id "0" tells nothing.
    EXPECT_THAT(Calls(), ElementsAre("text hero", "link 7"));
}

TEST_F(RichTexts, VoicesHaveWavesAndALength) {
    // From 0 to 10 seconds the width grows by 4 a second, 80 to 120. At that rate 45 seconds would
    // need 260, but the width ends at 200.
    for (const auto& [seconds, width] : {std::pair("0", 80), {"10", 120}, {"45", 200}}) {
        view->SetContent(Piece(std::string("voice~") + seconds));
        EXPECT_EQ(Pieces()[0]->Get<Widget>()->Width(), width);
    }
    view->mRightAlign = TextImageView::Align::Right;
    view->SetContent(Piece("voice~12"));
    const auto node = Pieces()[0];
    EXPECT_EQ(node->FindPath("Time")->Get<WidgetLabel>()->Text(), "12''");
    EXPECT_FALSE(node->FindPath("Others")->Active());
    const auto voice = node->Get<TextImageNodeVoice>();
    // Gives 1 for the first wave and 2 for the second, so 3 means that both are visible.
    const auto shown = [&] { return node->FindPath("Mine/1")->Active() * 1 + node->FindPath("Mine/2")->Active() * 2; };
    voice->SetVoiceAnimState(true);
    std::vector<int> waves;
    for (int i = 0; i < 4; ++i) {
        loop.Step(0.17f);
        waves.push_back(shown());
    }
    EXPECT_THAT(waves, ElementsAre(3, 3, 1, 3));
}

TEST_F(RichTexts, AVoiceBehindALongTextStandsInTheMessage) {
    view->mRightAlign = TextImageView::Align::Right;
    view->SetContent(Piece("text~" + std::string(30, 'a') + " " + std::string(30, 'b')) + Piece("voice~45"));
    const auto voice = Pieces().back();
    // The voice comes after broken lines and must still end exactly at the right edge of the
    // message, not be pushed out by the text before it.
    EXPECT_EQ(voice->LocalPosition().x + static_cast<float>(voice->Get<Widget>()->Width()),
              static_cast<float>(view->MaxLineWidth));
}

TEST_F(RichTexts, ScriptsSayWhetherAVoiceIsPlayed) {
    view->GetNode().Add<PlayVoiceAnim>();
    const auto cell = view->GetNode().Add<LuaBindCell>();
    cell->PropertyName = "PlayVoiceAnim";
    cell->CreateBind("W");
    view->mRightAlign = TextImageView::Align::Right;
    const auto isPlayed = [&](double value) {
        LuaBindManager::SetChanges({{cell->GetBindId(), value}});
        bool hasMoved = false;
        // Four steps of 0.17 s are enough for the second wave to disappear once, as the test of
        // the waves shows. The flag gathers this over the steps because the wave is back by the
        // last one.
        for (int i = 0; i < 4; ++i) {
            loop.Step(0.17f);
            hasMoved |= !Pieces()[0]->FindPath("Mine/2")->Active();
        }
        return hasMoved;
    };
    view->SetContent(Piece("voice~12"));
    EXPECT_FALSE(isPlayed(0));
    EXPECT_TRUE(isPlayed(1));
    // A message without a voice comes between, so the next voice must start although the bound
    // value is 1 again, the same as the last time it was set.
    view->SetContent(Piece("text~a"));
    loop.Step();
    view->SetContent(Piece("voice~7"));
    EXPECT_TRUE(isPlayed(1)) << "the next message is played, too";
    EXPECT_FALSE(isPlayed(2));
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST_F(RichTexts, PiecesLeaveTheWarpAndFollowTheDepth) {
    view->GetNode().Add<UIWidgetBlend>();
    view->SetContent(Piece("text~ab"));
    const auto label = Pieces()[0]->Get<Widget>();
    EXPECT_FALSE(label->onGeometryApplyTransform.IsEmpty());
    view->BackGround->SetDepth(50);
    loop.Step();
    EXPECT_EQ(label->Depth(), 51);
    view->SetContent("");
    // The label has left the message for the pool but can still be asked. If its handler stayed, a
    // later user of the piece would be bent by a blend it does not belong to.
    EXPECT_TRUE(label->onGeometryApplyTransform.IsEmpty());
}

TEST_F(RichTexts, NoticesRunAcrossAndTellTheirEndOnce) {
    Run("UI_Main = {ScrollMsgOver = function() Note('over') end}  function Done() Note('done') end");
    const auto plain = NewNode("Notice", root->list[0])->Add<SystemNoticeLogic>();
    plain->Content = NewNode("Text", plain->GetNode())->Add<WidgetLabel>();
    plain->Content->SetWidth(300);
    plain->Speed = 100;
    plain->ShowNoticeInfo("ab");
    loop.Step(0.2f);
    // Together with the first step this is 4.7 s, or 470 units at speed 100, and the text is still
    // on its way. Three more steps make 5.6 s, in which it must leave and tell its end.
    for (int i = 0; i < 15; ++i) loop.Step(0.3f);
    EXPECT_THAT(Calls(), IsEmpty());
    for (int i = 0; i < 3; ++i) loop.Step(0.3f);
    EXPECT_THAT(Calls(), ElementsAre("over"));
    EXPECT_FALSE(plain->GetNode().Active());

    const auto notice = NewNode("Notice", root->list[0])->Add<SystemNoticeForTextImage>();
    notice->Content = view;
    notice->LuaCallBack = "Done";
    notice->ShowNoticeInfo(Piece("text~ab"));
    for (int i = 0; i < 8; ++i) loop.Step(0.1f);
    const float before = view->GetNode().LocalPosition().x;
    // The text waits at 190 and then runs to the left; after 0.8 s it has already started.
    EXPECT_LT(before, 190);
    // A new notice interrupts the first, which therefore does not tell its end. The damage is
    // logged here instead of thrown, and the readable part is shown: 0.4 s later it still waits at
    // the start, and a single "done" follows.
    notice->ShowNoticeInfo(Piece("text~abcd") + "damaged");
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("has no length")));
    for (int i = 0; i < 4; ++i) loop.Step(0.1f);
    EXPECT_EQ(view->GetNode().LocalPosition().x, 190);
    for (int i = 0; i < 30; ++i) loop.Step(0.1f);
    EXPECT_THAT(Calls(), ElementsAre("done"));
    // Texts that fit do not move.
    notice->isLeftMove = true;
    notice->ShowNoticeInfo(Piece("text~ab"));
    for (int i = 0; i < 7; ++i) loop.Step(0.1f);
    EXPECT_EQ(view->GetNode().LocalPosition().x, 0);
    EXPECT_THAT(Calls(), ElementsAre("done"));
}

TEST_F(RichTexts, NoticesOfHiddenTabsShowWhenTheseOpen) {
    const auto tab = NewNode("Tab", root->list[0]);
    tab->SetActive(false);
    const auto notice = NewNode("Notice", tab)->Add<SystemNoticeForTextImage>();
    view->GetNode().SetParent(notice->GetNode(), Keep::LocalPose);
    notice->Content = view;
    notice->isLeftMove = true;
    notice->ShowNoticeInfo(Piece("text~ab"));
    // No step comes after this, so the text must have its place as soon as the tab opens.
    tab->SetActive(true);
    EXPECT_EQ(view->GetNode().LocalPosition().x, 0);
}

TEST_F(RichTexts, TypewritersShowLineByLine) {
    const auto typewriter = NewNode("Typewriter", root->list[0])->Add<TypewriterEffectEx>();
    std::vector<Ref<WidgetLabel>> labels;
    for (int i = 0; i < 2; ++i) {
        labels.push_back(NewNode("Line", typewriter->GetNode())->Add<WidgetLabel>());
        labels.back()->SetFontSize(24);
    }
    int ends = 0;
    typewriter->onFinished = {WidgetEventDelegate([&] { ++ends; })};
    // Both a written backslash and n and a real line break part the lines, which gives three lines
    // for two labels. The third is not shown, and the end is told once.
    typewriter->SetContent("one\\ntwo\nthree");
    typewriter->ResetToBeginning();
    std::vector<std::string> shown;
    for (int i = 0; i < 5; ++i) {
        // Noted before the step, so the first entry shows that the reset alone already writes the
        // first line.
        shown.push_back(labels[0]->Text() + "," + labels[1]->Text() + "," + std::to_string(ends));
        loop.Step();
    }
    EXPECT_THAT(shown, ElementsAre("one,,0", "one,,0", "one,two,0", "one,two,0", "one,two,1"));
    EXPECT_EQ(ends, 1);
    typewriter->SetContent("a");
    EXPECT_FALSE(labels[1]->GetNode().Active());
    typewriter->Finish();
    EXPECT_EQ(labels[0]->Text(), "a");
    // A label may be destroyed while the typewriter still lists it; the remaining one must go on
    // working.
    DestroyNow(labels[1]->GetNode());
    typewriter->SetContent("b\nc");
    typewriter->Finish();
    EXPECT_EQ(labels[0]->Text(), "b");

    const auto tween = labels[0]->GetNode().Add<TweenLabelTextOneByOne>();
    tween->from = "> ";
    tween->to = "海上b";
    // 0.7 of three characters is 2.1, so two are shown. Counting the 7 bytes instead would cut the
    // second character in two.
    tween->Sample(0.7f, false);
    EXPECT_EQ(labels[0]->Text(), "> 海上");
}

TEST_F(RichTexts, TextsOfSeveralValuesAndTextsThatSlide) {
    const auto node = NewNode("Texts", root->list[0]);
    const auto label = node->Add<WidgetLabel>();
    const auto texts = node->Add<MoreStringLogic>();
    texts->Label = label;
    texts->NeedCount = 2;
    texts->Format = "{1}/{0}";
    texts->SetString(0, "a");
    // The same index again replaces its value and does not count as the second one, so the label
    // stays empty until index 1 is set.
    texts->SetString(0, "b");
    EXPECT_EQ(label->Text(), "");
    texts->SetString(1, "c");
    EXPECT_EQ(label->Text(), "c/b");
    texts->SetString(2, "d");
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("MoreStringLogic index overflow! name=Texts,index=2,value = d")));

    const auto slide = node->Add<LabelMoveAnimator>();
    slide->Content = label;
    label->SetWidth(110);
    // The text moves by half of what sticks out, in whole units: (110 - 100) / 2 = 5, while for
    // 109 the rest of 1 gives 0.
    for (const auto& [length, way] : {std::pair(100, 5), {109, 0}}) {
        slide->MaxLength = length;
        slide->LabelChangeStateInit("abc");
        float farthest = 0;
        for (int i = 0; i < 60; ++i) {
            loop.Step();
            farthest = std::min(farthest, node->LocalPosition().x);
        }
        EXPECT_EQ(farthest, -way);
    }
}

}  // namespace
