/*
 * Tests the recording of voice messages and their playback over the game's other sounds. A
 * pretended microphone holds as many samples as the test says, and a simulated plugin answers for
 * the player when permission is needed. Messages come in as raw bytes under a key, through the
 * network's callback or directly, and two script functions note the microphone's state and the end
 * of playback. Game volume and microphone are global, so the fixture puts them back.
 */
#include "client/net/NetManager.h"
#include "client/sound/AsrManager.h"
#include "engine/audio/Microphone.h"
#include "engine/platform/SimulatedPlugin.h"
#include "tests/client/sound/SoundStage.h"

using namespace client;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Hears so many samples when the test says so.
struct Spoken : engine::Microphone {
    bool IsPresent() override { return isPresent; }
    // Room is counted at 16000 samples a second, whatever rate is asked for.
    bool Start(int seconds, int) override {
        capacity = seconds * 16000;
        isOpen = isPresent;
        samples = 0;
        return isOpen;
    }
    // Recording stops by itself when the room is used up, though the microphone stays open until
    // End.
    bool IsRecording() override { return isOpen && samples < capacity; }
    int Position() override { return samples; }
    std::vector<std::int16_t> End() override {
        std::vector<std::int16_t> heard(isOpen ? static_cast<std::size_t>(std::min(samples, capacity)) : 0, 0x0102);
        isOpen = false;
        return heard;
    }
    bool isPresent = true, isOpen = false;
    int samples = 0, capacity = 0;
};

class Voices : public SoundStage {
protected:
    Voices() {
        auto own = std::make_unique<Spoken>();
        // The engine owns the microphone from the next line on; this pointer is good until the
        // destructor sets another.
        microphone = own.get();
        engine::Microphone::SetCurrent(std::move(own));
        voices = engine::NewNode("Voices")->Add<AsrManager>();
        Run(R"(function MicrophoneStateNotify(state) Note('microphone', state) end
               function SpeechPlayOver() Note('over') if answer then answer() end end)");
        LuaCall::Init();
        loop.Step(0);
        log.Take();
    }
    ~Voices() override {
        // Goes before the microphone is taken away, since it may still be recording.
        if (voices) engine::DestroyNow(voices->GetNode());
        engine::Microphone::SetCurrent(nullptr);
        engine::Plugin::SetCurrent(std::make_unique<engine::SimulatedPlugin>());
    }
    static float GameVolume() { return engine::AudioListener::masterVolume; }

    Spoken* microphone;
    engine::Ref<AsrManager> voices;
};

TEST_F(Voices, ARecordingSaysHowItWent) {
    using Result = AsrManager::eSoundRecordType;
    // Half a second is 8000 samples of two bytes, so 16000 bytes, and is told as 1 s. A recording
    // of 31 s is kept whole but told as 30; at 32 s it is refused and leaves no data.
    struct {
        int samples;
        Result result;
        float seconds;
        std::size_t bytes;
    } const cases[] = {{8000, Result::Normal, 1, 16000},
                       {0, Result::TooShort, 0, 0},
                       {31 * 16000, Result::Normal, 30, 31 * 32000},
                       {32 * 16000, Result::TooLong, 30, 0}};
    EXPECT_EQ(voices->OnClickStopButton(), Result::TooShort);
    for (const auto& [samples, result, seconds, bytes] : cases) {
        voices->OnClickStartButton();
        // A second press finds the game already silent. It must not take that 0 for the volume to
        // return to, which the check for 1 below would reveal.
        voices->OnClickStartButton();
        EXPECT_EQ(GameVolume(), 0);
        microphone->samples = samples;
        EXPECT_EQ(voices->OnClickStopButton(), result) << samples;
        EXPECT_EQ(voices->GetClipTime(), seconds) << samples;
        EXPECT_EQ(voices->GetClipData().size(), bytes) << samples;
        EXPECT_EQ(GameVolume(), 1);
        EXPECT_THAT(Calls(), ElementsAre("microphone 0", "microphone 0"));
    }
}

TEST_F(Voices, TheGameIsHeardAgainHoweverARecordingEnds) {
    microphone->isPresent = false;
    voices->OnClickStartButton();
    EXPECT_THAT(Calls(), ElementsAre("microphone 1"));
    EXPECT_EQ(GameVolume(), 1);
    microphone->isPresent = true;
    voices->OnClickStartButton();
    // A volume set during a recording is only remembered; it is heard when the recording ends,
    // even if that fails.
    AsrManager::SetGameVolume(0.5f);
    EXPECT_EQ(GameVolume(), 0);
    microphone->isPresent = false;  // pulled out
    EXPECT_EQ(voices->OnClickStopButton(), AsrManager::eSoundRecordType::NoMicrophone);
    EXPECT_EQ(GameVolume(), 0.5f);
    AsrManager::SetGameVolume(1);
    microphone->isPresent = true;
    voices->OnClickStartButton();
    engine::DestroyNow(voices->GetNode());
    EXPECT_EQ(GameVolume(), 1);
}

TEST_F(Voices, ThePlayerIsAskedForTheMicrophoneFirst) {
    engine::Plugin::SetCurrent(
        std::make_unique<engine::SimulatedPlugin>(R"({"permissions": {"android.permission.RECORD_AUDIO": "ask"}})"));
    auto& plugin = dynamic_cast<engine::SimulatedPlugin&>(engine::Plugin::Current());
    plugin.ShowQuestions();
    voices->OnClickStartButton();
    Step(30);
    EXPECT_THAT(Calls(), IsEmpty()) << "a slow player has not refused";
    // The player agrees. That alone starts nothing, so no state is noted until the button is
    // pressed again.
    plugin.Decide(0);
    Step(12);
    EXPECT_THAT(Calls(), IsEmpty()) << "he presses again";
    voices->OnClickStartButton();
    EXPECT_THAT(Calls(), ElementsAre("microphone 0"));

    engine::Plugin::SetCurrent(std::make_unique<engine::SimulatedPlugin>(
        R"({"permissions": {"android.permission.RECORD_AUDIO": "refused"}})"));
    voices->OnClickStartButton();
    Step(12);
    EXPECT_THAT(Calls(), ElementsAre("microphone -1"));
}

TEST_F(Voices, MessagesPlayWhileAllElseIsSilent) {
    Rows("1 0 0.5 IsLoop=1");
    AddClip("Sound/1.mp3", 1);
    sounds->PlaySound(1);
    EXPECT_FLOAT_EQ(Level(0.1f), 0.5f);
    // At 16000 samples of two bytes, 32000 bytes last 1 s: the music is silent at 0.9 s and back
    // at 1.1 s.
    NetManager::onVoiceClip("a", std::string(32000, '\0'));
    EXPECT_FLOAT_EQ(Level(0.9f), 0);
    EXPECT_THAT(Calls(), IsEmpty());
    EXPECT_FLOAT_EQ(Level(0.2f), 0.5f);
    EXPECT_THAT(Calls(), ElementsAre("over"));

    NetManager::onVoiceClip("a", std::string(32000, '\0'));
    EXPECT_FLOAT_EQ(Level(0.1f), 0.5f) << "it has played already";
    Run("Note(soundfunction.PlaySpeechVoice('a'), soundfunction.PlaySpeechVoice('b'))");
    EXPECT_THAT(Calls(), ElementsAre("0 1"));
    Level(0.5f);
    // The first playback would have ended half a second from here. Silence after 0.9 s shows that
    // its end did not cut off the second one.
    Run("soundfunction.StopSpeechVoice() soundfunction.PlaySpeechVoice('a')");
    EXPECT_THAT(Calls(), ElementsAre("over"));
    EXPECT_FLOAT_EQ(Level(0.9f), 0) << "the old end does not reach the new start";
    Level(0.2f);
    EXPECT_THAT(Calls(), ElementsAre("over"));
}

TEST_F(Voices, AMessageMayFollowAnotherAndMayBeEmpty) {
    Run("answer = function() answer = nil soundfunction.PlaySpeechVoice('a') end");
    // The message lasts 0.1 s and starts by itself. Its end makes the script play it once more, so
    // both ends fall within 0.25 s.
    voices->AddSoundData("a", std::string(3200, '\0'));
    Level(0.25f);
    EXPECT_THAT(Calls(), ElementsAre("over", "over"));
    // One byte is less than a sample, so there is nothing to play, yet the end is still told.
    voices->AddSoundData("odd", "x");
    Step();
    EXPECT_THAT(Calls(), ElementsAre("over"));
}

TEST_F(Voices, TheOldestMessagesGoWhenThereAreTooMany) {
    // Three messages of 30 MiB make 90 MiB, which is too much to keep: the first is gone and gives
    // 1, the second is still found.
    for (const char* key : {"1", "2", "3"}) voices->AddSoundData(key, std::string(30 << 20, '\0'));
    EXPECT_EQ(voices->DoPlay("1"), 1);
    EXPECT_EQ(voices->DoPlay("2"), 0);
}

}  // namespace
