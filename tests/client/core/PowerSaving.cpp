/*
 * Moves a bright component through simulated time and checks when it dims the screen, what undoes
 * that and what keeps it from dimming. The fixture replaces the date source, the prefab loader and
 * the game's links with lambdas over its own fields, so brightness, frameRate and loads show what
 * the component did. Pass moves the clock and then steps the loop once. TearDown replaces these
 * global hooks, because their lambdas capture the fixture.
 */
#include <gmock/gmock.h>

#include "client/core/Bright.h"
#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "engine/input/Input.h"
#include "engine/object/Template.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Device.h"
#include "engine/run/Loop.h"
#include "engine/widget/WidgetEventListener.h"
#include "engine/widget/WidgetHooks.h"
#include "engine/widget/WidgetRoot.h"
#include "engine/widget/WidgetTypes.h"

using namespace client;
using namespace engine;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class PowerSaving : public testing::Test {
protected:
    void SetUp() override {
        SetDateSource({[this] { return DateTime(DateTime::UnixEpoch + now * DateTime::TicksPerSecond, DateKind::Utc); },
                       [](DateTime) { return 0; }});
        ThisDevice().screenWidth = 1920;
        ThisDevice().screenHeight = 1080;
        Input::Current().NextFrame();

        RegisterPhysicsTypes(Types::All());
        RegisterWidgetTypes(Types::All());
        auto layer = std::make_unique<Node>("BlockLayer");
        layer->Add<WidgetEventTrigger>();
        layer->Add<BoxCollider>();
        layer->AddPart(std::make_unique<Node>("Mask"));
        const auto source = std::make_shared<Template>(std::move(layer));
        WidgetHooks::Current().load = [this, source](const std::string& path, const auto& loaded) {
            // Goes up with a load and down with an unload, so 0 at the end of a test means that
            // the prefab was given back.
            ++loads;
            EXPECT_EQ(path, "UI/BlockLayer.prefab");
            loaded(source);
        };
        WidgetHooks::Current().unload = [this](const std::string&) { --loads; };

        windows = NewNode("UIRootLua");
        windows->Add<WidgetRoot>()->SetActiveHeight(720);
        Game::Links.windowRoot = [this] { return windows; };
        Game::Links.screenBrightness = [this] { return brightness; };
        Game::Links.setScreenBrightness = [this](float value) { brightness = value; };
        GameSetting::Sink[Quality::TargetFrameRate] = [this](float rate) { frameRate = rate; };
        settings = NewNode("settings")->Add<GameSetting>();
        settings->PowerSaveEnable = true;
        GameSetting::SetFrameRate(60);
        saver = NewNode("saver")->Add<bright>();
        // Steps once with the clock at 0, before a test lets time pass.
        loop.Step();
    }
    void TearDown() override {
        SetDateSource(MachineDates());
        WidgetHooks::Current() = {};
        Game::Links = {};
        GameSetting::Sink = {};
    }
    void Pass(std::int64_t seconds) {
        now += seconds;
        loop.Step();
    }

    // Declared before the references, so it is built before them and destroyed after them.
    Loop loop;
    std::int64_t now = 0;
    float brightness = 0.8f;
    float frameRate = 0;
    int loads = 0;
    Ref<Node> windows;
    Ref<GameSetting> settings;
    Ref<bright> saver;
};

TEST_F(PowerSaving, DarkensAndComesBackWithATouch) {
    // 60 idle seconds change nothing and the 61st dims. The brightness set in between, 0.9, is the
    // one that comes back later, so it is read when the screen is dimmed and not at the start.
    Pass(60);
    EXPECT_EQ(brightness, 0.8f);
    brightness = 0.9f;
    Pass(1);
    EXPECT_EQ(brightness, 0.1f);
    EXPECT_EQ(frameRate, 30);
    EXPECT_FALSE(GameSetting::EnablePostEffect() || GameSetting::EnableHDR());
    const auto layer = windows->FindPath("BlockLayer(Clone)");
    ASSERT_TRUE(layer);
    // The root is 720 units high on a 1920 by 1080 screen, so the width is 720 * 1920 / 1080 =
    // 1280.
    EXPECT_EQ(layer->Get<BoxCollider>()->size, glm::vec3(1280, 720, 0));
    EXPECT_FALSE(layer->FindPath("Mask")->Active());
    // Staying dark for long must not put a second layer under the root.
    Pass(1000);
    EXPECT_EQ(windows->ChildCount(), 1);

    layer->Get<WidgetEventTrigger>()->OnPress(false);
    EXPECT_EQ(brightness, 0.9f);
    EXPECT_EQ(frameRate, 60);
    EXPECT_TRUE(GameSetting::EnablePostEffect() && GameSetting::EnableHDR());
    // The settings are back at once, but the layer is gone and its prefab unloaded only after
    // another step.
    loop.Step();
    EXPECT_FALSE(layer);
    EXPECT_EQ(loads, 0);
}

TEST_F(PowerSaving, LeavesTheScreenToWhoPlaysOrDoesNotWantIt) {
    Pass(59);
    Input::Current().Push({.kind = InputEvent::Kind::KeyDown, .key = Key('a')});
    Input::Current().NextFrame();
    // The key is still down, so neither second 60 nor second 121 dims the screen.
    Pass(1);
    Pass(61);
    EXPECT_EQ(brightness, 0.8f);
    Input::Current().Push({.kind = InputEvent::Kind::KeyUp, .key = Key('a')});
    Input::Current().NextFrame();
    settings->PowerSaveEnable = false;
    Pass(61);
    EXPECT_EQ(brightness, 0.8f);
    settings->PowerSaveEnable = true;
    // Idle time counts on while the setting is off: 61 seconds have passed since the release, so
    // one more is enough.
    Pass(1);
    EXPECT_EQ(brightness, 0.1f);
}

TEST_F(PowerSaving, EndsWithTheWindowThatAskedForIt) {
    DestroyNow(saver);
    // The second window is the root that carries the dark layer, so there the layer's parent goes
    // too. It comes last because the first round still needs the root.
    for (const auto& window : {NewNode("window"), windows}) {
        window->Add<bright>();
        loop.Step();
        Pass(61);
        EXPECT_EQ(brightness, 0.1f);
        DestroyNow(window);
        EXPECT_EQ(brightness, 0.8f);
        loop.Step();
        EXPECT_EQ(loads, 0);
    }
}

TEST_F(PowerSaving, HasNothingToDoOnADarkScreen) {
    brightness = 0.1f;
    const auto dark = NewNode("dark")->Add<bright>();
    // Leaves just the component that was created when the screen was already at the dark level of
    // 0.1.
    DestroyNow(saver);
    loop.Step();
    Pass(61);
    EXPECT_EQ(windows->ChildCount(), 0);
    EXPECT_EQ(dark->GetBrightnessState(), bright::BrightnessState::Normal);
}

}  // namespace
