/*
 * Checks the window that shows the tree of nodes: folding, selecting, destroying and making nodes,
 * the outline in the picture and the width of the window. Tests build their nodes first and then
 * call Open, which adds the inspector and unfolds the scene. Rows are found by their whole text,
 * where ► marks a folded row and ▼ an open one.
 */
#include "client/inspector/RuntimeHierarchy.h"

#include <gmock/gmock.h>

#include "client/inspector/ColorViewer.h"
#include "client/inspector/Utility.h"
#include "client/render/PlanarReflect.h"
#include "client/render/SpriteEffects.h"
#include "engine/gui/Gui.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/Picture.h"
#include "tests/engine/gui/Tester.h"

using namespace engine;
using gui::DrawnControls;
using namespace client;

namespace {

class Hierarchy : public testing::Test {
protected:
    // Density and button sizes are shared by the whole program, and one test below changes the
    // density, so they are set anew for each test.
    Hierarchy() : display(loop, {DeviceKind::Headless, 1920, 1080, "Test"}), gui(loop), tester(loop) {
        Input::Current().RunIn(loop);
        ThisDevice().screenDensity = 160;
        Utility::buttonWidth = 300;
        Utility::buttonHeight = 50;
    }
    /// Makes what was built so far known to it, and shows it.
    void Open() {
        inspector = NewNode("inspector")->Add<RuntimeHierarchy>();
        tester.Step();
        // The inspector stays out of sight until it is asked to show its windows.
        EXPECT_FALSE(tester.Shows("Hide"));
        inspector->ShowWindows();
        tester.Step(2);
        tester.Tap("►  Scene : Untitled");
    }

    /// Where the window with the tree ends.
    float End() const {
        // A count of 0 means the labelled control itself. The window reaches 15 pixels beyond the
        // right side of its Hide button.
        const Rect hide = tester.After("Hide", 0).place;
        return hide.x + hide.width + 15;
    }

    // Comes first because the others are built with it; members are destroyed in reverse order, so
    // it also outlives them.
    Loop loop;
    Display display;
    Gui gui;
    GuiTester tester;
    Ref<RuntimeHierarchy> inspector;
};

TEST_F(Hierarchy, UnfoldsSelectsAndDestroysNodes) {
    const auto ship = NewNode("ship");
    const auto mast = NewNode("mast", ship);
    const auto flag = NewNode("flag", mast);
    // Nodes that are not active are listed too; the test needs this row later.
    NewNode("anchor")->SetActive(false);
    Open();
    tester.Tap("► ship");
    tester.Tap("► mast");
    // One tap on a folded row both opens it and selects its node.
    EXPECT_EQ(inspector->Selected(), mast);
    // The flag lies two levels below the ship, which makes 15 pixels for each level.
    EXPECT_EQ(tester.After("flag", 0).place.x - tester.After("▼ ship", 0).place.x, 30);

    // The control behind the name asks before it destroys. The question takes the place of the
    // name, so "flag" is gone until the answer. Asking about the anchor withdraws the question
    // about the flag.
    tester.TapAfter("flag");
    EXPECT_FALSE(tester.Shows("flag"));
    tester.Tap("No");
    tester.TapAfter("flag");
    // Only one is asked about at a time.
    tester.TapAfter("anchor");
    EXPECT_TRUE(tester.Shows("flag"));
    tester.TapAfter("flag");
    tester.Tap("Yes");
    EXPECT_FALSE(flag);
    EXPECT_TRUE(tester.Shows("mast"));
}

// The height of 1080 pixels covers 2 * 18 units. The mirror is 10 units to the right and 8 wide,
// so its sides are 300 ± 120 pixels from the middle, at 180 and 420. Half its height of 6 gives
// 90. The plane reaches 5 units each way, which is 150 pixels. Places inside and outside must stay
// dark, as only the edge is drawn.
TEST_F(Hierarchy, OutlinesWhatIsSelected) {
    const auto camera = NewNode("camera")->Add<Camera>();
    camera->GetNode().SetPosition({0, 0, -20});
    camera->clear = Camera::Clear::Color;
    camera->background = {0, 0, 0, 1};
    camera->orthographic = true;
    // Thirty pixels to a unit, around the middle.
    camera->orthographicSize = 18;
    const auto mirror = NewNode("mirror");
    mirror->SetPosition({10, 0, 0});
    mirror->Add<PlanarReflect>()->m_settings.m_Size = {8, 6, 8};
    const auto plane = NewNode("plane");
    // The plane lies flat by itself; this turns it to face the camera.
    plane->SetLocalEuler({90, 0, 0});
    plane->SetLocalScale(glm::vec3(10));
    plane->Add<PlaneEffect>();
    Open();
    // Looks at the place and its four neighbours, so that a line may be off by one pixel. The
    // colour must be pure white.
    const auto isLit = [&](int x, int y) {
        const Picture picture = display.LastFrame();
        int lit = 0;
        for (const int shift : {-1, 0, 1}) {
            lit += picture.At(960 + x + shift, 540 + y) == ByteColor(255, 255, 255);
            lit += picture.At(960 + x, 540 + y + shift) == ByteColor(255, 255, 255);
        }
        return lit > 0;
    };
    const std::pair<const char*, std::vector<std::pair<glm::ivec2, bool>>> cases[] = {
        {"mirror", {{{180, 50}, true}, {{420, 50}, true}, {{250, 90}, true}, {{250, 50}, false}, {{150, 50}, false}}},
        {"plane", {{{150, 50}, true}, {{-150, 50}, true}, {{50, 150}, true}, {{50, 50}, false}, {{180, 50}, false}}}};
    for (const auto& [name, places] : cases) {
        tester.Tap(name);
        // The window must be away before the picture is read, as it could cover the outline. The
        // selection outlasts this.
        tester.Tap("Hide");
        tester.Step();
        for (const auto& [place, expected] : places)
            EXPECT_EQ(isLit(place.x, place.y), expected) << name << place.x << " " << place.y;
        inspector->ShowWindows();
        tester.Step(2);
    }
}

// Hiding turns the node of the inspector off instead of destroying it. The scene is still unfolded
// afterwards, so the ship is visible without another tap.
TEST_F(Hierarchy, ComesBackAsItWas) {
    NewNode("ship");
    Open();
    tester.Tap("ship");
    tester.Tap("Hide");
    EXPECT_FALSE(inspector->GetNode().Active());
    inspector->ShowWindows();
    tester.Step();
    EXPECT_TRUE(tester.Shows("ship"));
}

// With the lock on, a tap still unfolds a row but no longer changes the selection.
TEST_F(Hierarchy, ALockLeavesTheSelection) {
    const auto ship = NewNode("ship");
    NewNode("mast", NewNode("yard"));
    Open();
    tester.Tap("ship");
    tester.Tap("Lock Inspector");
    tester.Tap("► yard");
    EXPECT_TRUE(tester.Shows("mast"));
    EXPECT_EQ(inspector->Selected(), ship);
}

TEST_F(Hierarchy, MakesNodesInTheSceneOfTheRow) {
    const auto harbour = loop.GetWorld().AddScene("harbour");
    // The scene is finished before the window opens, and its row then takes part in the tree.
    loop.GetWorld().FinishScene(harbour);
    Open();
    // Scenes without a number fold together.
    tester.TapAfter("▼  Scene : harbour");
    ASSERT_EQ(harbour.Roots().size(), 1u);
    EXPECT_EQ(harbour.Roots().front()->Name(), "New Game Object");
}

TEST_F(Hierarchy, HasNewViewersWhenOneWasRemoved) {
    NewNode("ship");
    Open();
    // Selecting needs this viewer, so the inspector must notice the loss and add another instead
    // of using a dead reference.
    DestroyNow(inspector->GetNode().Get<ColorViewer>());
    tester.Step();
    tester.Tap("ship");
    EXPECT_TRUE(inspector->Selected());
    EXPECT_TRUE(inspector->GetNode().Get<ColorViewer>());
}

// The window starts at a third of 1920, which is 640. Dragging its edge too far stops at the least
// width on either side: with 300 the end stays between 300 and 1620, with 150 between 150 and
// 1770.
TEST_F(Hierarchy, ItsBarStaysAwayFromTheEdges) {
    for (const auto& [density, least] : {std::pair(160.0f, 300.0f), {96.0f, 150.0f}}) {
        // Has to come before Open, so that the new inspector starts with this density.
        ThisDevice().screenDensity = density;
        Open();
        EXPECT_EQ(End(), 640);
        // Takes hold just right of the edge. The vertical part of the movement must not matter.
        tester.Drag({645, 500}, {100, 700});
        EXPECT_EQ(End(), least);
        tester.Drag({least + 5, 20}, {1900, 20});
        EXPECT_EQ(End(), 1920 - least);
        tester.Tap("Reset Window Position");
        EXPECT_EQ(End(), 640);
        // Only one inspector may be there in the next round, or its Hide button would be found
        // twice.
        DestroyNow(inspector);
    }
}

// Rows out of view are not drawn, which keeps a thousand nodes below a hundred controls. The price
// is that the height of the list must be reckoned correctly, or the last row could not be scrolled
// into view above the Hide button.
TEST_F(Hierarchy, TheEndOfALongTreeCanBeReached) {
    const auto crowd = NewNode("crowd");
    for (int i = 0; i < 1000; ++i) NewNode(std::to_string(i), crowd);
    Open();
    tester.Tap("► crowd");
    EXPECT_FALSE(tester.Shows("999"));
    // The pointer is put over the tree first, so that the scrolling goes there. The distance is
    // far more than needed and is expected to stop at the end.
    Input::Current().Play({{{.kind = InputEvent::Kind::Hover, .position = {200, 500}},
                            {.kind = InputEvent::Kind::Scroll, .position = {0, -10000}}}});
    tester.Step(3);
    const Rect last = tester.After("999", 0).place;
    EXPECT_LT(last.y + last.height, tester.After("Hide", 0).place.y);
    EXPECT_LT(DrawnControls().size(), 100u);
}

}  // namespace
