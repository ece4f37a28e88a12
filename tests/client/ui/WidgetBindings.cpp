/*
 * Sends values through bindings, as scripts do, and checks what they change on widgets, tweens,
 * animators and nodes. Set creates a LuaBindCell for a property on first use and passes the value
 * to LuaBindManager::SetChanges, and the effect is mostly there when it returns. Movements,
 * countdowns and tweens need steps of the loop as well. A value that cannot be used shows up in
 * the log, so many tests take the log to prove that a line was written or that none was. One test
 * goes around the cells and sets members through TargetBindingProperty.
 */
#include "client/tables/Table.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaBindInit.h"
#include "client/ui/binding/LuaPercent.h"
#include "client/ui/binding/LuaTimeDiff.h"
#include "client/ui/binding/TargetBindingProperty.h"
#include "engine/animate/Animator.h"
#include "engine/object/World.h"
#include "engine/render/Texture.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetAtlas.h"
#include "engine/widget/WidgetButton.h"
#include "engine/widget/WidgetInput.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPopupList.h"
#include "engine/widget/WidgetProgressBar.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"
#include "engine/widget/WidgetToggle.h"
#include "engine/widget/WidgetTweens.h"
#include "engine/widget/WidgetTypewriterEffect.h"
#include "tests/client/ui/Windows.h"

using namespace client;
using namespace engine;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

class WidgetBindings : public WithWindows {
protected:
    WidgetBindings() {
        // Tables begin with a line of types and a line of names. Color 1 is 255, 51, 0, 102, which
        // gives 1, 0.2, 0 and an alpha of 0.4. Icon 7 is the sprite "sword" in the atlas "Items".
        Table::ColorBase.Parse("INT\tINT\tINT\tINT\tINT\nId\tRed\tGreen\tBlue\tAlpha\n1\t255\t51\t0\t102\n");
        Table::Icon.Parse("INT\tSTRING\tSTRING\nId\tAtlas\tSprite\n7\tItems\tsword\n");
        node->SetParent(root->list[0]);
    }

    /// Binds the property and gives it a value.
    void Set(const std::string& property, const ScriptScalar& value) {
        auto& cell = mCells[property];
        // The cell is made once for each property and takes subValue at that moment. A test has to
        // set subValue before it first uses a property; later changes reach only new ones.
        if (!cell) {
            cell = node->Add<LuaBindCell>();
            cell->PropertyName = property;
            cell->subValue = subValue;
            cell->CreateBind("W");
        }
        LuaBindManager::SetChanges({{cell->GetBindId(), value}});
    }

    const Ref<Node> node = NewNode("Widget");
    std::string subValue;

private:
    std::map<std::string, Ref<LuaBindCell>> mCells;
};

TEST_F(WidgetBindings, Labels) {
    const auto label = node->Add<WidgetLabel>();
    // A whole number is written without decimals.
    Set("Text", 10.0);
    EXPECT_EQ(label->Text(), "10");
    subValue = "0|1";
    // 2 is not among "0|1", so the node is hidden. 0 is, so it shows and the label takes the value
    // as its text.
    Set("TextAndView", 2.0);
    EXPECT_FALSE(node->Active());
    Set("TextAndView", 0.0);
    EXPECT_TRUE(node->Active());
    EXPECT_EQ(label->Text(), "0");
    // The opposite rule: 1 is in the list and hides the node.
    Set("TextAndNotView", 1.0);
    EXPECT_FALSE(node->Active());

    Set("LabelColor", 1.0);
    // There is no row 99, and the effect turns opaque black. The row for the label does exist, but
    // its alpha of 102 is not used.
    Set("LabelEffectColor", 99.0);
    EXPECT_EQ(label->GetColor(), (Color{1, 0.2f, 0, 1}));
    EXPECT_EQ(label->EffectColor(), (Color{0, 0, 0, 1}));
}

TEST_F(WidgetBindings, Sprites) {
    const auto sprite = node->Add<WidgetSprite>();
    // The path is built from the name in the table, and the circle variant adds "Circle" to it.
    bundles->assets["UI/AtlasNew/Items.asset"] = std::make_shared<WidgetAtlas>();
    bundles->assets["UI/AtlasNew/ItemsCircle.asset"] = std::make_shared<WidgetAtlas>();
    Set("IconId", 7.0);
    EXPECT_EQ(sprite->SpriteName(), "sword");
    EXPECT_EQ(sprite->uiAtlas(), bundles->assets["UI/AtlasNew/Items.asset"]);
    // Neither a blank nor -1 names an icon. Both leave the sprite alone, and its atlas stays held
    // once.
    Set("CircleIconId", " ");
    Set("CircleIconId", -1.0);
    EXPECT_EQ(bundles->held["UI/AtlasNew/Items.asset"], 1);
    Set("CircleIconId", 7.0);
    EXPECT_EQ(sprite->uiAtlas(), bundles->assets["UI/AtlasNew/ItemsCircle.asset"]);
    // The new atlas has replaced the old one, which must be let go.
    EXPECT_EQ(bundles->held["UI/AtlasNew/Items.asset"], 0);
    Set("spriteName", "  ");
    EXPECT_EQ(sprite->SpriteName(), "sword");
    Set("spriteName", "shield");
    Set("Atlas", "Items");
    // A change of atlas keeps the name of the sprite.
    EXPECT_EQ(sprite->SpriteName(), "shield");

    Set("spriteColorTable", 1.0);
    EXPECT_EQ(sprite->GetColor(), (Color{1, 0.2f, 0, 0.4f}));
    Set("spriteColorTable", -1.0);
    // A color of -1 puts the default color back.
    EXPECT_EQ(sprite->GetColor(), Color());
    Set("spriteFillAmount", "0.25");
    EXPECT_EQ(sprite->FillAmount(), 0.25f);
    Set("Filp", 2.0);
    EXPECT_EQ(sprite->GetFlip(), WidgetSprite::Flip::Vertically);
    EXPECT_THAT(log.Take(), IsEmpty());
    // A number is no name of an atlas. The log tells the cause first, then the widget with its
    // property, and last the line of SetChanges.
    Set("Atlas", 3.0);
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("no name of an atlas: 3"),
                                        HasSubstr("Widget fails with this value of its property Atlas"),
                                        HasSubstr("SetChanges not find obj")));
}

TEST_F(WidgetBindings, APictureIsHeldAsLongAsItIsWanted) {
    const auto widget = node->Add<WidgetTexture>();
    const auto first = std::make_shared<Texture>(2, 2), second = std::make_shared<Texture>(2, 2);
    bundles->assets = {{"A", first}, {"B", second}};
    Set("Texture", "A");
    Set("Texture", "B");
    EXPECT_EQ(widget->MainTexture(), second);
    // Each binding holds one picture at a time, so the second value releases the first.
    EXPECT_EQ(bundles->held["A"], 0);
    EXPECT_EQ(bundles->held["B"], 1);
    // A blank gives up the load; the widget keeps its picture.
    Set("Texture", " ");
    EXPECT_EQ(widget->MainTexture(), second);
    EXPECT_EQ(bundles->held["B"], 0);

    Set("Texture", "A");
    // Removing a binding has to release what it still holds, even though the widget lives on.
    for (const auto& cell : node->GetAll<LuaBindCell>()) cell->RemoveBind(true, false);
    EXPECT_EQ(bundles->held["A"], 0);
}

TEST_F(WidgetBindings, Rectangles) {
    const auto widget = node->Add<Widget>();
    Set("WidgetSize", "100,40");
    EXPECT_EQ(widget->Width(), 100);
    EXPECT_EQ(widget->Height(), 40);
    EXPECT_THAT(log.Take(), IsEmpty());
    // A single bad part is enough for the whole value to be reported.
    Set("WidgetSize", "70,x");
    EXPECT_THAT(log.Take(), testing::Contains(HasSubstr("Widget fails with this value of its property WidgetSize")));
    node->SetLocalPosition({5, 6, 0});
    Set("WidgetPivot", 0.0);
    EXPECT_EQ(widget->Pivot(), WidgetPivot::TopLeft);
    // A change of pivot by binding leaves the node where it is.
    EXPECT_EQ(node->LocalPosition(), glm::vec3(5, 6, 0));
    Set("AlphaSet", 0.5);
    EXPECT_EQ(widget->Alpha(), 0.5f);
}

TEST_F(WidgetBindings, Visibility) {
    subValue = "1|2";
    // 3 is not in "1|2" and hides the node; 1 is and shows it.
    Set("SubEnable", 3.0);
    EXPECT_FALSE(node->Active());
    Set("SubEnable", 1.0);
    EXPECT_TRUE(node->Active());
    // The number 1 does not count as true here, so it hides the node.
    Set("Enable", 1.0);
    EXPECT_FALSE(node->Active());
    Set("Enable", true);
    EXPECT_TRUE(node->Active());

    const auto cell = NewNode("Cell")->Add<LuaBindIndex>();
    cell->SetIndex(2);
    node->SetParent(cell->GetNode());
    // With this word the value is compared to the index of the LuaBindIndex above the node, which
    // is 2: 3 hides the node and 2 shows it. The cell for SubEnable keeps its old "1|2".
    subValue = "ModifyIndex";
    Set("SubNotEnable", 3.0);
    EXPECT_FALSE(node->Active());
    Set("SubNotEnable", 2.0);
    EXPECT_TRUE(node->Active());
}

TEST_F(WidgetBindings, PlacesAndMovements) {
    Set("LocalPosition", "1,2");
    EXPECT_EQ(node->LocalPosition(), glm::vec3(1, 2, 0));
    // The parts are x, y, z, the height of the jump and its seconds. After 0.25 of 0.5 seconds the
    // node is at the top, at y = 2 + 4 = 6.
    Set("LocalPosition", "11,2,0,4,0.5");  // a jump
    loop.Step(0.25f);
    EXPECT_NEAR(node->LocalPosition().y, 6, 1e-4);
    loop.Step(0.3f);
    // 0.55 seconds have passed, more than the jump takes, and the node rests exactly on its goal.
    EXPECT_EQ(node->LocalPosition(), glm::vec3(11, 2, 0));
    Set("LocalPosition", "21,2,0,1,1,soft");  // overshoots
    loop.Step(0.7f);
    // Past the goal of 21 after 0.7 of 1 second; after 1.1 seconds it has come back to it.
    EXPECT_GT(node->LocalPosition().x, 21.5f);
    loop.Step(0.4f);
    EXPECT_EQ(node->LocalPosition().x, 21);
    // An empty text moves the node to zero and is no error.
    Set("Position", "");
    EXPECT_EQ(node->LocalPosition(), glm::vec3(0));
    EXPECT_THAT(log.Take(), IsEmpty());
    Set("Position", "1,x,2,3");
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("posError name=Widget,value=1,x,2,3"),
                                        HasSubstr("Widget fails with this value of its property Position")));

    for (const char* name : {"0", "1", "x", "2"}) NewNode(name, node);
    const auto order = [&] {
        std::string names;
        for (const auto& child : node->Children()) names += child->Name();
        return names;
    };
    // 1 sorts the names as numbers from high to low, 0 from low to high. "x" is no number and
    // ranks below 0, so it comes last in one order and first in the other.
    Set("ChildOrder", 1.0);
    EXPECT_EQ(order(), "210x");
    Set("ChildOrder", 0.0);
    EXPECT_EQ(order(), "x012");
}

TEST_F(WidgetBindings, AValueOfTheWrongFormIsTold) {
    node->Add<Widget>()->SetSize(30, 20);
    node->Add<WidgetTweenPosition>();
    node->Add<LuaBindIndex>();
    const glm::vec3 scale = node->LocalScale();
    // Each pair breaks the form its property expects: a number for a text, letters among numbers,
    // or too few parts. Scale comes twice, so a binding must go on working after a failure.
    const std::pair<const char*, ScriptScalar> values[] = {
        {"Scale", 2.0},       {"Scale", "2,2,x,x,x"}, {"WidgetSize", "100"}, {"TweenPostionSet", "1|2|3"},
        {"ChildOrder", "up"}, {"BindIndex", "first"}, {"Component", true}};
    for (const auto& [property, value] : values) {
        Set(property, value);
        EXPECT_THAT(log.Take(), testing::Contains(HasSubstr(std::string("value of its property ") + property)));
        // Scripts take a value back with an empty text.
        if (property != std::string("Component")) Set(property, "");
        EXPECT_THAT(log.Take(), IsEmpty()) << property;
    }
    // Neither the failed values nor the empty texts have changed the widget.
    EXPECT_EQ(node->LocalScale(), scale);
    EXPECT_EQ(node->Get<Widget>()->Width(), 30);

    node->Add<LuaTimeDiff>();
    Set("TimeDiff", 5.0);
    // The component was added without its label, and the log names the empty reference.
    EXPECT_THAT(log.Take(), testing::Contains(HasSubstr("LuaTimeDiff lacks an object. Its empty references: lable")));
}

TEST_F(WidgetBindings, APageThatWakesMayChangeTheOthers) {
    std::vector<Ref<LuaBindCell>> pages;
    for (const char* name : {"first", "second", "third"}) {
        const auto page = pages.emplace_back(NewNode(name, node)->Add<LuaBindCell>());
        page->PropertyName = "SubEnable";
        page->subValue = "1";
        page->CreateBind("W");
    }
    // Pages 0 and 2 start hidden. The script function is attached while page 0 is off, so it runs
    // only when the batch below shows that page.
    pages[0]->GetNode().SetActive(false);
    pages[2]->GetNode().SetActive(false);
    pages[0]->GetNode().Add<LuaBindInit>()->UIInitLuaFunc = "Wakes";
    const auto guid = [&](int page) { return std::to_string(pages[std::size_t(page)]->GetBindId()); };
    Run("function Wakes() EngineFunction.SetChanges({[" + guid(1) + "] = 1, [" + guid(2) + "] = 0}) end");
    // Showing page 0 runs Wakes in the middle of this batch, and Wakes sets 1 for page 1 and 0 for
    // page 2. The batch itself holds the opposite for both. The values from Wakes are newer and
    // must win, so page 1 ends shown and page 2 hidden.
    LuaBindManager::SetChanges(
        {{pages[0]->GetBindId(), 1.0}, {pages[1]->GetBindId(), 0.0}, {pages[2]->GetBindId(), 1.0}});
    EXPECT_TRUE(pages[0]->GetNode().Active());
    EXPECT_TRUE(pages[1]->GetNode().Active());
    EXPECT_FALSE(pages[2]->GetNode().Active());
}

TEST_F(WidgetBindings, AFormatThatCannotBeFilledIsToldOnceWithItsPlace) {
    node->Add<WidgetLabel>();
    const auto cell = node->Add<LuaBindCell>();
    cell->PropertyName = "Text";
    // A single value fills only {0}, so {1} can never be filled.
    cell->formatStr = "{1} G";
    cell->CreateBind("W");
    // Three values fail, but the log has two lines in all; the second and third add nothing.
    for (const double value : {1, 2, 3}) LuaBindManager::SetChanges({{cell->GetBindId(), value}});
    const auto lines = log.Take();
    EXPECT_THAT(
        lines, ElementsAre(HasSubstr("{1} G, the formatStr of " + node->Path()), HasSubstr("SetChanges not find obj")));
}

TEST_F(WidgetBindings, ParametersOfAnimators) {
    auto controller = std::make_shared<AnimatorController>();
    controller->parameters.push_back({"actiontype"});
    const auto animator = node->Add<Animator>();
    animator->SetController(controller);
    Set("SetAnimatorParam", "actiontype,20");
    EXPECT_EQ(animator->Integer("actiontype"), 20);
    Set("SetAnimatorParam", "");
    EXPECT_THAT(log.Take(), IsEmpty());
    // This is 2 to the power of 32, plus 1. Cut to 32 bits it would become 1, so it has to be
    // refused.
    Set("SetAnimatorParam", "actiontype,4294967297");
    EXPECT_THAT(log.Take(), testing::Contains(HasSubstr("Not a whole number: 4294967297")));
    Set("SetAnimatorParam", "actiontype");
    EXPECT_THAT(log.Take(), testing::Contains(HasSubstr("2 values are needed: actiontype")));
    // Neither of the two bad values has touched the parameter.
    EXPECT_EQ(animator->Integer("actiontype"), 20);
}

TEST_F(WidgetBindings, Tweens) {
    const auto tween = node->Add<WidgetTweenPosition>();
    // Switched off first, so that only the property Tween can start it.
    tween->SetEnabled(false);
    // Three numbers for the start and three for the end: from x = 0 to x = 10.
    Set("TweenPostionSet", "0|0|0|10|0|0");
    Set("TweenDuration", 0.5);
    // As with Enable, the number 1 is not true. The text "true" is.
    Set("Tween", 1.0);
    EXPECT_FALSE(tween->Enabled());
    Set("Tween", "true");
    for (int i = 0; i < 3; ++i) loop.Step(0.1f);
    EXPECT_GT(node->LocalPosition().x, 1);
    // Jumps to the end after 0.3 of 0.5 seconds and stops the tween there.
    Set("TweenSetToEnd", true);
    EXPECT_EQ(node->LocalPosition().x, 10);
    EXPECT_FALSE(tween->Enabled());
}

TEST_F(WidgetBindings, Times) {
    const auto label = node->Add<WidgetLabel>();
    const auto percent = node->Add<LuaPercent>();
    percent->second = label;
    percent->Sprites = {NewNode("fill")->Add<WidgetSprite>()};
    Set("PercentMax", 10.0);
    // The value is the game time at which the countdown ends. After a step of 0.1, 4.5 of 10
    // seconds are left: a fill of 0.45, and "5" as the text.
    Set("PercentNow", engine::Time().game + 4.6);
    loop.Step(0.1f);
    EXPECT_NEAR(percent->Sprites[0]->FillAmount(), 0.45f, 1e-4);
    EXPECT_EQ(label->Text(), "5");
    // With a maximum of 0 there is nothing to divide by, and the fill stays at 0.45 although time
    // goes on.
    Set("PercentMax", 0.0);
    loop.Step(0.1f);
    EXPECT_NEAR(percent->Sprites[0]->FillAmount(), 0.45f, 1e-4);

    DateTime now = DateTime(DateTime::UnixEpoch, DateKind::Utc);
    // The source refers to a local variable, so the machine's dates must be back before the test
    // returns.
    SetDateSource({[&] { return now; }, [](DateTime) { return 0; }});
    const auto time = node->Add<LuaTimeDiff>();
    time->lable = label;
    // Only the two largest units are shown. 90061 is 86400 + 3600 + 60 + 1, which gives one day
    // and one hour; the minute and the second are dropped.
    const std::pair<int, const char*> cases[] = {
        {59, "<59s>"}, {330, "<5m:30s>"}, {3600, "<1h:0m>"}, {90061, "<1d:1h>"}};
    for (const auto& [seconds, text] : cases) {
        time->SetTime(seconds, "<{0}>");
        EXPECT_EQ(label->Text(), text);
    }
    // The countdown before it goes on.
    EXPECT_THROW(time->SetTime(60, "<{1}>"), FormatError);
    // One second past the 90061 of the last valid countdown. The text stops at 0 and does not go
    // below it.
    now = now + 90062 * DateTime::TicksPerSecond;
    for (int i = 0; i < 15; ++i) loop.Step();
    EXPECT_EQ(label->Text(), "<0s>");
    SetDateSource(MachineDates());
}

TEST_F(WidgetBindings, TemplatesNameTheMemberThatTakesAValue) {
    const auto sprite = node->Add<WidgetSprite>();
    const auto set = [&](const char* member, const Value& value) {
        return TargetBindingProperty{sprite, member}.Set(value);
    };
    // Values are converted to the type of the member: the text "64" to a number, 2.5 to the whole
    // number 2, and 7.0 to the text "7".
    EXPECT_TRUE(set("width", "64") && set("height", 2.5) && set("fillAmount", "0.5") && set("spriteName", 7.0));
    EXPECT_EQ(sprite->Width(), 64);
    EXPECT_EQ(sprite->Height(), 2);
    EXPECT_EQ(sprite->FillAmount(), 0.5f);
    EXPECT_EQ(sprite->SpriteName(), "7");
    // An empty value clears the text.
    EXPECT_TRUE(set("spriteName", {}));
    EXPECT_EQ(sprite->SpriteName(), "");
    EXPECT_TRUE(set("enabled", "0") && set("active", "FALSE"));
    EXPECT_FALSE(sprite->Enabled() || node->Active());
    const auto get = [&](const char* member) { return TargetBindingProperty{sprite, member}.Get(); };
    EXPECT_TRUE(get("width") == Value(std::int64_t{64}) && get("enabled") == Value(false) &&
                get("active") == Value(false));
    // An unknown member only returns false, while a text that cannot be converted is also logged.
    EXPECT_FALSE(set("unknown", "1"));
    EXPECT_THAT(log.Take(), IsEmpty());
    EXPECT_FALSE(set("autoResizeBoxCollider", "yes"));
    EXPECT_THAT(
        log.Take(),
        ElementsAre(HasSubstr("Property:[WidgetSprite.autoResizeBoxCollider],Unable to convert string to bool")));

    // "1" can be read as a text, a number or a bool, so one value does for members of all these
    // types.
    const auto has = [&](Ref<Component> component, std::initializer_list<const char*> members) {
        for (const char* member : members) EXPECT_TRUE((TargetBindingProperty{component, member}.Set("1"))) << member;
    };
    has(node->Add<WidgetLabel>(), {"text"});
    has(node->Add<WidgetInput>(), {"value", "text"});
    has(node->Add<WidgetButton>(), {"normalSprite", "isEnabled"});
    has(node->Add<WidgetTexture>(), {"width", "height"});
    has(node->Add<WidgetSlider>(), {"value"});
    has(node->Add<WidgetProgressBar>(), {"value"});
    engine::DestroyNow(sprite);
    // The lambda still refers to the destroyed sprite. Set has to notice that and refuse.
    EXPECT_FALSE(set("width", "64"));
    EXPECT_THAT(log.Take(), ElementsAre("error TargetBindingProperty ... mTarget .. null"));
}

TEST_F(WidgetBindings, Controls) {
    const auto button = node->Add<WidgetButton>();
    Set("ButtonEnable", 1.0);
    EXPECT_FALSE(button->isEnabled());
    Set("ButtonEnable", true);
    EXPECT_TRUE(button->isEnabled());
    Set("ButtonNotEnable", "TRUE");
    EXPECT_FALSE(button->isEnabled());

    // One that has not been shown yet.
    const auto hidden = NewNode("Hidden", node);
    hidden->SetActive(false);
    const auto sprite = hidden->Add<WidgetSprite>();
    sprite->SetColor({0.5f, 1, 1, 1});
    const auto late = hidden->Add<WidgetButton>();
    // Disabled before the button has ever been shown. It must still learn the sprite's own color
    // first, or it could not put it back later.
    late->SetIsEnabled(false);
    hidden->SetActive(true);
    // Half of each color part, with the alpha kept: 0.5 becomes 0.25 and 1 becomes 0.5.
    EXPECT_EQ(sprite->GetColor(), (Color{0.25f, 0.5f, 0.5f, 1}));
    late->SetIsEnabled(true);
    EXPECT_EQ(sprite->GetColor(), (Color{0.5f, 1, 1, 1}));

    const auto toggle = node->Add<WidgetToggle>();
    Set("ToggleValue", true);
    // The toggle has not started yet, so the value is kept as its starting state and takes effect
    // with the next step.
    EXPECT_TRUE(toggle->startsActive);
    loop.Step();
    EXPECT_TRUE(toggle->Value());
    Set("ToggleValue", "");
    EXPECT_FALSE(toggle->Value());

    const auto list = node->Add<WidgetPopupList>();
    Set("PopListValue", "two");
    EXPECT_EQ(list->Value(), "two");
    Set("PopListValue", 2.0);
    // A number is no entry of the list and clears the choice.
    EXPECT_EQ(list->Value(), std::nullopt);

    // The node has no WidgetInput, so the value has nowhere to go and is reported.
    Set("InputText", "nobody");
    EXPECT_THAT(log.Take(), ElementsAre(HasSubstr("UIInputBinding obj is null"),
                                        HasSubstr("has no component for its property InputText")));
}

}  // namespace
