#include "engine/base/Log.h"
#include "engine/platform/Device.h"
#include "engine/widget/WidgetAtlas.h"
#include "engine/widget/WidgetHooks.h"
#include "engine/widget/WidgetInput.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTypes.h"
#include "engine/widget/WidgetTypewriterEffect.h"
#include "tests/engine/input/ScreenKeyboard.h"
#include "tests/engine/widget/Ui.h"

using namespace engine;
using testing::ElementsAre;

namespace {

class Writing : public Ui {
protected:
    // The hooks refer to local variables of the tests, so none may stay behind for the next one.
    ~Writing() override { WidgetHooks::Current() = {}; }

    Ref<WidgetInput> AddInput(WidgetInput::Validation validation = WidgetInput::Validation::Nothing) {
        // What the label says before the input is added becomes the text that shows while the
        // field is empty.
        const auto label = AddLabel("Your name");
        const auto input = label->GetNode().Add<WidgetInput>();
        input->validation = validation;
        return input;
    }
    void Type(const std::string& text) {
        Input::Current().Push({.kind = InputEvent::Kind::Text, .text = text});
        loop.Step(0.1f);
    }
    void Hit(Key key) {
        Input::Current().Push({.kind = InputEvent::Kind::KeyDown, .key = key});
        // Down and up arrive in one frame, so the key must be noticed although it is no longer
        // held when the frame is handled.
        Input::Current().Push({.kind = InputEvent::Kind::KeyUp, .key = key});
        loop.Step(0.1f);
        loop.Step(0.1f);
    }
};

TEST_F(Writing, ALabelHasItsSizeInsideTheSetter) {
    const auto label = AddLabel("abcd");
    EXPECT_EQ(glm::ivec2(label->Width(), label->Height()), glm::ivec2(40, 20));
    label->SetText("海上\n风");
    EXPECT_EQ(glm::ivec2(label->Width(), label->Height()), glm::ivec2(40, 40));

    label->SetOverflow(WidgetLabel::Overflow::ResizeHeight);
    label->SetText("一二三四五");
    // Two characters of 20 fit into a width of 40, so five need three lines of 20.
    EXPECT_EQ(glm::ivec2(label->Width(), label->Height()), glm::ivec2(40, 60));

    label->SetOverflow(WidgetLabel::Overflow::ShrinkContent);
    label->SetSize(40, 20);
    label->SetText("一二三四");
    // The text would need a width of 80. It is neither cut nor wrapped, and the label keeps its
    // size, so the letters have to shrink.
    EXPECT_EQ(label->ProcessedText(), "一二三四");
    EXPECT_EQ(label->Height(), 20);

    label->SetFontSize(INT_MAX);
    label->SetSpacingY(INT_MAX);
    label->SetOverflow(WidgetLabel::Overflow::ResizeFreely);
    label->SetText("a\nb\nc");
    // Three lines and the two gaps between them, each held to the largest size. Without that limit
    // the sum would overflow an int.
    EXPECT_EQ(label->Height(), 5 * TextSettings::Largest);
}

TEST_F(Writing, AFieldThatAnInspectorWroteIsHeeded) {
    RegisterWidgetTypes(Types::All());
    const auto label = AddLabel("ab");
    const Field& text = *Types::All().Of(*label)->FindField("mText");
    const std::string longer = "abcd";
    // Writes past the setter, so the label learns of the new text only through TellEdited.
    EXPECT_TRUE(text.Write(label.Get(), ValueTypeOf<std::string>(), &longer));
    label->TellEdited();
    EXPECT_EQ(label->ProcessedText(), "abcd");
    EXPECT_EQ(label->Width(), 40);
}

TEST_F(Writing, TextsOfTheDictionaryAndThePlayersNameReplaceWhatStandsForThem) {
    WidgetHooks::Current().playerName = [] { return std::string("Ann"); };
    WidgetHooks::Current().localText = [](int id, Ref<Node>) {
        return id == 5 ? std::optional<std::string>("Hello {name}!") : std::nullopt;
    };
    const auto label = AddLabel("start");
    label->SetDictionaryId(0);
    label->SetDictionaryId(6);
    // An id without a text, like 0 or 6 here, leaves the label as it was.
    EXPECT_EQ(label->Text(), "start");
    label->SetDictionaryId(5);
    // The placeholder stays as it is written until the label is marked as an expression.
    EXPECT_EQ(label->Text(), "Hello {name}!");
    // Emptied first, so that what shows next has to come from the dictionary again.
    label->SetText("");
    label->SetIsExpression(true);
    label->InitDictionary();
    EXPECT_EQ(label->Text(), "Hello Ann!");

    // Written text stays; the text of the dictionary shows when it is gone.
    const auto input = AddInput();
    input->SetValue("written");
    input->SetDictionaryId(5);
    EXPECT_EQ(input->label->Text(), "written");
    input->SetValue("");
    EXPECT_EQ(input->label->Text(), "Hello {name}!");
}

TEST_F(Writing, ADialogueGrowsUpwardFromSomeLineOn) {
    const auto label = AddLabel("");
    label->SetOverflow(WidgetLabel::Overflow::ResizeHeight);
    label->SetWidth(100);
    label->mDialogueMaxLine = 3;
    label->DialogueReset();
    const float first = label->GetNode().LocalPosition().y;
    label->SetText("a\nb");
    // Two lines are fewer than the limit of 3, so the label still grows around its middle.
    EXPECT_EQ(label->Pivot(), WidgetPivot::Left);
    label->SetText("a\nb\nc");
    // From the third line on the pivot is at the bottom, which makes the position that of the
    // lower edge. A fourth line leaves it in place and grows upward.
    EXPECT_EQ(label->Pivot(), WidgetPivot::BottomLeft);
    const float bottom = label->GetNode().LocalPosition().y;
    label->SetText("a\nb\nc\nd");
    EXPECT_EQ(label->GetNode().LocalPosition().y, bottom);
    label->DialogueReset();
    EXPECT_EQ(label->Pivot(), WidgetPivot::Left);
    EXPECT_EQ(label->GetNode().LocalPosition().y, first);
}

TEST_F(Writing, ATypewriterWaitsWhereTheTextSaysSo) {
    const auto label = AddLabel("Hi[d]1.5[d]you");
    const auto typewriter = label->GetNode().Add<WidgetTypewriterEffect>();
    // Ten letters a second and steps of 0.1 seconds reveal one letter in each step.
    typewriter->charsPerSecond = 10;
    bool isOver = false;
    typewriter->onFinished.emplace_back([&] { isOver = true; });
    typewriter->ResetToBeginning();
    // Hidden until the first step, so that the whole text doesn't flash up.
    EXPECT_FALSE(label->Enabled());
    std::vector<std::string> shown;
    int waited = 0;
    for (int i = 0; i < 20 && !isOver; ++i) {
        loop.Step(0.1f);
        if (shown.empty() || shown.back() != label->Text()) shown.push_back(label->Text());
        if (label->Text() == "Hi") ++waited;
    }
    EXPECT_THAT(shown, ElementsAre("H", "Hi", "Hiy", "Hiyo", "Hiyou"));
    // The pause of 1.5 seconds takes 15 steps, and the step in which "Hi" appears makes 16.
    EXPECT_NEAR(waited, 16, 1);

    // One that is cut off begins with its whole text, pauses and all.
    label->SetText("a[d]0.1[d]bc");
    typewriter->ResetToBeginning();
    loop.Step(0.1f);
    // The label shows only a part at this moment; the reset has to bring back the full text and
    // not take that part for the whole.
    typewriter->ResetToBeginning();
    EXPECT_EQ(label->Text(), "a[d]0.1[d]bc");

    // At the ends of lines and sentences it may wait, too.
    typewriter->delayOnNewLine = typewriter->delayOnPeriod = 0.5f;
    for (const std::string text : {"a\nb", "a.b"}) {
        label->SetText(text);
        typewriter->ResetToBeginning();
        for (int i = 0; i < 5; ++i) loop.Step(0.1f);
        // Half a second is enough for two characters but not for the pause behind the second.
        // After a whole second the rest is there.
        EXPECT_EQ(label->Text(), text.substr(0, 2));
        for (int i = 0; i < 5; ++i) loop.Step(0.1f);
        EXPECT_EQ(label->Text(), text);
    }

    label->SetText("again and again");
    typewriter->ResetToBeginning();
    loop.Step(0.1f);
    typewriter->Finish();
    EXPECT_EQ(label->Text(), "again and again");

    label->SetText("at once");
    typewriter->ResetToBeginning();
    // No step has run yet, so Finish also has to show the label that the reset has hidden.
    typewriter->Finish();
    EXPECT_TRUE(label->Enabled());
    EXPECT_EQ(label->Text(), "at once");

    // Shown again, the label keeps what it shows now, and the end is not told again.
    label->SetText("another text");
    isOver = false;
    typewriter->GetNode().SetActive(false);
    typewriter->GetNode().SetActive(true);
    loop.Step(0.1f);
    EXPECT_EQ(label->Text(), "another text");
    EXPECT_FALSE(isOver);
}

TEST_F(Writing, AHiddenTypewriterGoesOnWhenItShowsAgain) {
    const auto label = AddLabel("abcdef");
    const auto typewriter = label->GetNode().Add<WidgetTypewriterEffect>();
    typewriter->charsPerSecond = 10;
    loop.Step(0.1f);
    EXPECT_EQ(label->Text(), "a");
    for (const bool isShown : {false, true}) {
        typewriter->GetNode().SetActive(isShown);
        loop.Step(0.1f);
    }
    // Three tenths of a second make three letters: the one spent hidden counts as well.
    EXPECT_EQ(label->Text(), "abc");
}

TEST_F(Writing, ATypewriterHeedsColors) {
    const auto label = AddLabel("[d]0.5[d]a[FF0000][d]0.5[d]b[-]c");
    const auto typewriter = label->GetNode().Add<WidgetTypewriterEffect>();
    typewriter->charsPerSecond = 10;
    typewriter->fadeInTime = 0.1f;
    // Letters still to come keep their places, so each row has three characters from the start.
    typewriter->keepFullDimensions = true;
    // A letter for each character: white, red or hidden.
    std::vector<std::string> seen;
    int waited = 0;
    for (int i = 0; i < 18; ++i) {
        loop.Step(0.1f);
        // Lay is given only the text, so the font, size and colours have to be set from this label
        // first.
        label->UpdateTextSettings();
        std::string row;
        for (const PlacedCharacter& character : WidgetText::Lay(label->ProcessedText()).characters)
            row += character.color.a == 0 ? '.' : character.color.g == 0 ? 'R' : 'W';
        if (seen.empty() || seen.back() != row) seen.push_back(row);
        if (row == "...") ++waited;
    }
    EXPECT_THAT(seen, ElementsAre("...", "W..", "WR.", "WRW"));
    // The pause of 0.5 seconds at the start is five steps.
    EXPECT_NEAR(waited, 5, 1);
}

TEST_F(Writing, AnInputTakesWhatIsTyped) {
    const auto input = AddInput();
    std::vector<std::string> submitted;
    input->onSubmit.emplace_back([&] { submitted.push_back(WidgetInput::current->Value()); });
    // Nothing has the keyboard yet, so this text is lost.
    Type("not selected");
    EXPECT_EQ(input->label->Text(), "Your name");
    input->SetIsSelected(true);
    Type("海ab");
    Hit(Key::Left);
    Hit(Key::Backspace);
    Type("…");
    // Left puts the caret before "b", Backspace takes the "a", and the dots go in behind the first
    // character. All of it moves by characters, though 海 has three bytes.
    EXPECT_EQ(input->Value(), "海…b");
    input->Select(0, input->Value().size());
    // Typing replaces what is selected.
    Type("new");
    EXPECT_EQ(input->label->Text(), "new");
    Hit(Key::Return);
    EXPECT_THAT(submitted, ElementsAre("new"));
    input->SetValue("");
    input->SetIsSelected(false);
    EXPECT_EQ(input->label->Text(), "Your name");
}

TEST_F(Writing, ATapBringsBackTheKeyboardThatThePlayerHasPutAway) {
    const auto input = AddInput();
    MakeTouchable(input->GetNode().Get<WidgetLabel>());
    for (int i = 0; i < 2; ++i) {
        Tap({5, 0});
        // The exchange reads the flag and clears it, which plays the part of the player who puts
        // the keyboard away. The second tap finds the field selected already and must still bring
        // the keyboard back.
        EXPECT_TRUE(std::exchange(isKeyboardShown, false));
    }
    Tap({300, 300});
    EXPECT_FALSE(isKeyboardShown);
}

TEST_F(Writing, KeysGoToWhoeverHasTheKeyboardThen) {
    const auto name = AddInput(), word = AddInput();
    int submits = 0;
    word->onSubmit.emplace_back([&] { ++submits; });
    // Moves the keyboard on in the middle of the frame, between Return and "sea".
    name->onSubmit.emplace_back([&] { word->SetIsSelected(true); });
    // Gives the keyboard up at the first change, so "gull" reaches nobody.
    word->onChange.emplace_back([&] { word->SetIsSelected(false); });
    name->SetIsSelected(true);
    // All come in one slow frame.
    using enum InputEvent::Kind;
    for (const InputEvent& event : {InputEvent{.kind = Text, .text = "Anna"},
                                    {.kind = KeyDown, .key = Key::Return},
                                    {.kind = Text, .text = "sea"},
                                    {.kind = Text, .text = "gull"}})
        Input::Current().Push(event);
    for (int i = 0; i < 3; ++i) loop.Step(0.25f);
    EXPECT_EQ(name->Value(), "Anna");
    EXPECT_EQ(word->Value(), "sea");
    // The Return belongs to the first field and must not submit the second as well, though that
    // one is selected in the same frame.
    EXPECT_EQ(submits, 0);
}

TEST_F(Writing, TextsGoThroughTheClipboard) {
    const auto input = AddInput();
    input->SetIsSelected(true);
    Type("海燕");
    // Only pressed and never released, so it is held for all the letters below.
    Input::Current().Push({.kind = InputEvent::Kind::KeyDown, .key = Key::Control});
    // Select all, cut, and paste twice, which doubles the text.
    for (const char letter : {'a', 'x', 'v', 'v'}) Hit(static_cast<Key>(letter));
    EXPECT_EQ(input->Value(), "海燕海燕");
    input->inputType = WidgetInput::InputType::Password;
    for (const char letter : {'a', 'c'}) Hit(static_cast<Key>(letter));
    // A password isn't copied: the clipboard still has what was cut before, not the four
    // characters of the field.
    EXPECT_EQ(ThisDevice().clipboard(), "海燕");
}

TEST_F(Writing, ALongLineMovesWithTheCaret) {
    const auto input = AddInput();
    const auto label = input->label;
    label->SetOverflow(WidgetLabel::Overflow::ClampContent);
    label->SetSize(102, 30);
    MakeTouchable(label);
    input->SetIsSelected(true);
    Type("abcdefghijklmno");
    // Ten letters of 10 fit into 102. The caret stands behind the last letter, so the last ten are
    // shown.
    EXPECT_EQ(label->Text(), "fghijklmno");
    const glm::vec2 origin = label->TextOrigin();
    input->SetValue("");
    EXPECT_EQ(label->TextOrigin(), origin);  // the caret stays in its line
    Type("abcdefghijklmno");
    Hit(Key::Home);
    EXPECT_EQ(label->Text(), "abcdefghij");
    // Between the third and the fourth letter.
    Tap({-22, 0});
    EXPECT_EQ(input->Caret(), 3u);
    Press({-22, 0});
    // 8 is nearest to the gap behind the sixth letter. The drag selects "def", which the next
    // letter typed replaces.
    Move({8, 0});
    Release({8, 0});
    Type("_");
    EXPECT_EQ(input->Value(), "abc_ghijklmno");

    input->inputType = WidgetInput::InputType::Password;
    input->SetValue("海ab");
    // One star for each character, not for each byte.
    EXPECT_EQ(label->Text(), "***");
    Hit(Key::Left);
    Hit(Key::Backspace);
    EXPECT_EQ(input->Value(), "海b");
}

TEST_F(Writing, TheCaretStandsInACentredText) {
    const auto input = AddInput();
    const auto label = input->label;
    label->SetOverflow(WidgetLabel::Overflow::ClampContent);
    label->SetSize(200, 20);
    MakeTouchable(label);
    input->SetIsSelected(true);
    Type("abcd");
    const auto caret = label->GetNode().FindPath("Input Caret")->Get<Widget>();
    // Four letters are 40 wide and reach from -20 to 20, so the caret behind the last stands at
    // 20.
    EXPECT_EQ(caret->Geometry().vertices.at(BottomLeft).x, 20);
    // The gap behind the first letter is at -10, and the caret goes to the nearest gap.
    Tap({-9, 0});
    EXPECT_EQ(input->Caret(), 1u);
}

TEST_F(Writing, LinesBreakWhereverTheyAreWritten) {
    const auto input = AddInput();
    const auto label = input->label;
    label->SetOverflow(WidgetLabel::Overflow::ResizeHeight);
    label->SetWidth(50);
    label->SetPivot(WidgetPivot::TopLeft);
    label->GetNode().SetLocalPosition({0, 0, 0});
    input->multiLine = true;
    input->SetIsSelected(true);
    Type("one two\nsix");
    // In a field of several lines Return writes a line break.
    Hit(Key::Return);
    EXPECT_EQ(input->Value(), "one two\nsix\n");
    // Five letters fit into 50, so "one two" wraps at the blank. With "six" and the empty line
    // behind the last break there are four lines of 20.
    EXPECT_EQ(label->Height(), 80);
    // Done only now, as the collider has to cover the height that the text has reached.
    MakeTouchable(label);
    // In the second line, which begins behind the blank.
    Tap({11, -30});
    // The second line begins with the "t" at index 4, and 11 is nearest to the gap behind it.
    EXPECT_EQ(input->Caret(), 5u);
    Tap({49, -50});
    // The far end of the third line lies behind "six" and before the break, which is index 11.
    EXPECT_EQ(input->Caret(), 11u);
}

TEST_F(Writing, InputsRefuseWhatDoesNotBelong) {
    using enum WidgetInput::Validation;
    struct Case {
        WidgetInput::Validation validation;
        std::string typed, taken;
    };
    WidgetHooks::Current().checkNameBox = [](char32_t character) { return character == U'海'; };
    // Each row gives what is typed and what is left of it. A minus counts only at the front of a
    // number, and a second point is dropped.
    for (const Case& c : {Case{Nothing, "a_1", "a_1"}, Case{Integer, "-1.5-2", "-152"}, Case{Float, "-1.5.2", "-1.52"},
                          Case{Alphanumeric, "a_B1é", "aB1"}, Case{Username, "Ab_1", "ab1"},
                          Case{Name, " Ann--O'Brien é", "Ann-O'Brien é"}, Case{Filename, "a/b:c.txt", "abc.txt"},
                          Case{PlayerName, "Az7·_海洋", "Az7·海"}, Case{ChatBox, "a/_", "a/_"}}) {
        const auto input = AddInput(c.validation);
        int tips = 0;
        input->tipCallback = [&] { ++tips; };
        input->Insert(c.typed);
        EXPECT_EQ(input->Value(), c.taken);
        // The tip comes exactly when something was refused, which shows as fewer bytes.
        EXPECT_EQ(tips > 0, c.typed.size() != c.taken.size()) << c.typed;
    }
    const auto input = AddInput();
    input->characterLimit = 2;
    input->Insert("海上风");
    // The limit counts characters; these two have six bytes.
    EXPECT_EQ(input->Value(), "海上");
}

TEST_F(Writing, AnAtlasIsHeldUntilTheNextOneIsThere) {
    std::vector<std::string> calls;
    std::vector<std::function<void(std::shared_ptr<Asset>)>> waiting;
    WidgetHooks::Current().load = [&](const std::string& path, std::function<void(std::shared_ptr<Asset>)> loaded) {
        // Keeps the first letter behind the last slash. Without a slash, rfind gives npos, and
        // adding 1 wraps to 0, the start of the path.
        calls.push_back("+" + path.substr(path.rfind('/') + 1, 1));
        // The answers are kept, so the test can give them late, in another order or with nothing.
        waiting.push_back(std::move(loaded));
    };
    WidgetHooks::Current().unload = [&](const std::string& path) {
        calls.push_back("-" + path.substr(path.rfind('/') + 1, 1));
    };
    const auto sprite = AddWidget<WidgetSprite>("sprite");
    const auto a = std::make_shared<WidgetAtlas>(), c = std::make_shared<WidgetAtlas>();
    sprite->SetAtlas("A", "one");
    // The atlas is on its way already, so it isn't loaded again; only the name changes, and the
    // later one wins.
    sprite->SetAtlas("A", "two");
    waiting[0](a);
    EXPECT_EQ(sprite->uiAtlas(), a);
    EXPECT_EQ(sprite->SpriteName(), "two");
    EXPECT_THAT(calls, ElementsAre("+A"));

    sprite->SetAtlas("B", "");
    sprite->SetAtlas("C", "");
    waiting[2](c);
    // B was overtaken by C, so it is given back and not shown when it arrives at last.
    waiting[1](std::make_shared<WidgetAtlas>());
    EXPECT_EQ(sprite->uiAtlas(), c);
    EXPECT_EQ(sprite->SpriteName(), "two");
    sprite->SetAtlas("D", "");
    // A load that fails leaves the old atlas in place.
    waiting[3](nullptr);
    EXPECT_EQ(sprite->uiAtlas(), c);
    // A copy shows the same atlas, and gives back nothing.
    RegisterWidgetTypes(Types::All());
    const Ref<Node> copy = Instantiate(sprite->GetNode());
    EXPECT_EQ(copy->Get<WidgetSprite>()->uiAtlas(), c);
    DestroyNow(copy);
    DestroyNow(sprite->GetNode());
    // Every load has one unload. A goes only after C was asked for, D goes although it failed, and
    // C goes with the sprite, not with its copy.
    EXPECT_THAT(calls, ElementsAre("+A", "+B", "+C", "-A", "-B", "+D", "-D", "-C"));
}

}  // namespace
