/*
 * Moves a clock by hand to test when a bright component dims the screen and when it gives
 * everything back. Pass adds whole seconds to the clock and runs one step of the loop, in which
 * the component sees the new time. Its effect is read from its brightness state, from the frame
 * rate the fixture hears of and from how often the layer template is held.
 */
#include "client/core/GameSetting.h"
#include "client/ui/Bright.h"
#include "engine/physics/Collider.h"
#include "engine/platform/SimulatedPlugin.h"
#include "engine/widget/WidgetEventListener.h"
#include "tests/client/ui/Windows.h"

using namespace client;
using namespace engine;

namespace {

class PowerSaving : public WithWindows {
protected:
    PowerSaving() {
        SetDateSource({[this] { return DateTime(DateTime::UnixEpoch + now * DateTime::TicksPerSecond, DateKind::Utc); },
                       [](DateTime) { return 0; }});
        SetBrightness("0.8");
        RegisterPhysicsTypes(Types::All());
        AddTemplate(Layer, R"({"name": "BlockLayer", "components": [{"WidgetEventTrigger": {}}, {"BoxCollider": {}}],
                               "children": [{"name": "Mask"}]})");
        // Added before SetFrameRate is called below, so that the first change can be heard as
        // well.
        GameSetting::onChange.Add(this, [this](Setting what, float value) {
            if (what == Setting::TargetFrameRate) frameRate = value;
        });
        settings = NewNode("settings")->Add<GameSetting>();
        settings->PowerSaveEnable = true;
        GameSetting::SetFrameRate(60);
        saver = NewNode("saver")->Add<bright>();
        loop.Step();
    }
    // The date source and the listener both point to this fixture and could be called after its
    // end if they stayed.
    ~PowerSaving() override {
        SetDateSource(MachineDates());
        Plugin::SetCurrent(std::make_unique<SimulatedPlugin>());
        GameSetting::onChange.Remove(this);
    }
    // The value goes into the JSON without quotes, so "0.8" arrives as the number 0.8.
    static void SetBrightness(const std::string& value) {
        Plugin::SetCurrent(
            std::make_unique<SimulatedPlugin>(R"({"functions": {"GetScreenBrightNess": {"answer": )" + value + "}}}"));
    }
    void Pass(std::int64_t seconds) {
        now += seconds;
        loop.Step();
    }
    bool IsDark() const { return saver->GetBrightnessState() == bright::BrightnessState::Low; }

    static constexpr const char* Layer = "UI/BlockLayer.prefab";
    std::int64_t now = 0;
    float frameRate = 0;
    Ref<GameSetting> settings;
    Ref<bright> saver;
};

TEST_F(PowerSaving, SavesUntilATouch) {
    Pass(60);
    EXPECT_FALSE(IsDark());
    // The 61st idle second dims the screen; 60 are not enough.
    Pass(1);
    EXPECT_TRUE(IsDark());
    EXPECT_EQ(frameRate, 30);
    EXPECT_FALSE(GameSetting::EnablePostEffect() || GameSetting::EnableHDR());
    const auto layer = root->GetNode().FindPath("BlockLayer(Clone)");
    ASSERT_TRUE(layer);
    EXPECT_EQ(layer->Get<BoxCollider>()->size, glm::vec3(root->ScreenSize(), 0));
    EXPECT_FALSE(layer->FindPath("Mask")->Active());
    Pass(1000);
    EXPECT_EQ(bundles->held[Layer], 1);

    layer->Get<WidgetEventTrigger>()->OnPress(false);
    EXPECT_FALSE(IsDark());
    EXPECT_EQ(frameRate, 60);
    EXPECT_TRUE(GameSetting::EnablePostEffect() && GameSetting::EnableHDR());
    // The press restores the settings at once, but the layer is gone only after a step.
    loop.Step();
    EXPECT_FALSE(layer);
    EXPECT_EQ(bundles->held[Layer], 0);
}

TEST_F(PowerSaving, LeavesWhoPlaysOrDoesNotWantItAlone) {
    Pass(59);
    Input::Current().Push({.kind = InputEvent::Kind::KeyDown, .key = Key('a')});
    Pass(1);
    // The key went down at 60 and it is now 121. These 61 seconds would be enough, but a key held
    // down counts as playing.
    Pass(61);
    EXPECT_FALSE(IsDark());
    Input::Current().Push({.kind = InputEvent::Kind::KeyUp, .key = Key('a')});
    // No time passes, but the step takes in the release at 121.
    Pass(0);
    settings->PowerSaveEnable = false;
    Pass(61);
    EXPECT_FALSE(IsDark());
    settings->PowerSaveEnable = true;
    // At 183 the release is 62 seconds old, so the time with the setting off has counted as idle.
    Pass(1);
    EXPECT_TRUE(IsDark());
}

TEST_F(PowerSaving, EndsWithTheWindowThatAskedForIt) {
    DestroyNow(saver);
    for (const Ref<Node> window : {NewNode("window"), NewNode("window", root->GetNode())}) {
        saver = window->Add<bright>();
        loop.Step();
        Pass(61);
        EXPECT_TRUE(IsDark());
        DestroyNow(window);
        // Checked without a step: destroying the window has to restore everything by itself.
        EXPECT_EQ(frameRate, 60);
        EXPECT_EQ(bundles->held[Layer], 0);
    }
}

TEST_F(PowerSaving, HasNothingToDoOnADarkScreen) {
    DestroyNow(saver);
    SetBrightness("0.1");
    saver = NewNode("dark")->Add<bright>();
    loop.Step();
    Pass(61);
    EXPECT_FALSE(IsDark());
    EXPECT_EQ(bundles->held[Layer], 0);
}

}  // namespace
