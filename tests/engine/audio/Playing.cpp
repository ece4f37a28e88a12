/*
 * Plays clips through the engine's audio and checks what comes out. Most tests use a silent
 * device: Hear steps the loop by tenths of a second and gathers the mixed samples, and Span tells
 * where in them there was sound. Others read encoded files, exchange a lost sound card and record
 * from a microphone that is missing or played by a clip. A loss is acted out by a function at the
 * end that stands before OpenAL's own and is switched by isPulledOut.
 */
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>
#include <gmock/gmock.h>
#include <sndfile.h>

#include <cmath>
#include <filesystem>

#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SpokenClip.h"
#include "engine/base/Files.h"
#include "engine/object/Node.h"
#include "engine/run/Loop.h"

using namespace engine;

namespace {

constexpr int Rate = AudioDevice::Frequency;

/// A clip that stands at one level.
std::shared_ptr<AudioClip> Level(float level, float seconds, int channels = 1) {
    // Rounded to whole moments before the channels come in, so both sides get equally many
    // samples. The level must stay below 1, since 1 * 32768 no longer fits into 16 bits; 0.5 gives
    // 16384.
    const auto count = static_cast<std::size_t>(std::lround(seconds * Rate)) * static_cast<std::size_t>(channels);
    return std::make_shared<AudioClip>(channels, Rate,
                                       std::vector<std::int16_t>(count, static_cast<std::int16_t>(level * 32768)));
}

class Playing : public testing::Test {
protected:
    Playing() : device(loop, AudioDevice::Output::Silent) {
        node = NewNode("speaker");
        source = node->Add<AudioSource>();
        loop.Add(Phase::Animation, [this] {
            // Emptied before it is called, so it runs in one frame only and may itself set the
            // next one.
            if (inFrame) std::exchange(inFrame, nullptr)();
        });
        loop.Step(0);
    }
    /// Some frames of a tenth of a second; what they sounded like.
    std::vector<float> Hear(int frames) {
        std::vector<float> heard;
        for (int i = 0; i < frames; ++i) {
            // Heard is collected after each step, since it tells of that step alone; left and
            // right samples take turns in it.
            loop.Step(0.1f);
            heard.insert(heard.end(), device.Heard().begin(), device.Heard().end());
        }
        return heard;
    }
    /// First and last moment in which the left side was heard; -1 when it never was.
    static std::pair<int, int> Span(const std::vector<float>& heard) {
        // Counts moments, not samples, from the start of what is passed in. A silence between the
        // two ends does not show.
        std::pair<int, int> span{-1, -1};
        for (int i = 0; i < static_cast<int>(heard.size() / 2); ++i) {
            if (std::abs(heard[static_cast<std::size_t>(i) * 2]) < 0.01f) continue;
            if (span.first < 0) span.first = i;
            span.second = i;
        }
        return span;
    }
    // Stands before the device, which is built with it and must be destroyed before it.
    Loop loop;
    /// Done in the middle of the next frame, as by a component.
    std::function<void()> inFrame;
    AudioDevice device;
    Ref<Node> node;
    Ref<AudioSource> source;
};

TEST_F(Playing, AClipHasItsLevelStartAndEnd) {
    for (const int channels : {1, 2}) {
        source->clip = Level(0.5f, 0.25f, channels);
        source->volume = 0.5f;
        source->Play();
        const std::vector<float> heard = Hear(2);
        EXPECT_TRUE(source->IsPlaying());
        EXPECT_NEAR(source->PlayTime(), 0.2f, 0.001f);
        EXPECT_EQ(Span(heard).first, 0);
        // Level 0.5 at volume 0.5 makes 0.25. The samples 1000 and 1001 are the left and right of
        // moment 500, so a clip with one channel must sound on both sides.
        EXPECT_NEAR(heard[1000], 0.25f, 0.001f);
        EXPECT_NEAR(heard[1001], 0.25f, 0.001f);
        // Of the 0.25 seconds 0.2 have been heard, so the sound ends 0.05 seconds into this frame,
        // at Rate / 20.
        EXPECT_NEAR(Span(Hear(1)).second, Rate / 20, 2);
        EXPECT_FALSE(source->IsPlaying());
        EXPECT_EQ(Span(Hear(1)).first, -1);
    }
}

TEST_F(Playing, ADelayedStartCountsAsPlayingAndCanBeStopped) {
    source->clip = Level(0.5f, 0.1f);
    inFrame = [&] { source->Play(0.3f); };
    // The delay of 0.3 seconds fills three frames, and the clip starts at the first moment of the
    // fourth, although Play was called in the middle of a frame.
    EXPECT_EQ(Span(Hear(3)).first, -1);
    EXPECT_TRUE(source->IsPlaying());
    EXPECT_EQ(Span(Hear(1)).first, 0);
    EXPECT_FALSE(source->IsPlaying());

    source->Play(0.3f);
    Hear(1);
    source->Stop();
    EXPECT_FALSE(source->IsPlaying());
    // Five frames reach beyond the moment at which the stopped sound would have begun.
    EXPECT_EQ(Span(Hear(5)).first, -1);
}

TEST_F(Playing, AClipThatNobodyElseHoldsPlaysToItsEnd) {
    source->clip = Level(0.5f, 0.3f);
    const std::weak_ptr<AudioClip> clip = source->clip;
    source->Play();
    // From here the playing sound alone keeps the clip, and it must let go of it at the end.
    source->clip = nullptr;
    EXPECT_NEAR(Span(Hear(4)).second, 0.3f * Rate, 2);
    EXPECT_TRUE(clip.expired());
}

TEST_F(Playing, PausesLoopsAndGoesToAPlace) {
    source->clip = Level(0.5f, 0.3f);
    source->Play();
    Hear(1);
    source->Pause();
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_EQ(Span(Hear(2)).first, -1);
    source->Resume();
    // A tenth of a second was heard before the pause, and the silent frames take nothing away, so
    // 0.2 seconds are left.
    EXPECT_NEAR(Span(Hear(4)).second, 0.2f * Rate, 2);

    // A place set before Play is where the sound begins: 0.05 of the 0.3 seconds remain.
    source->SetPlayTime(0.25f);
    source->Play();
    EXPECT_NEAR(Span(Hear(2)).second, 0.05f * Rate, 2);

    source->loop = true;
    source->Play();
    // Ten frames are a second, over three times the clip, and the sound reaches the very last
    // moment.
    EXPECT_EQ(Span(Hear(10)).second, Rate - 1);
    source->mute = true;
    // Muting may fade out within the first frame, but the second must be silent.
    EXPECT_EQ(Span(Hear(2)).second < Rate / 10, true);
    node->SetActive(false);
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(Playing, SoundsOfTheSpaceComeFromTheirSideAndFade) {
    const Ref<Node> head = NewNode("head");
    head->Add<AudioListener>();
    source->clip = Level(0.5f, 1);
    source->loop = true;
    source->spatialBlend = 1;
    source->Play();
    const auto sides = [&](glm::vec3 place) {
        node->SetPosition(place);
        // The first frame after a move is thrown away, as the change may be smoothed; the last
        // moment of the second one counts.
        Hear(1);
        const std::vector<float> heard = Hear(1);
        return std::pair(heard[heard.size() - 2], heard[heard.size() - 1]);
    };
    const auto [left, right] = sides({1, 0, 0});
    EXPECT_GT(right, 3 * std::abs(left));
    // Four times as far away is a quarter as loud.
    EXPECT_NEAR(sides({4, 0, 0}).second, right / 4, 0.01f);
    head->SetLocalEuler({0, 90, 0});
    // Turned by 90 degrees about y, the head looks along x and has z on its left, so the left side
    // now hears what the right one heard before.
    EXPECT_NEAR(sides({0, 0, 1}).first, right, 0.01f);
    AudioListener::masterVolume = 0;
    EXPECT_EQ(sides({1, 0, 0}).first, 0);
    // The volume belongs to the class and not to this test's listener, so it has to be put back
    // for the tests that follow.
    AudioListener::masterVolume = 1;
}

/// A tone, as a file of that format.
std::string Encoded(int format, int seconds = 1) {
    const auto file = std::filesystem::temp_directory_path() / ("tone" + std::to_string(getpid()));
    SF_INFO info{.samplerate = Rate, .channels = 1, .format = format};
    SNDFILE* sound = sf_open(file.c_str(), SFM_WRITE, &info);
    std::vector<float> tone(Rate);
    // A step of 0.0627 makes a wave of about 100 moments, as 2 pi / 0.0627 is 100.2.
    for (int i = 0; i < Rate; ++i) tone[static_cast<std::size_t>(i)] = 0.5f * std::sin(static_cast<float>(i) * 0.0627f);
    for (int i = 0; i < seconds; ++i) sf_writef_float(sound, tone.data(), Rate);
    // Closing completes the file, so it must come before the reading.
    sf_close(sound);
    const std::string bytes = ReadFile(file).value();
    std::filesystem::remove(file);
    return bytes;
}

TEST(AudioClips, AreReadFromAllThreeKindsOfFile) {
    const std::pair<const char*, int> kinds[] = {{"wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16},
                                                 {"ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS},
                                                 {"mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III}};
    for (const auto& [name, format] : kinds) {
        const std::string bytes = Encoded(format);
        const auto clip = ReadAudioClip(bytes, name);
        ASSERT_TRUE(clip) << name;
        // The tolerance leaves room for the silence that MP3 encoders add at the ends.
        EXPECT_NEAR(clip->Length(), 1, 0.06f) << name;
        double power = 0;
        for (const std::int16_t sample : clip->Samples()) power += std::pow(sample / 32768.0, 2);
        // A sine of height 0.5 has the mean power of a steady 0.354. Dividing by Rate and not by
        // the number of samples keeps added silence from lowering it.
        EXPECT_NEAR(std::sqrt(power / Rate), 0.5 / std::sqrt(2), 0.01) << name;

        std::vector<std::string> faults;
        const LogSubscription log([&](const LogEntry& entry) { faults.push_back(entry.text); });
        // Forty bytes are less than the header of a plain WAV file, which has 44. Each kind must
        // fail with one line in the log.
        EXPECT_FALSE(ReadAudioClip(std::string_view(bytes).substr(0, 40), name)) << name;
        EXPECT_EQ(faults.size(), 1u) << name;
    }
    const std::string wave = Encoded(SF_FORMAT_WAV | SF_FORMAT_PCM_16);
    EXPECT_FALSE(ReadAudioClip(std::string_view(wave).substr(0, wave.size() / 2), "half"));
}

TEST_F(Playing, ALongClipIsReadBesideTheFrames) {
    const std::string bytes = Encoded(SF_FORMAT_WAV | SF_FORMAT_PCM_16, 20);
    source->clip = ReadAudioClip(bytes, "long");
    EXPECT_EQ(source->clip->Length(), 20);
    source->Play();
    EXPECT_TRUE(source->IsPlaying());
    // The samples are complete when asked for, even right after Play.
    EXPECT_EQ(source->clip->Samples().size(), 20u * Rate);
    EXPECT_EQ(Hear(1).size(), Rate / 10 * 2u);
    EXPECT_GT(source->PlayTime(), 0);

    // A file whose end is missing, which shows only once it has been read.
    source->clip = ReadAudioClip(std::string_view(bytes).substr(0, bytes.size() - 1000), "cut");
    source->Play();
    while (source->IsPlaying()) Hear(1);
    EXPECT_TRUE(source->clip->HasFailed());
}

TEST_F(Playing, ALongClipPlaysWithoutGapsAndLoops) {
    // Each moment has a level of its own.
    const auto levelAt = [](int moment) { return static_cast<std::int16_t>(moment / 20); };
    std::vector<std::int16_t> samples;
    for (int i = 0; i < 12 * Rate; ++i) samples.push_back(levelAt(i));
    source->clip = std::make_shared<AudioClip>(1, Rate, samples);
    source->loop = true;
    // Compares with the clip from the moment first on and starts over at its end, so a gap or a
    // repeated piece shows as a wrong level.
    const auto expect = [&](const std::vector<float>& heard, int first) {
        for (int i = 0; i < static_cast<int>(heard.size() / 2); ++i)
            ASSERT_NEAR(heard[static_cast<std::size_t>(i) * 2] * 32768, levelAt((first + i) % (12 * Rate)), 1) << i;
    };
    source->Play();
    expect(Hear(15), 0);
    // A single long frame of three seconds must be filled as well; 1.5 seconds were heard before
    // it.
    loop.Step(3);
    expect(device.Heard(), Rate * 3 / 2);
    source->SetPlayTime(11.5f);
    EXPECT_FLOAT_EQ(source->PlayTime(), 11.5f);
    // A jump is softened for some moments.
    Hear(1);
    // One frame after the jump to 11.5 the place is 11.6. Nine more frames lead to 12.5, which is
    // 0.5 of the next round.
    expect(Hear(9), Rate * 116 / 10);
    EXPECT_NEAR(source->PlayTime(), 0.5f, 0.001f);
    source->loop = false;
    source->SetPlayTime(11.9f);
    // From 11.9 a tenth of a second is left, and without the loop the sound ends there.
    EXPECT_NEAR(Span(Hear(3)).second, Rate / 10, 2);
    EXPECT_FALSE(source->IsPlaying());
}

/// The library's own switch: whatever this machine has, the tests see no sound card and no microphone.
const int withoutHardware = setenv("ALSOFT_DRIVERS", "null", 1);

/// Whether the library says at the next question that the sound card has gone.
bool isPulledOut = false;

TEST(SoundCards, SoundsGoOnFromAnotherOne) {
    Loop loop;
    const AudioDevice device(loop, AudioDevice::Output::Speakers);
    // The clips are much longer than the test runs, so none of them should end by itself
    // meanwhile.
    const auto play = [](float length, float time, float delay = 0) {
        const auto source = NewNode("speaker")->Add<AudioSource>();
        source->clip = Level(0.5f, length);
        source->SetPlayTime(time);
        source->Play(delay);
        return source;
    };
    loop.Step(0);
    // Four states that must survive the change: two sounds at different places, one that is not
    // due for a minute, and one that is paused.
    const auto speech = play(9, 5), music = play(20, 10), later = play(9, 0, 60), paused = play(9, 5);
    paused->Pause();
    loop.Step(0);
    isPulledOut = true;
    loop.Step(0);
    // The flag is cleared by the one answer that reports the loss, so this shows that the device
    // did ask.
    EXPECT_FALSE(isPulledOut) << "nobody has asked";
    paused->Resume();
    for (const auto& [source, time] : {std::pair(speech, 5), {music, 10}, {later, 0}, {paused, 5}}) {
        EXPECT_TRUE(source->IsPlaying());
        // The tolerance of a second allows for time that passes while the card is exchanged.
        EXPECT_NEAR(source->PlayTime(), time, 1);
    }
    loop.Step(0);
    EXPECT_EQ(later->PlayTime(), 0) << "it is not due yet";
}

TEST(Microphones, AMissingOneRecordsNothing) {
    Microphone& microphone = Microphone::Current();
    EXPECT_FALSE(microphone.IsPresent());
    // A failed Start leaves nothing running, and End may still be called.
    EXPECT_FALSE(microphone.Start(1, 16000));
    EXPECT_FALSE(microphone.IsRecording());
    EXPECT_TRUE(microphone.End().empty());
}

TEST(Microphones, AClipSpeaksWhereThereIsNone) {
    Loop loop;
    SpokenClip microphone(std::make_shared<AudioClip>(1, 8000, std::vector<std::int16_t>{1, 2, 3, 4}));
    EXPECT_TRUE(microphone.Start(1, 16000));
    loop.Step(0.001f);
    EXPECT_TRUE(microphone.IsRecording());
    // At 16000 a second, 0.001 seconds are 16 samples. The clip has 8000 a second, so each of its
    // samples comes twice, and after the fourth it starts again.
    EXPECT_THAT(microphone.End(), testing::ElementsAre(1, 1, 2, 2, 3, 3, 4, 4, 1, 1, 2, 2, 3, 3, 4, 4));
    EXPECT_FALSE(microphone.IsRecording());
    microphone.Start(1, 16000);
    // Two seconds pass but room was asked for one, so recording stops by itself at 16000 samples.
    loop.Step(2);
    EXPECT_FALSE(microphone.IsRecording()) << "it is full";
    EXPECT_EQ(microphone.Position(), 16000);
}

}  // namespace

/// Stands before the library's own.
extern "C" void alcGetIntegerv(ALCdevice* device, ALCenum what, ALCsizei size, ALCint* values) {
    // RTLD_NEXT finds the next function of this name behind this one, which is the library's; a
    // plain call would end up here again.
    static const auto own = reinterpret_cast<decltype(&alcGetIntegerv)>(dlsym(RTLD_NEXT, "alcGetIntegerv"));
    own(device, what, size, values);
    // Other questions leave the flag alone, because the left side decides first. The exchange
    // clears it, so a loss is reported once and the next card counts as connected.
    if (what != ALC_CONNECTED || !std::exchange(isPulledOut, false)) return;
    *values = ALC_FALSE;
    // So does a real loss.
    for (unsigned voice = 1; alIsSource(voice); ++voice) alSourceStop(voice);
}
