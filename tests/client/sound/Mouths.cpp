/*
 * Checks that recorded lip shapes move the vowel layers of an animator in step with a spoken line.
 * The fixture puts clips and one asset of shapes among the bundles, starts a line at LipMgr, steps
 * the loop and calls UpdateLip by hand before it reads a layer's weight. Later tests come to the
 * same mouths through a character and through SoundManager. The count of held bundles shows
 * whether an asset was given back.
 */
#include "client/core/LipSyncSequence.h"
#include "client/sound/LipMgr.h"
#include "tests/client/sound/SoundStage.h"

using namespace client;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// A speaker whose model has the layers of four vowels, and a line of ten shapes: the n-th opens "a" by n tenths.
class Mouths : public SoundStage {
protected:
    Mouths() {
        Rows("20 2 1\n21 2 1");
        AddClip("Sound/20.mp3", 2);
        AddClip("Sound/21.mp3", 2);
        const auto controller = std::make_shared<engine::AnimatorController>();
        // The order gives the layer numbers used below: "a" is 2 and "u" is 4. There is no layer
        // for "e", which the first test expects to be reported.
        for (const char* name : {"Base Layer", "o", "a", "i", "u"})
            controller->layers.push_back({.name = name, .weight = 0, .states = {{.name = "Rest"}}});
        speaker = engine::NewNode("Speaker")->Add<engine::Animator>();
        speaker->SetController(controller);
        const auto line = std::make_shared<LipSyncSequence>();
        line->length = 2;
        // Ten shapes over 2 s last 0.2 s each. After 0.3 s the shape is number 0.3 / 0.2 = 1,
        // which opens "a" by 10 of 100, a weight of 0.1; the third number keeps "u" at 0.5 until
        // the line ends.
        for (int i = 0; i < 10; ++i) line->entries.push_back({{i * 10, 0, 50}});
        bundles->assets["Sound/20_lipSync.asset"] = line;
        loop.Step(0);
        log.Take();
    }
    ~Mouths() override { LipMgr::DestroyInstance(); }
    /// How far "a" is open after so many seconds.
    float Open(float seconds) {
        loop.Step(seconds);
        LipMgr::Instance().UpdateLip();
        return std::round(speaker->LayerWeight(2) * 10) / 10;
    }
    void Speak(const std::string& line) { LipMgr::Instance().PlayLip("Sound/" + line + "_lipSync", speaker, 2); }

    engine::Ref<engine::Animator> speaker;
};

TEST_F(Mouths, FollowTheRecordedShapesAndClose) {
    Speak("20");
    EXPECT_THAT(Lines(), ElementsAre(HasSubstr("Speaker找不到元音e状态机层")));
    EXPECT_FLOAT_EQ(Open(0.3f), 0.1f);
    EXPECT_FLOAT_EQ(speaker->LayerWeight(4), 0.5f);
    Open(0.3f);
    EXPECT_FLOAT_EQ(Open(0.3f), 0.4f);
    // The time is now 1.01 s. A step of 0.1 s would land on the border between shapes 4 and 5,
    // where rounding could choose either.
    EXPECT_FLOAT_EQ(Open(0.11f), 0.5f);
    for (int i = 0; i < 3; ++i) EXPECT_GT(Open(0.3f), 0.5f);
    EXPECT_FLOAT_EQ(Open(0.1f), 0);
    EXPECT_FLOAT_EQ(speaker->LayerWeight(4), 0);
    EXPECT_EQ(Held(), 0);
}

TEST_F(Mouths, StopAlsoWhatStillLoads) {
    bundles->isSlow = true;
    Speak("20");
    LipMgr::Instance().StopLip();
    // The asset comes after the stop, so it may neither open the mouth nor stay held.
    bundles->Arrive("Sound/20_lipSync.asset");
    EXPECT_FLOAT_EQ(Open(0.3f), 0);
    EXPECT_EQ(Held(), 0);

    bundles->isSlow = false;
    Speak("20");
    Speak("21");
    EXPECT_THAT(log.Take(), testing::Contains("error LoadLip resObj is null ; bundle:Sound/21_lipSync.asset"));
    engine::DestroyNow(speaker->GetNode());
    LipMgr::Instance().UpdateLip();
    EXPECT_EQ(Held(), 0);
}

TEST_F(Mouths, OfACharacterFollowASourceOfItsOwn) {
    const auto controller =
        std::dynamic_pointer_cast<engine::AnimatorController>(bundles->assets["Model/Anna.controller"]);
    for (const char* name : {"a", "i", "u", "e", "o"})
        controller->layers.push_back({.name = name, .weight = 0, .states = {{.name = "Rest"}}});
    ObjBaseEx& anna = Make(5);
    bundles->assets["Sound/20.mp3"]->SetAssetName("Sound/20.mp3");
    bundles->assets["Sound/20_lipSync.asset"]->SetAssetName("Sound/20_lipSync.asset");
    anna.AnimPlayMouthByID(20);
    const auto source = anna.ObjTransform()->Add<engine::AudioSource>();
    anna.Animator()->Mouth().audioSource = source;
    const auto open = [&] { return Part(anna, "Model")->Get<engine::Animator>()->LayerWeight(4); };
    Step(3);
    EXPECT_EQ(open(), 0) << "it is not heard yet";
    source->clip = std::dynamic_pointer_cast<engine::AudioClip>(bundles->assets["Sound/20.mp3"]);
    source->Play();
    Step(15);
    // After a shape of 0.7 the tolerance admits a neighbour, since shapes lie 0.1 apart.
    EXPECT_NEAR(open(), 0.7f, 0.11f);
    source->Stop();
    Step();
    EXPECT_EQ(open(), 0);
}

TEST_F(Mouths, BelongToWhomTheLineIsGiven) {
    Make(5);
    AddClip("Sound/20.mp3", 2);
    sounds->PlaySound(20, 5);
    EXPECT_EQ(bundles->held["Sound/20_lipSync.asset"], 1);
    // Drops the hold of the first line, so that the count below speaks only of the script's call.
    LipMgr::Instance().StopLip();
    Run("soundfunction.PlaySound(20, 5, 1)");
    EXPECT_EQ(bundles->held["Sound/20_lipSync.asset"], 0) << "three arguments name nobody";
}

TEST_F(Mouths, CloseWhenTheirLineIsCutOff) {
    Make(5);
    std::uint32_t tag = 0;
    // The closures take the tag by reference, so the first one stops the line begun in its own
    // round. The voice switch goes off and on again, or the next round could not speak.
    const std::function<void()> ends[] = {
        [&] { sounds->StopSoundEffectByTag(tag); },
        [&] { sounds->StopAllSoundEffect(); },
        [&] { sounds->StopDialog(0); },
        [&] { sounds->SetEnableVioce(false), sounds->SetEnableVioce(true); },
        [&] { sounds->PlaySound(21); },  // nobody is seen to speak it
    };
    for (const auto& end : ends) {
        tag = sounds->PlaySound(20, 5);
        EXPECT_TRUE(LipMgr::Instance().Speaker());
        end();
        EXPECT_FALSE(LipMgr::Instance().Speaker()) << &end - ends;
    }
}

}  // namespace
