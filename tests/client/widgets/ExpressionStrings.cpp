/*
 * Checks how numbered values are put into a format, evaluated and written to a named member of a
 * component. Placeholders such as {0} take the values, and a part in #[ ] is computed as an
 * expression. The fixture prepares an icon table and atlases, and each test aims a new
 * ExpressionString at a widget, sets values and reads the widget back.
 */
#include "client/tables/Table.h"
#include "client/text/ExpressionHelper.h"
#include "client/ui/StackLayout.h"
#include "client/widgets/ExpressionString.h"
#include "client/widgets/Registration.h"
#include "client/widgets/UISliderDouble.h"
#include "client/widgets/UISliderNormal.h"
#include "engine/widget/WidgetAtlas.h"
#include "engine/widget/WidgetButton.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"
#include "tests/client/ui/Windows.h"

using namespace client;
using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class ExpressionStrings : public WithWindows {
protected:
    ExpressionStrings() {
        RegisterWidgets(Types::All());
        Table::Icon.Parse("INT\tSTRING\tSTRING\nId\tAtlas\tSprite\n7\tItems\tsword\n");
        for (const char* name : {"Items", "Common", "CommonGrey"})
            bundles->assets["UI/AtlasNew/" + std::string(name) + ".asset"] = std::make_shared<WidgetAtlas>();
    }
    // Adds another component on every call, so no values carry over from the previous aim. Only
    // the latest is kept in text; count is how many values must arrive before anything is written.
    void Aim(Ref<Component> target, const std::string& member, int count = 1, const std::string& format = "{0}") {
        text = node->Add<ExpressionString>();
        text->Target.mTarget = target;
        text->Target.mName = member;
        text->NeedCount = count;
        text->Format = format;
    }
    const Ref<Node> node = NewNode("Target", root->list[0]);
    Ref<ExpressionString> text;
};

TEST_F(ExpressionStrings, WaitForAllTheirValues) {
    const auto label = node->Add<WidgetLabel>();
    Aim(label, "text", 2, "{0}: #[{1} + 1]");
    text->SetValue(1, 4.0);
    EXPECT_EQ(label->Text(), "");
    // Order of arrival does not matter: index 1 came first, and now 4 + 1 completes "Rum: 5".
    text->SetValue(0, "Rum");
    EXPECT_EQ(label->Text(), "Rum: 5");
    text->SetValue(0, "#[Nope()]");  // no value: the text stays
    EXPECT_EQ(label->Text(), "Rum: 5");
    // Empties the log, so that the next check sees only the message about the index.
    log.Take();
    text->SetValue(2, true);
    EXPECT_THAT(log.Take(),
                ElementsAre(HasSubstr("ExpressionString index overflow! name=Target,index=2,value = True")));
    // The first value may be the format.
    Aim(label, "text", 2, "");
    // With an empty format, value 0 takes its place and the rest move down by one: {0} now means
    // value 1, hence "<2.5>".
    text->SetValue(0, "<{0}>");
    text->SetValue(1, 2.5);
    EXPECT_EQ(label->Text(), "<2.5>");
}

TEST_F(ExpressionStrings, KnowTheMembersOfWidgets) {
    const auto bar = node->Add<UISliderNormal>();
    Aim(bar, "value");
    text->SetValue(0, 0.25);
    // Text that is not a number leaves the slider at 0.25.
    text->SetValue(0, "none");
    EXPECT_EQ(bar->Value(), 0.25f);
    const auto layers = node->Add<UISliderDouble>();
    Aim(layers, "TargetValue");
    text->SetValue(0, "0.5");
    EXPECT_EQ(layers->TargetValue(), 0.5f);
    const auto button = node->Add<WidgetButton>();
    Aim(button, "isEnabled", 1, "#[{0} > 3]");
    text->SetValue(0, 2.0);
    EXPECT_FALSE(button->isEnabled());
    // The member "Null" passes the result to the node itself: 2 > 3 is false, so the node is
    // switched off and stays so for the rest of the test.
    Aim(button, "Null", 1, "#[{0} > 3]");
    text->SetValue(0, 2.0);
    EXPECT_FALSE(node->Active());

    const auto sprite = node->Add<WidgetSprite>();
    Aim(sprite, "IconId");
    // 7 finds its row in the table. "x" changes nothing and logs nothing, while 8 has no row, logs
    // one line and keeps the sword.
    for (const ScriptScalar& icon : {ScriptScalar(7.0), ScriptScalar("x"), ScriptScalar(8.0)}) text->SetValue(0, icon);
    EXPECT_EQ(sprite->SpriteName(), "sword");
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("----SpriteBinding---------IconId-----8")));
    Aim(sprite, "atlas", 1, "#[CheckGrey({0})]");
    std::vector<std::string> atlases;
    // The first order carries its own quotes because it is pasted into the expression, giving
    // CheckGrey('Common'). Later orders build on the atlas left by the one before.
    for (const ScriptScalar& order :
         {ScriptScalar("'Common'"), ScriptScalar(true), ScriptScalar(1.0), ScriptScalar(0.0)}) {
        if (atlases.empty()) sprite->SetAtlas("Common", "");
        text->SetValue(0, order);
        atlases.push_back(sprite->AtlasName());
    }
    EXPECT_THAT(atlases, ElementsAre("Common", "CommonGrey", "CommonGrey", "Common"));
    EXPECT_THAT(log.Take(), IsEmpty());
}

TEST_F(ExpressionStrings, LabelsPutInThePlayersName) {
    // This name is shared state and is not reset here, so it outlives the test.
    ExpressionHelper::MyName = "Ann";
    const auto label = node->Add<WidgetLabel>();
    label->SetIsExpression(true);
    label->SetText("Ahoy {name}");
    EXPECT_EQ(label->Text(), "Ahoy Ann");
}

}  // namespace
