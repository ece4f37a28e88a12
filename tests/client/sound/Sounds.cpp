/*
 * Plays music, effects and spoken lines through SoundManager and checks what is heard, which
 * channel plays it and whether its clip is given back. Each of the three fixtures fills the table
 * with rows of its own kind; the test then advances the loop through Level or Step. Slow bundles
 * let a test decide when a clip arrives, so that stops and newer requests can overtake a load. In
 * the list of sources, music is number 5 and speech number 6, behind the five effect channels.
 */
#include "client/core/TimeScaleMgr.h"
#include "engine/run/Clock.h"
#include "tests/client/sound/SoundStage.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class Music : public SoundStage {
protected:
    Music() {
        // Type 0 is music. Tracks 1 and 3 name no fades, while track 2 has half a second for each,
        // so a test can tell whose fade is in use.
        Rows(R"(1 0 0.5 IsLoop=1
                2 0 0.5 IsLoop=1 FadeInTime=0.5 FadeOutTime=0.5
                3 0 0.5 IsLoop=1)");
        for (const char* path : {"Sound/1.mp3", "Sound/2.mp3", "Sound/3.mp3"}) AddClip(path, 1);
    }
};

TEST_F(Music, FadesFromOneTrackToTheNext) {
    EXPECT_GT(sounds->PlaySound(1), 0u);
    EXPECT_EQ(sounds->PlaySound(1), 0u) << "it was asked for last";
    EXPECT_FLOAT_EQ(Level(0.1f), 0.5f);
    // The old track goes down in the FadeOutTime of the new one: after 0.25 of 0.5 s it is at 0.5
    // × 0.5 = 0.25. Only when it is silent does track 2 rise, over another half second.
    sounds->PlaySound(2);
    EXPECT_FLOAT_EQ(Level(0.25f), 0.25f);
    EXPECT_FLOAT_EQ(Level(0.25f), 0);
    EXPECT_EQ(Held(), 1);
    EXPECT_FLOAT_EQ(Level(0.25f), 0.25f);
    EXPECT_FLOAT_EQ(Level(0.25f), 0.5f);
    // The clip lasts 1 s, so full loudness here also shows that the track loops.
    EXPECT_FLOAT_EQ(Level(1), 0.5f);
}

TEST_F(Music, StopsSoftlyAndStartsAgainMeanwhile) {
    sounds->PlaySound(1);
    // This fade would end 0.5 s after the restart below, within the second that is measured there.
    // The stop also makes track 1 acceptable again although it was asked for last.
    sounds->StopBGM(1);
    Level(0.5f);
    sounds->PlaySound(1);
    EXPECT_FLOAT_EQ(Level(1), 0.5f) << "the old end does not reach the new start";
    sounds->StopBGM(0.2f);
    EXPECT_FLOAT_EQ(Level(0.25f), 0);
}

TEST_F(Music, GrowsQuietFromWhereItIs) {
    // A fade time is the way from full volume to silence, so a fade that begins lower ends sooner.
    // From 0.5, a quarter second at 1 per second leaves 0.25 and another 0.1 s leaves 0.15; the
    // stop in 0.5 s doubles the speed, so 0.05 s later it is 0.05.
    Rows("1 0 1 IsLoop=1 FadeInTime=1\n2 0 1 IsLoop=1 FadeOutTime=1");
    sounds->PlaySound(1);
    EXPECT_FLOAT_EQ(Level(0.5f), 0.5f);
    sounds->PlaySound(2);
    EXPECT_FLOAT_EQ(Level(0.25f), 0.25f);
    sounds->StopBGM(1);
    EXPECT_FLOAT_EQ(Level(0.1f), 0.15f);
    sounds->StopBGM(0.5f);
    EXPECT_FLOAT_EQ(Level(0.05f), 0.05f);
    EXPECT_FLOAT_EQ(Level(0.05f), 0);
}

TEST_F(Music, StaysSilentWhenItIsStoppedOrSwitchedOff) {
    const std::function<void()> ends[] = {[&] { sounds->StopBGM(0); }, [&] { sounds->SetEnableBGM(false); }};
    for (const auto& end : ends) {
        sounds->SetEnableBGM(true);
        // Gives both rounds the same start, with nothing playing and no track remembered as the
        // last one asked for.
        sounds->StopBGM(0);
        sounds->PlaySound(1);
        sounds->PlaySound(2);  // waits behind the fade
        end();
        // Long enough for track 1 to fade out and track 2 to rise, so a track still waiting would
        // be heard.
        EXPECT_FLOAT_EQ(Level(1.5f), 0);
    }
    // The refused request is remembered nevertheless, which is why the same track is refused again
    // after the switch is on.
    EXPECT_EQ(sounds->PlaySound(3), 0u);
    sounds->SetEnableBGM(true);
    EXPECT_EQ(sounds->PlaySound(3), 0u) << "only the next track that is asked for starts";
    EXPECT_GT(sounds->PlaySound(1), 0u);
    EXPECT_FLOAT_EQ(Level(0.1f), 0.5f);
}

TEST_F(Music, OnlyTheLastOneThatWaitsIsPlayed) {
    AddClip("Sound/4.mp3", 1, 0.5f);
    Rows("1 0 1\n2 0 1 FadeOutTime=0.5\n4 0 1 FadeOutTime=0.5");
    // Track 1 plays, 2 waits for its fade, then 4 takes the place of 2. That leaves two clips
    // held, those of 1 and 4. Clip 4 is half as loud, so a level of 0.5 tells it from 2.
    for (const int id : {1, 2, 4}) sounds->PlaySound(id);
    EXPECT_EQ(Held(), 2) << "what waited before was given back";
    EXPECT_FLOAT_EQ(Level(0.6f), 0.5f);
    EXPECT_EQ(Held(), 1);
}

TEST_F(Music, TheNewestRequestCountsWhateverComesFirst) {
    bundles->isSlow = true;
    sounds->PlaySound(1);
    sounds->PlaySound(3);
    bundles->Arrive("Sound/3.mp3");
    // The older request arrives last. Its clip goes straight back and the music source keeps track
    // 3.
    bundles->Arrive("Sound/1.mp3");
    EXPECT_EQ(sources[5]->clip, bundles->assets["Sound/3.mp3"]);
    EXPECT_EQ(bundles->held["Sound/1.mp3"], 0);
    sounds->PlaySound(1);
    sounds->StopBGM(0);
    bundles->Arrive("Sound/1.mp3");
    EXPECT_FLOAT_EQ(Level(0.1f), 0);
}

TEST_F(Music, ASkillLowersItAndThePlayersLoudnessReturns) {
    sounds->PlaySound(1);
    sounds->SetNowAudioSourceVolume(1, 0.8f);
    sounds->ResetSkillSetVolume();
    EXPECT_FLOAT_EQ(Level(0.1f), 0.4f);
    // A volume that is not a number changes nothing; the level stays at 0.5 × 0.8 = 0.4.
    sounds->PlaySkillSetVolume(NAN);
    EXPECT_FLOAT_EQ(Level(0.1f), 0.4f);
    sounds->PlaySkillSetVolume(40);
    // The percentage replaces the player's 0.8 for a while instead of multiplying it: 0.5 × 0.2 =
    // 0.1, not 0.08. Although the volume was lowered twice, one reset brings back 0.4.
    sounds->PlaySkillSetVolume(20);
    EXPECT_FLOAT_EQ(Level(0.1f), 0.1f);
    sounds->ResetSkillSetVolume();
    EXPECT_FLOAT_EQ(Level(0.1f), 0.4f);
}

class Effects : public SoundStage {
protected:
    Effects() {
        // Type 3 is an effect and type 1 a sound of the interface, each with a switch of its own.
        // Type 7 is one that the manager refuses.
        Rows(R"(10 3 1 CurMaxPlayingCount=2 Priority=5
                11 3 1 Priority=200
                12 3 0.5 IsLoop=1
                13 1 1 IsAccelerate=1 Delay=1
                14 7 1)");
        for (const char* path : {"Sound/10.mp3", "Sound/11.mp3", "Sound/12.mp3", "Sound/13.mp3"}) AddClip(path, 1);
    }
    /// The numbers of the clips in the effect channels, "-" for a silent one.
    std::string Channels() const {
        std::string text;
        for (std::size_t i = 0; i < SoundManager::mSFXChannelsCount; ++i) {
            std::string name = "-";
            // Clips are told apart by their address. The two characters after "Sound/" are the
            // number, so this works for numbers of two digits.
            for (const auto& [path, clip] : bundles->assets)
                if (sources[i]->IsPlaying() && clip == sources[i]->clip) name = path.substr(6, 2);
            text += name + " ";
        }
        return text;
    }
};

TEST_F(Effects, TakeTheOldestOfTheirKindThenAFreeChannelThenTheLeastImportant) {
    for (int i = 0; i < 3; ++i) {
        sounds->PlaySound(10);
        loop.Step(0.1f);
    }
    EXPECT_EQ(Channels(), "10 10 - - - ");
    EXPECT_NEAR(sources[0]->PlayTime(), 0.1f, 0.01f) << "the third play took the place of the first";
    // Sound 11 takes the third channel and two plays of 12 fill the rest. The third play of 12
    // finds none free and takes the one of 11: a priority of 200 is less important than 5.
    sounds->PlaySound(11);
    sounds->PlaySound(12);
    sounds->PlaySound(12);
    sounds->PlaySound(12);
    EXPECT_EQ(Channels(), "10 10 12 12 12 ");
}

TEST_F(Effects, EachPlayLoadsItsClipAndGivesItBack) {
    sounds->PlaySound(10);
    sounds->PlaySound(10);
    EXPECT_EQ(Held(), 2);
    loop.Step(1.01f / 3);  // no frame is longer for the game
    EXPECT_EQ(Held(), 2);
    // These steps carry both plays beyond the one second of their clip, which is when each gives
    // back its own hold.
    for (int i = 0; i < 4; ++i) loop.Step(0.3f);
    EXPECT_EQ(Held(), 0);
    bundles->assets.erase("Sound/10.mp3");
    sounds->PlaySound(10);
    EXPECT_THAT(Lines(), ElementsAre("error soundClip load clip error   fullsoundName = Sound/10.mp3"));
    EXPECT_EQ(Held(), 0) << "what is missing is given back too";
    EXPECT_EQ(sounds->PlaySound(14), 0u);
    EXPECT_THAT(Lines(), ElementsAre(testing::HasSubstr("14")));
}

TEST_F(Effects, LoopsAreHeldUntilTheyHaveBeenStopped) {
    const std::uint32_t tag = sounds->PlaySound(12);
    EXPECT_FLOAT_EQ(Level(3), 0.5f);
    sounds->SetNowAudioSourceVolume(2, 0.5f);
    EXPECT_FLOAT_EQ(Level(0.1f), 0.25f);
    EXPECT_EQ(Held(), 1);
    // The level is taken over more than the length of the clip, so a loop that went on would still
    // be heard.
    sounds->StopSoundEffectByTag(tag);
    EXPECT_FLOAT_EQ(Level(1.1f), 0);
    EXPECT_EQ(Held(), 0);
}

TEST_F(Effects, WaitForTheirDelayAlsoWhileTimeStandsStill) {
    // With a scale of 0 the game's time stands still, yet the delay of 1 s is over between 0.95
    // and 1.05 s: it counts real frames.
    engine::Time().scale = 0;
    sounds->PlaySound(13);
    EXPECT_FLOAT_EQ(Level(0.95f), 0);
    EXPECT_FLOAT_EQ(Level(0.1f), 1);
    engine::Time().scale = 1;
    TimeScaleMgr::Instance.SetDoubleSpeedState(true);
    // Ends the first play, so that the count below can only come from the second.
    sounds->StopAllSoundEffect();
    sounds->PlaySound(13);
    // Set back before the check, because this object is shared by the tests.
    TimeScaleMgr::Instance.SetDoubleSpeedState(false);
    EXPECT_EQ(Playing(), 0) << "left out at double speed";
}

TEST_F(Effects, ObeyTheirSwitch) {
    sounds->PlaySound(12);
    sounds->PlaySound(12);
    sounds->PlaySound(13);
    // Sound 13 belongs to the interface and plays on, while the two loops fall silent.
    sounds->SetEnableSFX(false);
    EXPECT_EQ(Channels(), "- - 13 - - ");
    EXPECT_EQ(sounds->PlaySound(12), 0u);
    sounds->SetEnableSFX(true);
    EXPECT_EQ(Channels(), "12 12 13 - - ") << "what has played there before plays again";
}

TEST_F(Effects, TheSwitchAndTheVolumeReachThoseBehindAnEmptyChannel) {
    sounds->PlaySound(10);
    sounds->PlaySound(12);
    // After 1.5 s sound 10 has ended and its first channel is empty; the loop in the second one
    // remains. The volume and the switch therefore have to pass over an empty channel to reach it.
    EXPECT_FLOAT_EQ(Level(1.5f), 0.5f);
    sounds->SetNowAudioSourceVolume(2, 0.5f);
    EXPECT_FLOAT_EQ(Level(0.1f), 0.25f);
    sounds->SetEnableSFX(false);
    EXPECT_FLOAT_EQ(Level(0.1f), 0);
}

TEST_F(Effects, WhatIsStoppedWhileItLoadsNeverBegins) {
    Rows("12 3 1 IsLoop=1\n13 1 1\n20 2 1\n21 2 1");
    for (const char* path : {"Sound/20.mp3", "Sound/21.mp3"}) AddClip(path, 1);
    std::uint32_t tag = 0;
    const std::function<void()> stopByTag = [&] { sounds->StopSoundEffectByTag(tag); },
                                stopAll = [&] { sounds->StopAllSoundEffect(); };
    const std::pair<int, std::function<void()>> cases[] = {
        {12, stopByTag},
        {12, stopAll},
        {12, [&] { sounds->SetEnableSFX(false); }},
        {13, [&] { sounds->SetEnableUISFX(false); }},
        {20, stopByTag},
        {20, stopAll},
        {20, [&] { sounds->SetEnableVioce(false); }},
        {20, [&] { sounds->StopDialog(1); }},
        {20, [&] { sounds->PlaySound(21), sounds->StopDialog(0); }},
    };
    bundles->isSlow = true;
    // The notes now show whole tags, which can be compared with those that PlaySound returns.
    Run("first = 0");
    for (const auto& [id, stop] : cases) {
        tag = sounds->PlaySound(id);
        stop();
        // All switches are on again before the clips arrive. Silence then proves that the stop
        // cancelled the load, not that a switch was still off.
        sounds->SetEnableSFX(true);
        sounds->SetEnableUISFX(true);
        sounds->SetEnableVioce(true);
        bundles->ArriveAll();
        EXPECT_EQ(Playing(), 0) << id;
        EXPECT_EQ(Held(), 0) << id;
        loop.Step(0.1f);
        // Scripts may wait for the end of a line.
        const auto ends = Calls();
        // The comparison gives 1 for spoken lines and 0 for the others: a line that never began
        // still reports its end once, an effect reports none.
        EXPECT_EQ(std::ranges::count(ends, "end " + std::to_string(tag)), id == 20);
    }
}

TEST_F(Effects, AreSilentDuringAVoiceMessage) {
    sounds->PlaySound(12);
    sounds->SetVoicePlaying(true);
    sounds->PlaySound(11);
    EXPECT_FLOAT_EQ(Level(0.1f), 0);
    // The switch goes off during the message and on after it, so the two reasons for silence
    // overlap. Once both are gone, effects are heard again.
    sounds->SetEnableSFX(false);
    sounds->SetVoicePlaying(false);
    sounds->SetEnableSFX(true);
    sounds->PlaySound(12);
    EXPECT_FLOAT_EQ(Level(0.1f), 0.5f);
}

class Lines : public SoundStage {
protected:
    Lines() {
        Rows("20 2 1\n21 2 1\n22 2 1");
        for (const char* path : {"Sound/20.mp3", "Sound/21.mp3", "Sound/22.mp3"}) AddClip(path, 1);
    }
};

TEST_F(Lines, TellTheirEndOnce) {
    sounds->PlaySound(20);
    Level(0.9f);
    EXPECT_THAT(Calls(), IsEmpty());
    Level(0.15f);
    EXPECT_THAT(Calls(), ElementsAre("end 0"));
    sounds->PlaySound(20);
    // A new line cuts off the old one, whose end is told at once and not when its clip would have
    // run out.
    sounds->PlaySound(21);
    EXPECT_THAT(Calls(), ElementsAre("end 1"));
    // With a fade the end is told after the fade: at 0.25 of 0.5 s the line is still half as loud,
    // and "end 2" follows later.
    sounds->StopDialog(0.5f);
    EXPECT_FLOAT_EQ(Level(0.25f), 0.5f);
    Level(0.3f);
    EXPECT_THAT(Calls(), ElementsAre("end 2"));
    EXPECT_EQ(Playing(), 0);
}

TEST_F(Lines, TheScriptsMayAnswerAnEndWithTheNextLine) {
    Run("answer = function() answer = nil soundfunction.PlaySound(22) end");
    sounds->PlaySound(20);
    sounds->StopDialog(0);
    EXPECT_THAT(Calls(), ElementsAre("end 0"));
    EXPECT_EQ(sources[6]->clip, bundles->assets["Sound/22.mp3"]);
    EXPECT_TRUE(sources[6]->IsPlaying());
    Run("answer = function() soundfunction.PlaySound(20) end");
    sounds->PlaySound(21);
    EXPECT_THAT(Calls(), ElementsAre("end 1")) << "the newest line speaks, and no line ends twice";
    EXPECT_EQ(sources[6]->clip, bundles->assets["Sound/20.mp3"]);
}

// Makes itself the current scene when it is built, and notes which actors it is asked for. It
// returns no animator, so no mouth moves.
struct Scene : CutSceneVoices {
    Scene() { Current = this; }
    engine::Ref<engine::Animator> GetAnimParent(int actor) override {
        asked.push_back(actor);
        return nullptr;
    }
    void ResetSound() override { SoundManager::Instance->SetEnableBGM(true); }
    std::vector<int> asked;
};

TEST_F(Lines, CutScenesKnowWhatIsSpoken) {
    Scene scene;
    bundles->isSlow = true;
    sounds->PlayTimelineSound(20, 7);
    // The tag is known as soon as the line is asked for; its duration stays 0 until the clip has
    // arrived.
    const std::uint32_t tag = scene.DialogAudioTag;
    EXPECT_GT(tag, 0u);
    EXPECT_EQ(scene.DialogAudioTime, 0);
    sounds->PlayTimelineSound(21, 8);
    bundles->Arrive("Sound/20.mp3");
    EXPECT_EQ(scene.DialogAudioTime, 0) << "that line is not the scene's any more";
    bundles->Arrive("Sound/21.mp3");
    EXPECT_FLOAT_EQ(scene.DialogAudioTime, 1);
    EXPECT_THAT(scene.asked, ElementsAre(8));
    sounds->PlayTimelineSound(-1, 0);
    EXPECT_EQ(scene.DialogAudioTag, 0u);
    EXPECT_EQ(scene.DialogAudioTime, 0);
}

TEST_F(Music, ACutSceneMaySwitchItOnAgain) {
    Scene scene;
    // Music is off, but the request for a track calls ResetSound of the current scene, which
    // switches it on in time for that same track.
    sounds->SetEnableBGM(false);
    EXPECT_GT(sounds->PlaySound(1), 0u);
    EXPECT_FLOAT_EQ(Level(0.1f), 0.5f);
}

TEST_F(Lines, ScriptsCallThemByTheirTable) {
    // A value of 2 reads back as 0. The brackets around pcall keep its first result only, so a
    // wrong number of arguments is noted as false without the message.
    Run(R"(soundfunction.SetBGM(2)
           Note(soundfunction.GetBGM(), soundfunction.PlaySkillSetVolume(50), soundfunction.PlaySound(-1))
           soundfunction.SetBGM(1)
           Note(soundfunction.GetBGM(), (pcall(soundfunction.SetBGM)), (pcall(soundfunction.SetBGM, 1, 2)))
           soundfunction.StopSound(soundfunction.PlaySound(20)))");
    EXPECT_THAT(Calls(), ElementsAre("0 50 0", "1 false false"));
    EXPECT_EQ(Playing(), 0);
    // Without a manager the script's call fails with an error that pcall can catch.
    engine::DestroyNow(sounds->GetNode());
    Run("Note((pcall(soundfunction.PlaySound, 20)))");
    EXPECT_THAT(Calls(), ElementsAre("false"));
}

}  // namespace
