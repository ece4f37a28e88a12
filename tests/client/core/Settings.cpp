/*
 * Sends keys and text values through GameSetting::SetChange and checks what its listeners are
 * told. The fixture listens to onChange, keeping the last value of each setting in told and the
 * number of calls in count. Further tests cover refused text, the screen scale, the event for new
 * shadows and the tier given to a device.
 */
#include <gmock/gmock.h>

#include <map>

#include "client/core/EventSystem.h"
#include "client/core/GameSetting.h"
#include "engine/base/Numbers.h"
#include "engine/object/World.h"
#include "engine/platform/Device.h"
#include "engine/run/Loop.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Settings : public testing::Test {
protected:
    void SetUp() override {
        // The device size is set before the settings object is made, so that the object starts
        // from known numbers.
        engine::ThisDevice().screenWidth = 2960;
        engine::ThisDevice().screenHeight = 1440;
        GameSetting::onChange.Add(this, [this](Setting what, float value) {
            told[what] = value;
            ++count;
        });
        settings = engine::NewNode("settings")->Add<GameSetting>();
    }
    void TearDown() override { GameSetting::onChange.Remove(this); }

    engine::Loop loop;
    std::map<Setting, float> told;
    int count = 0;
    engine::Ref<GameSetting> settings;
};

TEST_F(Settings, ReachTheirValuesByKey) {
    struct Case {
        const char *key, *value;
        Setting what;
        float expected;
    };
    // Values are often mapped and not passed on: 3 blend weights become 4, 45 frames become 30,
    // and 60 frames turn VSync on. An empty TuoluoOpen counts as on, where other keys refuse empty
    // text.
    for (const auto& [key, value, what, expected] : {
             Case{"AniSotropicTexture", "3", Setting::AnisotropicFiltering, 2},
             {"BlendWeights", "2", Setting::BlendWeights, 2},
             {"BlendWeights", "3", Setting::BlendWeights, 4},
             {"DepthOfFild", "2", Setting::DepthOfFieldFrozen, 1},
             {"EffectDetails", "2", Setting::Distortion, 0},
             {"EffectDetails", "9", Setting::Distortion, 1},
             {"FPS", "45", Setting::TargetFrameRate, 30},
             {"FPS", "60", Setting::VSyncCount, 1},
             {"LodBias", "1.5", Setting::LodBias, 1.5f},
             {"MaterialLevel", "1", Setting::RenderLevel, 2},
             {"PerObjShadowDephtBias", "0.25", Setting::ShadowDepthBias, 0.25f},
             {"Sawtooth", "1", Setting::AntiAliasing, 1},
             {"Sawtooth", "2", Setting::AntiAliasing, 0},
             {"SoundMusicEnable", "0", Setting::MusicOn, 0},
             {"UISoundValue", "0.5", Setting::UISoundsVolume, 0.5f},
             {"VoiceValue", "0.25", Setting::VoiceVolume, 0.25f},
             {"TuoluoOpen", "0", Setting::Gyroscope, 0},
             {"TuoluoOpen", "", Setting::Gyroscope, 1},
         }) {
        // Forgets what earlier rows told, so a key that tells nothing shows as -1.
        told.erase(what);
        settings->SetChange(key, value);
        EXPECT_EQ(told.contains(what) ? told[what] : -1, expected) << key;
    }
    count = 0;
    // The table above left VoiceValue at 0.25, and the same value again is not told. Keys are
    // matched with their case, so the second call finds no setting and is ignored.
    settings->SetChange("VoiceValue", "0.25");
    settings->SetChange("voicevalue", "1");
    EXPECT_EQ(count, 0);

    settings->SetChange("ColorGrading", "0");
    EXPECT_EQ(told[Setting::Hdr], 0);
    // Listeners were told 0, yet EnableHDR stays true: ColorGrading does not switch it.
    EXPECT_TRUE(GameSetting::EnableHDR());
    settings->SetChange("ColorGrading", "1");
    EXPECT_EQ(told[Setting::Hdr], 1);
}

TEST_F(Settings, RefuseWhatIsNoNumber) {
    count = 0;
    for (const char* key : {"FPS", "EffectDetails", "LodBias", "VoiceEnable"})
        for (const char* value : {"", "high", "1.5x", "99999999999999999999x"})
            EXPECT_THROW(settings->SetChange(key, value), engine::FormatError) << key << value;
    // One more than the largest 32-bit int. The smallest one, at the end of this test, is
    // accepted.
    EXPECT_THROW(settings->SetChange("FPS", "2147483648"), engine::FormatError);
    // A refused value must fail before any listener hears of it.
    EXPECT_EQ(count, 0);
    // GameQuality does not refuse text that is no number, but ends at level 2.
    settings->SetChange("GameQuality", "high");
    EXPECT_EQ(settings->GameQualityLevel, 2);
    settings->SetChange("EffectDetails", "-2147483648");
}

TEST_F(Settings, ScaleTheScreen) {
    const auto apply = [&](const char* level) {
        settings->SetChange("Resolution", level);
        // told keeps older values, so this is the state after the call even where the level told
        // nothing new.
        return std::vector{told[Setting::RenderScale], told[Setting::HalfHeight], told[Setting::HalfResolution]};
    };
    EXPECT_THAT(apply("3"), ElementsAre(1, 1080, 1));
    EXPECT_THAT(apply("2"), ElementsAre(0.75f, 1080, 0));
    EXPECT_THAT(apply("1"), ElementsAre(0.75f, 720, 1));
    // Level 0 gives the same as level 1.
    EXPECT_THAT(apply("0"), ElementsAre(0.75f, 720, 1));
}

TEST_F(Settings, TellNewShadowsAfterTheyAreStored) {
    std::vector<std::uint64_t> events;
    const int key = 0;
    // Reads the getter inside the callback. The new quality must already be stored when the event
    // is pushed, or listeners that ask for it would get the old one.
    EventSystem::Instance().RegEventExt(EventID::Event_QualityShadowUpdate, &key, [&](std::uint64_t quality) {
        EXPECT_EQ(GameSetting::ShadowQuality(), static_cast<int>(quality));
        events.push_back(quality);
    });
    settings->SetChange("DynamicShadow", "3");
    EXPECT_THAT(events, IsEmpty());
    settings->SetChange("DynamicShadow", "2");
    // The event carries the stored quality, 1 for the text "2".
    EXPECT_THAT(events, ElementsAre(1));
    settings->SetChange("DynamicShadow", "3");
    // The listener holds references to locals of this test, so it must not outlive it.
    EventSystem::DestroyInstance();
}

TEST_F(Settings, JudgeTheDevice) {
    const engine::Device before = engine::ThisDevice();
    // Memory can overrule the graphics name: the 640 is tier 1 with 4000 but tier 3 with 799.
    // Within a series the number decides, so 618 gives 2 and 616 gives 3. A name without a number,
    // or of an unknown maker, gives 3.
    for (const auto& [name, memory, tier] : {std::tuple{"Adreno (TM) 640", 4000, 1},
                                             {"Adreno (TM) 640", 799, 3},
                                             {"Adreno (TM) 616", 4000, 3},
                                             {"Adreno (TM) 618", 4000, 2},
                                             {"Adreno (TM) 540", 4000, 2},
                                             {"Adreno", 4000, 3},
                                             {"Mali-G76", 4000, 2},
                                             {"Mali-T880", 4000, 3},
                                             {"llvmpipe", 4000, 3}}) {
        engine::ThisDevice().graphicsName = name;
        engine::ThisDevice().memory = memory;
        EXPECT_EQ(GameSetting::CheceGameQuality(), tier) << name;
    }
    engine::ThisDevice() = before;
}

}  // namespace
