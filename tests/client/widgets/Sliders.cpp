/*
 * Sets values on the progress bars and checks what they show at once, what they reach over time
 * and which callbacks they make. A value is mostly given as an amount with a maximum or as a part
 * from 0 to 1; the gliding bars then need loop steps until they stand. Sliders holds the makers
 * and a count of change events, and Levels and Layers build on it for bars that run through
 * several lengths. Many expectations are exact, since a finished way must end on its target and
 * not merely near it.
 */
#include "client/ui/binding/TargetBindingProperty.h"
#include "client/widgets/MultiSliderLogic.h"
#include "client/widgets/Registration.h"
#include "client/widgets/UISliderControl.h"
#include "client/widgets/UISliderDouble.h"
#include "client/widgets/UISliderLoop.h"
#include "client/widgets/UISliderMove.h"
#include "client/widgets/UISliderNormal.h"
#include "client/widgets/UITarvoSlider.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"
#include "tests/client/ui/Windows.h"

using namespace client;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Sliders : public WithWindows {
protected:
    Sliders() { RegisterWidgets(Types::All()); }

    template <class T>
    Ref<T> NewSlider(float value) {
        const auto slider = NewNode("Slider", root->list[0])->Add<T>();
        // Set before the listener is attached, so the first value is not counted in told.
        slider->Set(value, false);
        slider->onChange = {WidgetEventDelegate([this] { ++told; })};
        return slider;
    }
    Ref<WidgetLabel> NewLabel() { return NewNode("Label", root->list[0])->Add<WidgetLabel>(); }
    Ref<WidgetSprite> NewSprite() { return NewNode("Sprite", root->list[0])->Add<WidgetSprite>(); }

    int told = 0;
};

TEST_F(Sliders, AmountsAreShownAndTold) {
    const auto bar = NewSlider<UISliderNormal>(0);
    bar->ScheduleLabel = NewLabel();
    bar->SetMaxValue(100);
    EXPECT_EQ(bar->ScheduleLabel->Text(), "0/100");
    bar->SetCurrentValue(150);
    EXPECT_EQ(bar->Value(), 1);
    // With a maximum of 0 there is nothing to divide by, and the bar must show 0.
    bar->SetMaxValue(0);
    EXPECT_EQ(bar->Value(), 0);

    told = 0;
    bar->SetTargetValue(0.333f);
    // The same target again is not told, while TellTargetValue below tells it even though nothing
    // has changed.
    bar->SetTargetValue(0.333f);
    EXPECT_EQ(told, 1);
    bar->TellTargetValue(0.333f);
    EXPECT_EQ(told, 2);
    bar->SetMaxValue(3);
    bar->SetTargetValue(0.333f);
    bar->OnChangeValueCountAndRate();
    // 0.333 of 3 is 0.999, which is shown rounded as 1.
    EXPECT_EQ(bar->ScheduleLabel->Text(), "1/3(33.3%)");
}

TEST_F(Sliders, TheLayerBehindShowsALossAndTheOneAheadAGain) {
    const auto bar = NewSlider<UISliderDouble>(1);
    const auto behind = bar->MaskGround = NewSprite();
    const auto shown = [&] { return std::pair(bar->Value(), behind->DrawRegion().z); };
    bar->SetTargetValue(0.8f);  // the first one jumps
    EXPECT_EQ(shown(), std::pair(0.8f, 0.8f));
    // On a loss the bar itself jumps to 0.3 and the layer behind follows: after 0.25 s it is half
    // way from 0.8, at 0.55. On a gain the parts are exchanged, with the layer at its target and
    // the bar gliding.
    bar->SetTargetValue(0.3f);
    loop.Step(0.25f);
    EXPECT_EQ(bar->Value(), 0.3f);
    EXPECT_NEAR(behind->DrawRegion().z, 0.55f, 0.0001f);
    loop.Step(0.3f);
    EXPECT_EQ(shown(), std::pair(0.3f, 0.3f));
    bar->SetTargetValue(0.8f);
    loop.Step(0.25f);
    EXPECT_NEAR(bar->Value(), 0.55f, 0.0001f);
    EXPECT_EQ(behind->DrawRegion().z, 0.8f);
    // A target that it just passes ends the way.
    const float here = bar->Value();
    // The new target equals the value the bar has right now. It must still stop the running way,
    // or the bar would go on to 0.8.
    bar->SetTargetValue(here);
    loop.Step(0.25f);
    EXPECT_EQ(shown(), std::pair(here, here));
    bar->SetMaxValue(50);
    bar->SetTargetValue(0);
    EXPECT_FALSE(behind->Enabled());
}

TEST_F(Sliders, ABarGlidesToAllValuesButTheFirst) {
    const auto bar = NewSlider<UISliderMove>(0);
    bar->SetMaxValue(100);
    bar->SetCurrentValue(50);
    EXPECT_EQ(bar->Value(), 0.5f);
    // The first value jumped to 0.5; this one glides, so half of the way is left after 0.25 s.
    // SetCurrentValueEx below jumps again.
    bar->SetCurrentValue(100);
    loop.Step(0.25f);
    EXPECT_EQ(bar->Value(), 0.75f);
    loop.Step(0.3f);
    EXPECT_EQ(bar->Value(), 1);
    bar->SetCurrentValueEx(10);
    EXPECT_EQ(bar->Value(), 0.1f);
}

TEST_F(Sliders, KeyPointsAndMarks) {
    const auto node = NewNode("Bar", root->list[0]);
    const auto bar = node->Add<WidgetSlider>();
    node->SetActive(false);
    const auto control = node->Add<UISliderControl>();
    // Half of the value is drawn at 0.8 of the bar, with straight lines between the points: 0.25
    // gives 0.4, and 0.75 gives 0.8 + 0.5 * 0.2 = 0.9. Values above 1 end at 1.
    control->KeyPointList = {{0.5f, 0.8f}};
    node->SetActive(true);
    for (const auto& [value, shown] : {std::pair(0.25f, 0.4f), {0.75f, 0.9f}, {2, 1}}) {
        control->SetValue(value);
        EXPECT_NEAR(bar->Value(), shown, 0.0001f);
    }

    const auto mark = NewNode("Mark", root->list[0])->Add<UISliderPos>();
    mark->SetValueToSliderPos(0.5f);
    EXPECT_THAT(log.Take(), ElementsAre("error UISliderPos SetValueToSliderPos slider==null"));
    mark->sliderSprite = NewSprite();
    mark->sliderSprite->SetSize(200, 10);
    // The mark moves along a sprite 200 wide around its middle: (0.25 - 0.5) * 200 = -50. The 1.5
    // is held at 1, which is the right end at 100.
    for (const auto& [value, x] : {std::pair(0.25f, -50.0f), {1.5f, 100}}) {
        mark->SetValueToSliderPos(value);
        EXPECT_NEAR(mark->GetNode().LocalPosition().x, x, 0.01f);
    }
}

class Levels : public Sliders {
protected:
    Levels() {
        Run("function Up() Note('up') end  function Over() Note('over') end");
        bar->LevelUpCallLua = "Up";
        bar->ChangeOverCallLua = "Over";
        bar->ScheduleLabel = NewLabel();
        bar->ScheduleFormat = "{0}% of {2}";
    }
    /// Frames of one tick until the bar stands.
    int Play(const std::string& text) {
        bar->SetSliderValue(text);
        int frames = 0;
        // The bar stands when its Tick is no longer scheduled. The limit keeps a way that does not
        // end from hanging the test; such a way shows up as 1000 frames.
        while (IsCallPending(bar, "Tick") && frames < 1000) {
            loop.Step(0.02f);
            ++frames;
        }
        return frames;
    }

    // Initialised before the body of the constructor, which already uses it, and after Sliders has
    // registered the widgets that NewSlider needs.
    Ref<UITarvoSlider> bar = NewSlider<UITarvoSlider>(0);
};

TEST_F(Levels, EachIsPlayedAndTold) {
    // Two full lengths and 0.6 of a third, at roughly 50 frames for a length. Each full one calls
    // Up, and the end calls Over.
    EXPECT_NEAR(Play("0.6,1,100,200,300"), 134, 2);
    EXPECT_THAT(Calls(), ElementsAre("up", "up", "over"));
    EXPECT_EQ(bar->CurIndex(), 3);
    EXPECT_EQ(bar->Value(), 0.6f);
    EXPECT_EQ(bar->ScheduleLabel->Text(), "60% of 300");
    // With 0 as the second field the bar jumps: no frame is played and no script is called.
    EXPECT_EQ(Play("0.1,0,100"), 0);
    EXPECT_EQ(bar->ScheduleLabel->Text(), "10% of 100");
    EXPECT_THAT(Calls(), IsEmpty());
}

TEST_F(Levels, EveryWayEnds) {
    struct Case {
        float from;
        const char* text;
        float speed;
        int frames;
    };
    // The seconds of the whole way, also down, without speed, and beyond the bar.
    const Case cases[] = {{1, "0,-1,100,200", 1, 50},
                          {0.8f, "0.5,1,100", 1, 50},
                          {0, "1,-1,10,20", 1, 2},
                          {0, "0.5,1,100", 0, 1},
                          {0.5f, "7,1,100", 1, 50}};
    // Speed now means the seconds of the whole way, however long it is: 1 s in ticks of 0.02 s
    // makes 50 frames. A speed of 0 must end within a few frames too, and a target of 7 is held at
    // 1.
    bar->ControlType = UITarvoSlider::eControlType::TimeLimit;
    for (const Case& c : cases) {
        bar->Set(c.from, false);
        bar->Speed = c.speed;
        EXPECT_NEAR(Play(c.text), c.frames, 4) << c.text;
        // stof reads up to the first comma, which is the target.
        EXPECT_EQ(bar->Value(), Clamp01(std::stof(c.text))) << c.text;
    }
}

TEST_F(Levels, ADamagedTextLeavesTheBar) {
    bar->Set(0.8f, false);
    // Five texts leave three log lines, so two of them are passed over silently. "nan" would be
    // accepted by a plain conversion to a float and has to be refused on purpose.
    for (const char* text : {"0.5,1", "", "0.5,2,100", "0.5,x,100", "nan,0,100"}) Play(text);
    EXPECT_EQ(bar->Value(), 0.8f);
    EXPECT_THAT(log.Take(),
                ElementsAre("error slider动画参数类型不对",
                            "error [Error] UITarvoSlider on UIRootLua/Low/Slider: there is no value in \"0.5,x,100\"",
                            "error [Error] UITarvoSlider on UIRootLua/Low/Slider: there is no value in \"nan,0,100\""));
}

TEST_F(Levels, ANewValueEndsTheWayWhenever) {
    bar->onChange = {WidgetEventDelegate([this] {
        // Sets a new value from within the bar's own change event, in the middle of a way. The old
        // way has to stop there: neither Up nor Over may be called for it afterwards.
        if (bar->Value() == 1) bar->SetSliderValue("0.2,0,100");
    })};
    Play("0.6,1,100,200");
    EXPECT_EQ(bar->Value(), 0.2f);
    EXPECT_THAT(Calls(), IsEmpty());
}

/// A thousand in five layers of three colours.
class Layers : public Sliders {
protected:
    Layers() {
        bar->SliderMove = NewSlider<UISliderNormal>(0);
        bar->SliderMove->ScheduleLabel = NewLabel();
        bar->LayerLable = NewLabel();
        for (int i = 0; i < 3; ++i) bar->ForeSprites.push_back(NewSprite());
        bar->SetMaxValue(1000);
        bar->SetLayerCount(5);
    }
    /// The colour in front and the one below, counted from 0.
    std::pair<int, int> Colors() const {
        std::pair<int, int> colors(-1, -1);
        for (int i = 0; i < 3; ++i) {
            const auto& sprite = bar->ForeSprites[static_cast<std::size_t>(i)];
            // The sprite in front is known by its depth of 20; another visible one is the colour
            // below. A -1 means that there is none.
            if (sprite->GetNode().Active()) (sprite->Depth() == 20 ? colors.first : colors.second) = i;
        }
        return colors;
    }
    std::string Texts() const {
        return bar->SliderMove->ScheduleLabel->Text() + " " +
               (bar->LayerLable->GetNode().Active() ? bar->LayerLable->Text() : "");
    }
    float Value() const { return bar->SliderMove->Value(); }

    Ref<MultiSliderLogic> bar = NewNode("Layers", root->list[0])->Add<MultiSliderLogic>();
};

TEST_F(Layers, JumpFirstAndThenPlayTheEndsOfTheirWay) {
    bar->SetTargetValue(1000);
    // Each layer holds 200 and the three colours take turns. The top layer has index 4, so its
    // colour is 4 % 3 = 1, and the one below has 3 % 3 = 0.
    EXPECT_EQ(Colors(), std::pair(1, 0));
    EXPECT_EQ(Value(), 1);
    EXPECT_EQ(Texts(), "1000/1000 ×5");

    // Two and a half lengths in 0.2 s and half a second for each.
    bar->SetTargetValue(100);
    std::vector<std::pair<int, int>> colors;
    int frames = 0;
    // The value alone is not enough to know the end, since the bar can pass 0.5 in a higher layer
    // too; the front colour must be that of the lowest.
    for (; Value() != 0.5f || Colors().first != 0; ++frames) {
        if (colors.empty() || colors.back() != Colors()) colors.push_back(Colors());
        loop.Step(0.01f);
        ASSERT_LT(frames, 200);
    }
    // Colour 2 does not come to the front, so the layers in the middle of the way are left out.
    // The frames agree with 0.2 + 2.5 * 0.5 = 1.45 s.
    EXPECT_THAT(colors, ElementsAre(std::pair(1, 0), std::pair(0, -1)));
    EXPECT_NEAR(frames, 145, 6);
    EXPECT_EQ(Texts(), "100/1000 ");
}

TEST_F(Layers, EveryWayEndsAtItsValue) {
    // From one value to the next: how full the bar is in the end, and its colour.
    const std::tuple<int, float, int> ways[] = {{450, 0.25f, 2}, {500, 0.5f, 2}, {400, 0, 2}, {300, 0.5f, 1},
                                                {1000, 1, 1},    {1000, 1, 1},   {-50, 0, 0}, {1200, 1, 1}};
    for (const auto& [value, part, color] : ways) {
        // 450 is 2.25 layers: index 2, a quarter full. On a border the upper layer is shown empty,
        // so 400 gives 0 in colour 2, but 1000 has no layer above it and stays full in colour 1.
        // Amounts below 0 or above the maximum are held at the ends.
        bar->SetTargetValue(value);
        for (int i = 0; i < 60; ++i) loop.Step(0.05f);
        EXPECT_NEAR(Value(), part, 0.0001f) << value;
        EXPECT_EQ(Colors().first, color) << value;
    }
    bar->SetTargetValue(1000);
    // Read without a step: the bar was already full from 1200, so there is no way to play.
    EXPECT_EQ(Value(), 1);
    EXPECT_THAT(log.Take(), IsEmpty());
    bar->SetLayerCount(0);
    bar->SetTargetValue(5);
    EXPECT_THAT(log.Take(), ElementsAre("error PerLayerCount is 0"));
}

TEST_F(Sliders, ABarCountsItsRounds) {
    const auto bar = NewSlider<UISliderLoop>(0);
    bar->ScheduleLabel = NewLabel();
    loop.Step();
    bar->SetMaxValueList({100, 200, 300});
    bar->needtozero = true;
    // The second pair of brackets is needed because the comma inside the braces would otherwise
    // part the macro's arguments. The value arrives as text, through the name of the property.
    EXPECT_TRUE((TargetBindingProperty{bar, "TargetValue"}.Set("1.5")));
    loop.Step(0.3f);
    EXPECT_NEAR(bar->Value(), 0.3f, 0.0001f);
    // 1.8 s in all, more than the 1.5 rounds need at one round a second. The bar stops at 0.5 of
    // the second round, whose maximum is 200, hence "100/200".
    for (int i = 0; i < 5; ++i) loop.Step(0.3f);
    EXPECT_NEAR(bar->Value(), 0.5f, 0.0001f);
    EXPECT_EQ(bar->CurIndex(), 1);
    EXPECT_EQ(bar->ScheduleLabel->Text(), "100/200");
}

}  // namespace
