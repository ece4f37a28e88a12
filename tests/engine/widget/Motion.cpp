/*
 * Checks what moves over time: tweens, scroll views under a finger or an order, and the grid and
 * table that place their children. A scroll case builds its view with AddView, sends touches or
 * calls a move, waits for the motion to end and then reads the place of the panel. The views move
 * the node of the panel and shift its clip region the other way, so that the window stands still
 * while the content passes.
 */
#include "engine/widget/WidgetCenterOnChild.h"
#include "engine/widget/WidgetEventListener.h"
#include "engine/widget/WidgetGrid.h"
#include "engine/widget/WidgetScrollView.h"
#include "engine/widget/WidgetSpringPanel.h"
#include "engine/widget/WidgetTweens.h"
#include "engine/widget/WidgetTypes.h"
#include "tests/engine/widget/Ui.h"

using namespace engine;
using testing::ElementsAre;

namespace {

/// Writes down what it is told at its end.
class Noting : public WidgetTweenWidth {
public:
    // Belongs to the case and has to be set before the tween ends, because both functions below
    // write to it.
    std::vector<std::string>* told = nullptr;
    void CallOnFiish() override { told->push_back("finish hook"); }
    void Hear() { told->push_back("message"); }

private:
    // Hear is described here so that it can be found by the name given in callWhenFinished.
    BOOST_DESCRIBE_CLASS(Noting, (WidgetTweenWidth), (Hear), (), ())
};

class Motion : public Ui {
protected:
    /// 400 by 400 of content behind a window of 200 by 200.
    Ref<WidgetScrollView> AddView(WidgetScrollView::Movement movement, int size = 400) {
        panel->SetClipping(WidgetPanel::Clipping::SoftClip);
        panel->SetBaseClipRegion({0, 0, 200, 200});
        panel->SetClipSoftness({0, 0});
        content = AddWidget<Widget>("content");
        content->SetSize(size, size);
        MakeTouchable(content);
        const auto view = panel->GetNode().Add<WidgetScrollView>();
        content->GetNode().Add<WidgetDragScrollView>();
        view->movement = movement;
        return view;
    }
    // Fifty frames are five seconds, enough for slides and springs to come to rest.
    void Wait(int frames = 50) {
        for (int i = 0; i < frames; ++i) loop.Step(0.1f);
    }
    // How far the content has been scrolled. The clip offset is the same way with the opposite
    // sign.
    glm::vec2 Place() const { return Whole(panel->GetNode().LocalPosition()); }
    /// Without the rounding of the scaled root.
    static glm::vec3 Whole(glm::vec3 place) { return glm::round(place * 100.0f) / 100.0f; }
    Ref<Widget> content;
};

TEST_F(Motion, ATweenEndsInItsOrder) {
    const auto pad = AddWidget<Widget>("pad");
    std::vector<std::string> told;
    RegisterWidgetTypes(Types::All());
    Types::All().Add<Noting>();
    const auto tween = pad->GetNode().Add<Noting>();
    tween->told = &told;
    tween->from = 100;
    tween->to = 200;
    // The true makes this a callback for one time, so the list is empty afterwards. When it runs,
    // the width is final and the tween is already switched off.
    tween->onFinished.emplace_back(
        [&] { told.push_back("width " + std::to_string(pad->Width()) + (tween->Enabled() ? " on" : " off")); }, true);
    tween->eventReceiver = pad->GetNode();
    tween->callWhenFinished = "Hear";
    tween->ResetPlay();
    loop.Step(0.1f);
    // The last frame drew the panel for the first time. However long it took, the tween begins now.
    loop.Step(0.7f);
    EXPECT_EQ(pad->Width(), 100);
    loop.Step(0.5f);
    EXPECT_EQ(pad->Width(), 150);
    EXPECT_FALSE(tween->IsPlayOver());
    loop.Step(0.6f);
    EXPECT_THAT(told, ElementsAre("width 200 off", "finish hook", "message"));
    EXPECT_TRUE(tween->onFinished.empty());
    EXPECT_TRUE(tween->IsPlayOver());

    tween->PlayReverse();
    Wait(12);
    EXPECT_EQ(pad->Width(), 100);
    // Only the forward end counts as over. A tween that has played back to its start does not.
    EXPECT_FALSE(tween->IsPlayOver());
    tween->ResetForPlay();
    EXPECT_TRUE(tween->IsForward());
    EXPECT_EQ(tween->TweenFactor(), 0);
    tween->duration = 0;
    EXPECT_TRUE(tween->IsPlayOver());
}

TEST_F(Motion, LoopsGoOnAndPausedGamesMayStillAnimate) {
    const auto node = AddWidget<Widget>("pad")->GetNode().Parent();
    const auto tween = node->Add<WidgetTweenAlpha>();
    tween->from = 0;
    tween->style = WidgetTweener::Style::Loop;
    tween->ResetPlay();
    Time().scale = 0;
    Wait(2);
    loop.Step(1.25f);
    // After 1.25 seconds a loop of one second stands at 0.25. The time scale is 0, so the tween
    // has run on unscaled time; with ignoreTimeScale off it stands still.
    EXPECT_NEAR(panel->Alpha(), 0.25f, 0.001f);
    tween->ignoreTimeScale = false;
    loop.Step(0.25f);
    EXPECT_NEAR(panel->Alpha(), 0.25f, 0.001f);
}

TEST_F(Motion, ContentFollowsTheFingerAndComesBack) {
    AddView(WidgetScrollView::Movement::Horizontal);
    Press({0, 0});
    Move({-50, 20});
    EXPECT_EQ(Place(), glm::vec2(-50, 0));
    EXPECT_EQ(glm::round(panel->ClipOffset()), glm::vec2(50, 0));
    Move({-190, 20});
    EXPECT_LT(Place().x, -100);
    Move({-230, 20});
    // The content may go (400 - 200) / 2 = 100 either way. From -190 the finger moves 40 further,
    // of which half counts: -190 - 20 = -210.
    EXPECT_EQ(Place().x, -210) << "beyond its end it follows by half";
    Release({-230, 20});
    Wait();
    EXPECT_EQ(Place(), glm::vec2(-100, 0));
    EXPECT_EQ(glm::round(panel->ClipOffset()), glm::vec2(100, 0));

    // Also when what the finger drags is replaced.
    AddWidget<Widget>("new content")->SetSize(400, 400);
    Press({0, 0});
    Move({250, 0});
    // The finger stays down here. The view has to get over the loss of what was dragged and return
    // to its end at 100 without a release.
    Destroy(content->GetNode());
    Wait();
    EXPECT_EQ(Place(), glm::vec2(100, 0));
}

TEST_F(Motion, AThrownContentSlidesOnAndStopsInside) {
    AddView(WidgetScrollView::Movement::Vertical, 4000);
    Press({0, 0});
    for (int i = 1; i <= 4; ++i) Move({0, 20 * i});
    Release({0, 80});
    Wait();
    // The finger moved it by 80, so more than 100 proves a slide. The end would be at (4000 - 200)
    // / 2 = 1900.
    EXPECT_GT(Place().y, 100);
    EXPECT_LT(Place().y, 1900);
    const glm::vec2 stopped = Place();
    Wait(5);
    EXPECT_EQ(Place(), stopped);

    // A tap that stops it presses nothing.
    int clicks = 0;
    WidgetEventListener::Get(content->GetNode())->onClick.Add(this, [&] { ++clicks; });
    Press({0, 0});
    for (int i = 1; i <= 4; ++i) Move({0, -20 * i});
    Release({0, -80});
    Tap({0, 0});
    EXPECT_EQ(clicks, 0);
    Tap({0, 0});
    EXPECT_EQ(clicks, 1);
}

TEST_F(Motion, AHitchMakesNoThrow) {
    AddView(WidgetScrollView::Movement::Vertical, 40000);
    using enum InputEvent::Kind;
    // All within one slow frame, and seen in the next ones.
    for (const auto& [kind, y] : {std::pair(TouchBegan, 0), {TouchMoved, 80}, {TouchEnded, 80}})
        Input::Current().Push({.kind = kind, .position = {667, 375 + y}});
    loop.Step(0.5f);
    for (int i = 0; i < 200; ++i) loop.Step(0.01f);
    EXPECT_GE(Place().y, 80);
    EXPECT_LT(Place().y, 120);
}

TEST_F(Motion, ContentIsSentToPlaces) {
    const auto view = AddView(WidgetScrollView::Movement::Horizontal, 1000);
    view->MoveToPosImmediately(-300);
    EXPECT_EQ(Place(), glm::vec2(-300, 0));
    EXPECT_EQ(glm::round(panel->ClipOffset()), glm::vec2(300, 0));
    // The end is at (1000 - 200) / 2 = 400, so -900 is held at -400.
    view->MoveToPosImmediately(-900);
    EXPECT_EQ(Place(), glm::vec2(-400, 0));

    view->MoveToPos(-100);
    Wait();
    EXPECT_EQ(Place(), glm::vec2(-100, 0));
    // The spring switches itself off when it has arrived.
    EXPECT_FALSE(panel->GetNode().Get<WidgetSpringPanel>()->Enabled());
    view->MoveBegin();
    view->MoveToPos(-50);
    Wait();
    // This leads to 0, not to the -100 at which MoveBegin was called.
    view->MoveToOriginalPos(0);
    Wait();
    EXPECT_EQ(Place(), glm::vec2(0, 0));
    view->MoveToPosImmediately(-200);
    view->ReturnToOriginalPos();
    Wait();
    EXPECT_EQ(Place(), glm::vec2(0, 0));
    view->MoveToPosImmediately(-200);
    view->ReturnToOriginalPosimmediately();
    EXPECT_EQ(Place(), glm::vec2(0, 0));
    EXPECT_EQ(glm::round(panel->ClipOffset()), glm::vec2(0, 0));
}

TEST_F(Motion, ContentThatSlidesObeys) {
    const auto view = AddView(WidgetScrollView::Movement::Horizontal, 4000);
    // The first throw starts from 0, the later ones from -300, the very place that is ordered. In
    // both cases the order has to win over the slide.
    const std::function<void()> orders[] = {
        [&] { view->MoveToPos(-300); },
        [&] { view->MoveToPos(-300); },
        [&] { view->MoveToPosImmediately(-300); },
    };
    for (const auto& order : orders) {
        Press({0, 0});
        for (int i = 1; i <= 4; ++i) Move({-20 * i, 0});
        Release({-80, 0});
        order();
        Wait();
        // The difference is the index of the order that failed.
        EXPECT_EQ(Place(), glm::vec2(-300, 0)) << &order - orders;
    }
}

TEST_F(Motion, AGridPlacesAndCentresItsChildren) {
    AddView(WidgetScrollView::Movement::Horizontal);
    const auto holder = Make("grid", panel->GetNode());
    const auto grid = holder->Add<WidgetGrid>();
    grid->cellWidth = 100;
    grid->cellHeight = 50;
    grid->maxPerLine = 2;
    grid->sorting = WidgetArrangement::Sorting::Alphabetic;
    grid->hideInactive = true;
    for (const char* name : {"c", "a", "hidden", "b"}) Make(name, holder)->Add<Widget>();
    holder->FindPath("hidden")->SetActive(false);
    grid->Reposition();
    // Sorted by name with two to a line: a and b fill the first row, and c begins the second, 50
    // lower. That c was made first does not matter.
    EXPECT_EQ(Whole(holder->FindPath("a")->LocalPosition()), glm::vec3(0, 0, 0));
    EXPECT_EQ(Whole(holder->FindPath("b")->LocalPosition()), glm::vec3(100, 0, 0));
    EXPECT_EQ(Whole(holder->FindPath("c")->LocalPosition()), glm::vec3(0, -50, 0));

    const auto center = holder->Add<WidgetCenterOnChild>();
    Wait();
    center->CenterOn(holder->FindPath("b"));
    Wait();
    // The child b lies 100 to the right of the middle, so the panel goes 100 to the left.
    EXPECT_EQ(Place(), glm::vec2(-100, 0));
}

TEST_F(Motion, ATableGivesEachChildTheRoomThatItNeeds) {
    const auto holder = Make("table", panel->GetNode());
    const auto table = holder->Add<WidgetTable>();
    table->columns = 2;
    table->padding = {5, 0};
    const glm::ivec2 sizes[] = {{40, 20}, {60, 30}, {80, 10}};
    for (const glm::ivec2 size : sizes) {
        const auto widget = Make("child", holder)->Add<Widget>();
        // With this pivot the place of the node is the top left corner of the child.
        widget->SetPivot(WidgetPivot::TopLeft);
        widget->SetSize(size.x, size.y);
    }
    table->Reposition();
    EXPECT_EQ(Whole(holder->Child(0)->LocalPosition()), glm::vec3(5, 0, 0));
    // A column is as wide as its widest child, here 80, with padding on both sides: 5 + 80 + 5 + 5
    // = 95. The first row is as high as its highest child, 30, so the third child stands at -30.
    EXPECT_EQ(Whole(holder->Child(1)->LocalPosition()), glm::vec3(95, 0, 0));
    EXPECT_EQ(Whole(holder->Child(2)->LocalPosition()), glm::vec3(5, -30, 0));
}

}  // namespace
