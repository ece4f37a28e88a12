/*
 * Tests what a finger can drag: a map whose layers move by different shares, a model that turns,
 * and joysticks. Map and model are driven by direct calls of their drag methods. The sticks get
 * touch events pushed into the input, each followed by one loop step, and report through the Lua
 * function Steer, whose notes the tests read back with Calls. Reading also empties the notes, so a
 * bare Calls() marks the point from which the next check counts.
 */
#include "client/lists/JoyStickControl.h"
#include "client/lists/OnDrapMap.h"
#include "client/lists/UIDragRotate.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/run/Loop.h"
#include "engine/widget/WidgetTexture.h"
#include "tests/client/ui/Windows.h"

using namespace client;
using namespace engine;

namespace {

TEST(Drags, TheMapKeepsWhatItsLimitsLeave) {
    Loop loop;
    const auto near = NewNode("Near"), far = NewNode("Far");
    near->SetLocalPosition({1, 2, 3});
    const auto map = NewNode("Map")->Add<OnDrapMap>();
    map->targetXPercent = 1;
    map->drapDatas = {{near, 1}, {nullptr, 1}, {far, 0.5f}};
    loop.Step(0.1f);
    ASSERT_EQ(OnDrapMap::Instance, map);

    // Only the first row of the table names its type; the others are built from it. The horizontal
    // way stops at 20 on either side: 25 takes the near layer from 1 to 21, and the -10 after it
    // counts from the kept 20, which gives 11 and not 16.
    struct Case {
        float x, y;
        glm::vec3 near;
    };
    // The vertical way goes on until 0.4 of it is 5, and moves the layers by 0.4 of itself.
    for (const auto& [x, y, place] : {Case{25, 0, {21, 2, 3}},
                                      {-10, 5, {11, 4, 3}},
                                      {-100, 100, {-19, 7, 3}},
                                      {NAN, 1, {-19, 7, 3}},
                                      {0, -100, {-19, -3, 3}}}) {
        // The row with NAN has to leave the layers where they are. Once added to the way, it would
        // make each later sum NAN as well.
        map->OnDrapMapOperation(x, y);
        EXPECT_NEAR(glm::distance(near->LocalPosition(), place), 0, 0.0001f) << x << " " << y;
    }
    // This layer has a share of 0.5, so the final way of -20 moves it by -10. The entry without a
    // node before it must not keep it from being moved.
    EXPECT_NEAR(far->LocalPosition().x, -10, 0.0001f);
    map->ResetPos();
    EXPECT_EQ(near->LocalPosition(), glm::vec3(1, 2, 3));
    EXPECT_EQ(far->LocalPosition(), glm::vec3(0));
    EXPECT_EQ(map->curXDis, 0);
}

class Models : public WithWindows {};

TEST_F(Models, TurnUnderAFingerAndBack) {
    Run("UI_Knights = {OnDrag = function() Note('turned') end}");
    const auto drag = NewNode("Area")->Add<UIDragRotate>();
    drag->Target = NewNode("Model");
    drag->Target->SetLocalEuler({0, 20, 0});
    loop.Step(0.02f);
    Calls();
    drag->OnDrag({100, 0});  // counts as 30
    // The turn goes against the drag by 30 * 0.02 * 30 = 18 degrees, from 20 to 2. The 0.02
    // matches the length of the loop step taken before.
    EXPECT_NEAR(drag->Target->LocalEuler().y, 20 - 30 * 0.02 * 30, 0.01);
    EXPECT_THAT(Calls(), testing::ElementsAre("turned"));
    drag->OnDrag({NAN, 0});
    for (int i = 0; i < 10; ++i) loop.Step(0.25f);
    // After 2.5 seconds the model still stands at 2, and neither the wait nor the NAN drag has
    // turned it. Ten seconds more bring it back to its first angle.
    EXPECT_NEAR(drag->Target->LocalEuler().y, 2, 0.01);
    for (int i = 0; i < 40; ++i) loop.Step(0.25f);
    EXPECT_NEAR(drag->Target->LocalEuler().y, 20, 0.001);
}

/// A stick in the middle of the screen.
class Sticks : public WithWindows {
protected:
    Sticks() {
        // Adding 0 makes a plain zero of a minus zero, which would print as -0.0. The y is not
        // noted.
        Run("function Steer(x, y, z, isHeld) Note(string.format('%.1f %.1f %s', x + 0, z + 0, tostring(isHeld))) end");
    }
    // Builds a large area at depth 1 and a small knob at depth 5 that stands in a base of its own.
    // The knob stays inactive until its fields are set, so that the stick starts with them. The
    // step and Calls() at the end let it start and drop whatever it noted meanwhile.
    Ref<JoyStickControl> NewStick(JoyStickControl::ShowType type) {
        const auto touchable = [](const Ref<Node>& node, int size, int depth) {
            const auto widget = node->Add<WidgetTexture>();
            widget->SetSize(size, size);
            widget->SetDepth(depth);
            node->Add<BoxCollider>();
            widget->ResizeCollider();
        };
        const auto area = NewNode("Area", root->list[0]), base = NewNode("Base", root->list[0]);
        touchable(area, 600, 1);
        const auto knob = NewNode("Knob", base);
        touchable(knob, 50, 5);
        knob->SetActive(false);
        const auto stick = knob->Add<JoyStickControl>();
        stick->callbackFunc = "Steer";
        stick->showType = type;
        stick->area = area;
        stick->smoothSpeed = 1000;
        // Scripts set the limits while the window is still being opened.
        stick->SetBorder(stick->leftX / stick->Speed, stick->rightX / stick->Speed, stick->topY / stick->Speed,
                         stick->bottomY / stick->Speed);
        knob->SetActive(true);
        loop.Step(0.02f);
        Calls();
        return stick;
    }
    /// In UI units from the middle of the screen.
    void Touch(int finger, InputEvent::Kind kind, glm::vec2 place) {
        Input::Current().Push({.kind = kind, .finger = finger, .position = place + glm::vec2(667, 375)});
        loop.Step(0.02f);
    }
};

TEST_F(Sticks, FollowTheirOwnFinger) {
    using enum InputEvent::Kind;
    const auto stick = NewStick(JoyStickControl::ShowType::Static);
    Input::Current().SetMultiTouch(false);
    // A held knob is raised by 1000 and has to come back to exactly this depth.
    const int depth = stick->GetNode().Get<Widget>()->Depth();
    Touch(1, TouchBegan, {5, 0});
    EXPECT_EQ(stick->GetNode().Get<Widget>()->Depth(), depth + 1000);
    Touch(1, TouchMoved, {35, 40});
    // The way counts from where the finger came down: (5, 0) to (35, 40) is (30, 40), noted as -40
    // / 10 and 30 / 10. Counted from the middle, the second number would be 3.5.
    EXPECT_THAT(Calls(), testing::Contains("-4.0 3.0 true"));
    // Another thumb taps elsewhere.
    Touch(2, TouchBegan, {-400, 100});
    EXPECT_THAT(Calls(), testing::ElementsAre("-4.0 3.0 true"));
    // Multi-touch was switched off above, but a held stick switches it on, so the second finger is
    // seen.
    EXPECT_EQ(WidgetCamera::TouchCount(), 2);
    Touch(1, TouchMoved, {500, 0});
    // The finger is 495 away from where it came down, but the knob stops at 100.
    EXPECT_EQ(stick->GetNode().LocalPosition(), glm::vec3(100, 0, 0));
    Calls();
    Touch(1, TouchEnded, {500, 0});
    EXPECT_THAT(Calls(), testing::ElementsAre("0.0 666.7 false"));
    EXPECT_EQ(stick->GetNode().LocalPosition(), glm::vec3(0));
    EXPECT_EQ(stick->GetNode().Get<Widget>()->Depth(), depth);
    // The thumb that holds the stick is followed to its end.
    Touch(2, TouchEnded, {-400, 100});
    EXPECT_EQ(WidgetCamera::TouchCount(), 0);

    // A closed joystick lets go, too.
    Touch(3, TouchBegan, {0, 0});
    Calls();
    stick->GetNode().SetActive(false);
    // No step follows, so the one last report has to come from the deactivation itself.
    EXPECT_THAT(Calls(), testing::ElementsAre(testing::EndsWith("false")));
}

TEST_F(Sticks, TwoCanBeHeld) {
    using enum InputEvent::Kind;
    NewStick(JoyStickControl::ShowType::Static)->GetNode().Parent()->SetLocalPosition({-300, 0, 0});
    NewStick(JoyStickControl::ShowType::Static);
    Touch(1, TouchBegan, {-300, 0});
    // The setting may change meanwhile.
    Input::Current().SetMultiTouch(false);
    Touch(2, TouchBegan, {0, 0});
    Touch(1, TouchEnded, {-300, 0});
    // The end of the first drag must not take multi-touch from the second stick. The last release
    // puts the setting back, to the false that was set during the drag.
    EXPECT_TRUE(Input::Current().MultiTouch());
    Touch(2, TouchEnded, {0, 0});
    EXPECT_FALSE(Input::Current().MultiTouch());
}

TEST_F(Sticks, LetGoWhenTheirWindowIsHidden) {
    using enum InputEvent::Kind;
    AddTemplate("Window", R"({"name": "Window", "components": [{"WidgetPanel": {}}]})");
    const auto show = [&] { root->ShowUiByType(0, "Window", 0, 0, 0, 0, 0, 0, 0); };
    show();
    const auto stick = NewStick(JoyStickControl::ShowType::Static);
    stick->GetNode().Parent()->SetParent(Window("Window"));
    Touch(1, TouchBegan, {0, 0});
    Touch(1, TouchMoved, {30, 40});
    Calls();
    root->CloseUI("Window", 0, 0, 0, "");
    // Closing the window ends the drag with a single report, which repeats the last direction.
    EXPECT_THAT(Calls(), testing::ElementsAre("-4.0 3.0 false"));
    Touch(1, TouchMoved, {60, 40});
    show();
    Touch(1, TouchMoved, {0, 0});
    Touch(1, TouchEnded, {0, 0});
    // Both "true" and "false" end with "e", so no report at all is allowed here. The finger that
    // was down when the window closed has lost the stick, and it takes a new TouchBegan to hold it
    // again.
    EXPECT_THAT(Calls(), testing::Not(testing::Contains(testing::EndsWith("e"))));
    Touch(1, TouchBegan, {0, 0});
    EXPECT_THAT(Calls(), testing::Contains(testing::EndsWith("true")));
}

TEST_F(Sticks, DynamicOnesComeUpUnderTheFinger) {
    using enum InputEvent::Kind;
    const auto stick = NewStick(JoyStickControl::ShowType::Dynamic);
    const Ref<Node> base = stick->GetNode().Parent();
    EXPECT_FALSE(base->Active());
    Touch(1, TouchBegan, {-100, 50});
    EXPECT_TRUE(base->Active());
    EXPECT_NEAR(distance(glm::vec2(base->LocalPosition()), glm::vec2(-100, 50)), 0, 0.1);
    Touch(1, TouchMoved, {-70, 90});
    // The base now stands where the finger came down, so (30, 40) from there gives the same
    // numbers as for a static stick.
    EXPECT_THAT(Calls(), testing::Contains("-4.0 3.0 true"));
    // Another finger in the same area changes nothing.
    Touch(2, TouchBegan, {200, 0});
    Touch(2, TouchEnded, {200, 0});
    EXPECT_THAT(Calls(), testing::Each(std::string("-4.0 3.0 true")));
    Touch(1, TouchEnded, {-70, 90});
    EXPECT_FALSE(base->Active());

    // A drag whose window closes meanwhile is hidden when the window opens again.
    Touch(1, TouchBegan, {0, 0});
    base->Parent()->SetActive(false);
    base->Parent()->SetActive(true);
    loop.Step(0.02f);
    EXPECT_FALSE(base->Active());
}

}  // namespace
