/*
 * Plays the demo window from its template on a headless display, with touches and text pushed in
 * as input events. The fixture registers types and assets, builds a camera and a root, and hangs
 * the window below them. Its helpers turn the names of nodes into screen points, push the events
 * and step the loop after each one. One case then compares colours in the last frame, the other
 * reads the state of the widgets.
 */
#include <gmock/gmock.h>

#include "engine/asset/AssetKinds.h"
#include "engine/asset/Content.h"
#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/object/Layers.h"
#include "engine/object/Template.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/render/Display.h"
#include "engine/render/Picture.h"
#include "engine/render/RenderTypes.h"
#include "engine/run/Loop.h"
#include "engine/text/Font.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetInput.h"
#include "engine/widget/WidgetProgressBar.h"
#include "engine/widget/WidgetRect.h"
#include "engine/widget/WidgetRoot.h"
#include "engine/widget/WidgetToggle.h"
#include "engine/widget/WidgetToolsEx.h"
#include "engine/widget/WidgetTypes.h"

using namespace engine;

namespace {

/// The demo window on a screen that no one sees, touched as a player would.
class DemoWindow : public testing::Test {
protected:
    DemoWindow() {
        SetLayerNames({"Default", "UI"});
        // Types and kinds of assets have to be known before the template is found and instantiated
        // further down.
        RegisterRenderTypes(Types::All());
        RegisterPhysicsTypes(Types::All());
        RegisterTextTypes(Types::All());
        RegisterWidgetTypes(Types::All());
        RegisterBasicAssets(AssetKinds::All());
        RegisterRenderAssets(AssetKinds::All());
        RegisterTextAssets(AssetKinds::All());
        Content::Current().SetLooseFolder("demo/content");
        // This input outlives a case, so what an earlier one left in it is cleared before it runs
        // in the new loop.
        Input::Current() = {};
        Input::Current().RunIn(loop);
        WidgetCamera::RunIn(loop);

        const auto eye = NewNode("UICamera");
        eye->SetPosition({0, 0, -10});
        const auto camera = eye->Add<Camera>();
        camera->orthographic = true;
        camera->orthographicSize = 1;
        camera->clear = Camera::Clear::Color;
        camera->background = {0.35f, 0.5f, 0.6f, 1};
        eye->Add<WidgetCamera>();
        const auto root = NewNode("UIRoot");
        root->Add<WidgetRoot>();
        const auto made = Content::Current().Find<Template>("UI2/WidgetShow.prefab");
        window = Instantiate(made->Root());
        // LocalPose keeps the pose that the template gives the window, so that the root's own
        // scale acts on it.
        window->SetParent(root, Keep::LocalPose);
        WidgetRect::ParentHasChanged(*window);
    }
    // The content outlives the case as well and must not keep the folder for the next one.
    ~DemoWindow() override { Content::Current().SetLooseFolder({}); }

    void Push(InputEvent event) {
        Input::Current().Push(std::move(event));
        // A step after each event keeps two events from falling into one frame.
        loop.Step(0.1f);
    }
    void Touch(InputEvent::Kind kind, const char* name, glm::vec2 offset = {}) {
        // Turns the place of the node into a screen point. The window stands in the middle of the
        // 1334 by 750 screen, hence 667 and 375, and one of its units is one pixel.
        const glm::vec3 place = window->ToLocal(window->FindPath(name)->Position());
        Push({.kind = kind, .position = glm::vec2(place) + offset + glm::vec2(667, 375)});
    }
    void Tap(const char* name) {
        Touch(InputEvent::Kind::TouchBegan, name);
        Touch(InputEvent::Kind::TouchEnded, name);
    }
    /// Holds still before the finger leaves, so that nothing is thrown.
    void Drag(const char* name, glm::vec2 way) {
        const glm::vec2 start = glm::vec2(window->ToLocal(window->FindPath(name)->Position())) + glm::vec2(667, 375);
        Push({.kind = InputEvent::Kind::TouchBegan, .position = start});
        Push({.kind = InputEvent::Kind::TouchMoved, .position = start + way * 0.5f});
        Push({.kind = InputEvent::Kind::TouchMoved, .position = start + way});
        for (int i = 0; i < 10; ++i) loop.Step(0.1f);
        Push({.kind = InputEvent::Kind::TouchEnded, .position = start + way});
    }
    void Draw(const char* name) {
        loop.Step();
        display.SaveLastFrame(testing::TempDir() + name);
    }

    // Stands before the display, so it listens while that is made and until it is gone. A single
    // log entry fails the case.
    LogSubscription subscription{[](const LogEntry& entry) { ADD_FAILURE() << entry.text; }};
    // Has to be declared before the display, which is made with it.
    Loop loop;
    Display display{loop, {DeviceKind::Headless, 1334, 750, "Test"}};
    Ref<Node> window;
};

TEST_F(DemoWindow, LooksRight) {
    Draw("widgets.png");
    const Picture picture = display.LastFrame();
    struct Spot {
        const char* what;
        int x, y;
        ByteColor color;
    };
    // From the top left, as in a picture viewer. The colours are those of the atlas and of the template.
    for (const Spot& spot :
         {Spot{"beside the window", 100, 100, {89, 128, 153}}, Spot{"its golden edge", 190, 375, {232, 196, 118}},
          Spot{"the slider's thumb", 478, 525, {203, 217, 230}}, Spot{"a cell of the list", 1000, 570, {54, 88, 130}},
          Spot{"below the clipped list", 1000, 629, {20, 35, 59}}}) {
        // The picture counts y from the bottom, the spots from the top: 570 becomes 750 - 1 - 570
        // = 179. The first spot shows the camera's background, where red is 0.35 * 255 = 89.
        const ByteColor seen = picture.At(spot.x, picture.height - 1 - spot.y);
        EXPECT_NEAR(seen.r, spot.color.r, 6) << spot.what;
        EXPECT_NEAR(seen.g, spot.color.g, 6) << spot.what;
        EXPECT_NEAR(seen.b, spot.color.b, 6) << spot.what;
    }
}

TEST_F(DemoWindow, IsPlayedByTouches) {
    const auto find = [&](const char* name) { return window->FindPath(name); };
    // Measured from the topmost node, which stays where it is when the list scrolls.
    const auto at = [&](const char* name) { return find(name)->Root()->ToLocal(find(name)->Position()); };
    loop.Step(0.1f);

    Tap("Sail");
    loop.Step(0.1f);
    loop.Step(0.5f);
    EXPECT_GT(find("Wheel")->LocalEuler().z, 180);

    EXPECT_TRUE(find("Watch")->Get<WidgetToggle>()->Value());
    Tap("Watch");
    EXPECT_FALSE(find("Watch")->Get<WidgetToggle>()->Value());

    Drag("Speed/Thumb", {-84, 0});
    EXPECT_NEAR(find("Speed")->Get<WidgetProgressBar>()->Value(), 0.4f, 0.01f);

    Tap("ShipName");
    // The event names no widget. The tap before it has chosen the input that takes the text.
    Push({.kind = InputEvent::Kind::Text, .text = "海燕 Petrel"});
    EXPECT_EQ(find("ShipName")->Get<WidgetInput>()->Value(), "海燕 Petrel");

    const glm::vec3 before = at("Charts/ScrollView/Grid/Cell1");
    Drag("Charts/ScrollView/Grid/Cell3", {5, 90});
    // The full 90 has to remain after the finger has left, while the 5 sideways are lost, because
    // this list moves only up and down.
    EXPECT_NEAR(at("Charts/ScrollView/Grid/Cell1").y, before.y + 90, 1);
    EXPECT_EQ(at("Charts/ScrollView/Grid/Cell1").x, before.x);
    for (int i = 0; i < 5; ++i) loop.Step(0.1f);
    Draw("widgets-played.png");
}

}  // namespace
