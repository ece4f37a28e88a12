/*
 * Checks the single fields from which the inspector is built: numbers, texts, popups, masks and a
 * shared style. The drawn function passes a variable in and stores what comes back, as callers of
 * these fields do. A value therefore changes during a frame, and the tests compare both the
 * variable and the text that the field shows. The focus is on half-typed input, borders of ranges
 * and values without a name.
 */
#include <gmock/gmock.h>

#include "client/inspector/Popup.h"
#include "engine/base/Numbers.h"
#include "engine/object/Layers.h"
#include "tests/client/inspector/Shown.h"

using namespace engine;
using namespace client;
using testing::ElementsAre;

namespace {

// Fast and Quick share the value 2, and the values are not in rising order. Both matter to a
// popup, which has to find a name for a value and a value for an entry.
enum class Mode { Off, Slow = 3, Fast = 2, Quick = 2 };
BOOST_DESCRIBE_ENUM(Mode, Off, Slow, Fast, Quick)
enum class Flags { A = 1, B = 2, C = 4 };
BOOST_DESCRIBE_ENUM(Flags, A, B, C)

class InspectorFields : public Shown {
protected:
    // The popups find the names of the entries through the registered types.
    InspectorFields() {
        Types::All().Add<Mode>();
        Types::All().Add<Flags>();
    }
};

TEST_F(InspectorFields, NumbersCountAsSoonAsTheyAreNumbers) {
    float real = 3;
    int whole = 12;
    float other = 7;
    Draw([&] {
        other = Utility::FloatField(other);
        gui::Label("real");
        real = Utility::FloatField(real);
        gui::Label("whole");
        whole = Utility::IntField(whole);
    });
    // "3." already reads as 3, but the text must keep its point, or the 5 typed next would make 35
    // instead of 3.5.
    tester.TypeAfter("real", "3.");
    EXPECT_EQ(real, 3);
    EXPECT_EQ(tester.After("real").text, "3.");
    tester.Type("5");
    EXPECT_EQ(real, 3.5f);
    tester.TypeAfter("real", "1e39");  // too large
    EXPECT_EQ(real, 3.5f);
    // Commas between the digits are skipped.
    tester.TypeAfter("real", "-1,000.5");
    EXPECT_EQ(real, -1000.5f);
    // A lone minus is no number, so the 12 stays and is shown again.
    tester.TypeAfter("whole", "-");
    EXPECT_EQ(whole, 12);
    EXPECT_EQ(tester.After("whole").text, "12");
    // An int ends at 2147483647. Numbers beyond it are refused and not wrapped or clamped.
    tester.TypeAfter("whole", "99999999999");
    EXPECT_EQ(whole, 12);
    tester.TypeAfter("whole", " -7");
    EXPECT_EQ(whole, -7);
}

TEST_F(InspectorFields, ANumberIsTypedKeyByKey) {
    float real = 0;
    Draw([&] {
        gui::Label("real");
        real = Utility::FloatField(real);
    });
    for (const auto& [typed, number] : {std::pair{"1.05", 1.05f},
                                        {"0.05", 0.05f},
                                        {"-2", -2.0f},
                                        {"-0.5", -0.5f},
                                        {".25", 0.25f},
                                        {"1e-2", 0.01f},
                                        {"300.0", 300.0f}}) {
        // Every round starts from the same value, whose text is replaced by the first key.
        real = 2.35f;
        tester.Step();
        tester.TypeAfter("real", {typed[0]});
        // "1.05" passes through "1." and "1.0", both equal to 1. If the field wrote its value back
        // as "1" in between, the last key would give "15".
        for (const char* key = typed + 1; *key; ++key) tester.Type({*key});
        tester.Step();
        EXPECT_EQ(real, number);
        EXPECT_EQ(tester.After("real").text, typed);
        // The value counts again when it changes by itself, and when somebody types elsewhere.
        tester.TapAt({700, 500});
        tester.Step();
        EXPECT_EQ(tester.After("real").text, ToText(number));
    }
    // A change from outside beats the typed text, even while the field is still being edited.
    tester.TypeAfter("real", "1.0");
    real = 7;
    tester.Step();
    EXPECT_EQ(tester.After("real").text, "7");
}

TEST_F(InspectorFields, LongTextsGetAnAreaAndTooLongOnesStay) {
    // The lengths lie on both sides of a border: 15000 is still drawn, 15001 brings the message.
    // The text itself must come back unchanged in all four cases.
    for (const std::size_t length : {59, 60, 15000, 15001}) {
        std::string text(length, 'x');
        Draw([&] { text = Utility::DrawText(text); });
        EXPECT_EQ(tester.Shows("String is too long for TextMesh Generator."), length > 15000);
        EXPECT_EQ(text.size(), length);
    }
    // Three keys take the text from 59 to 62 characters, past the length at which it gets an area.
    // The keyboard must stay with the text on the way, or "b" and "c" would be lost.
    std::string text(59, 'x');
    Draw([&] {
        gui::Label("text");
        text = Utility::DrawText(text);
    });
    tester.TapAfter("text");
    tester.Press(Key::End);
    for (const char* typed : {"a", "b", "c"}) tester.Type(typed);
    EXPECT_TRUE(text.ends_with("xabc"));
}

TEST_F(InspectorFields, APopupChangesNothingUntilAnEntryIsChosen) {
    Mode mode = Mode::Fast;
    Draw([&] { mode = Utility::DrawPopup(mode); });
    // Of two names for one value the later one is shown.
    EXPECT_TRUE(tester.Shows("Quick"));
    // 17 belongs to no entry. The popup shows the bare number and hands it back unchanged, so
    // looking at an odd value does not alter it.
    mode = Mode(17);
    tester.Step();
    EXPECT_EQ(mode, Mode(17));
    tester.Tap("17");
    tester.Tap("Slow");
    EXPECT_EQ(mode, Mode::Slow);
    EXPECT_FALSE(tester.Shows("Off"));

    int layer = 20;
    SetLayerNames({"Default", "Water"});
    Draw([&] { layer = Utility::DrawLayerPopup(layer); });
    EXPECT_EQ(layer, 20);
    tester.Tap("20");
    tester.Tap("Water");
    EXPECT_EQ(layer, 1);
    EXPECT_THROW(Popup::GetPopup(nullptr, 0), std::invalid_argument);
}

// Starts with A and B, 1 + 2. Adding C completes the set, which is stored as -1 and not as 7.
// Taking A out of that leaves 2 + 4 = 6, without the bits that have no name.
TEST_F(InspectorFields, AMaskTakesValuesInAndOut) {
    int mask = 3;
    const TypeInfo* type = Types::All().Find(typeid(Flags));
    Draw([&] { mask = Utility::DrawMaskPopup(mask, type); });
    struct Click {
        const char* button;
        const char* entry;
        int mask;
    };
    for (const Click& click :
         {Click{"Mixed ...", "C", -1}, Click{"Everything", "✓ A", 6}, Click{"Mixed ...", "Nothing", 0},
          Click{"Nothing", "B", 2}, Click{"Mixed ...", "Everything", -1}}) {
        tester.Tap(click.button);
        tester.Step();
        tester.Tap(click.entry);
        EXPECT_EQ(mask, click.mask) << click.entry;
    }
}

// Reading the style again has to fill in lost backgrounds within the same object, since others may
// hold a reference to it. The ground of OnNormal is a new one, and the font size is as before.
TEST_F(InspectorFields, AStyleStaysTheSameWhenItsGroundIsLost) {
    Draw([] {
        GuiStyle& style = Utility::ButtonStyle;
        const auto before = style.looks[GuiStyle::OnNormal].background;
        style.looks[GuiStyle::OnNormal].background = nullptr;
        style.looks[GuiStyle::Hover].background = nullptr;
        GuiStyle& again = Utility::ButtonStyle;
        EXPECT_EQ(&again, &style);
        EXPECT_TRUE(again.looks[GuiStyle::Hover].background);
        EXPECT_NE(again.looks[GuiStyle::OnNormal].background, before);
        EXPECT_EQ(again.fontSize, 24);
    });
}

}  // namespace
