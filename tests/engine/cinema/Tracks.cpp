/*
 * Plays each kind of track on a small scene and checks what it does to the bound node: where the
 * camera stands, whether the node is active, how a figure moves, what is heard. Open builds the
 * scene from JSON, so the tests also cover how components and node paths are read from a template.
 * ShowAt then jumps to a time and runs one frame, while a plain step of the loop lets the time run
 * on.
 */
#include <gtest/gtest.h>

#include "engine/animate/AnimateTypes.h"
#include "engine/animate/AnimationClip.h"
#include "engine/animate/Animator.h"
#include "engine/audio/AudioDevice.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Log.h"
#include "engine/cinema/AudioTrack.h"
#include "engine/cinema/CameraTrack.h"
#include "engine/cinema/CinemaTypes.h"
#include "engine/cinema/Director.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTypes.h"
#include "engine/run/Loop.h"

using namespace engine;

namespace {

class Tracks : public testing::Test {
protected:
    // The template names its components by type, so the types have to be registered before Open
    // reads one.
    Tracks() {
        RegisterAnimateTypes(Types::All());
        RegisterRenderTypes(Types::All());
        RegisterAudioTypes(Types::All());
        RegisterCinemaTypes(Types::All());
    }
    /// A cut-scene with one track, whose clips are `components`, and the nodes `others`.
    void Open(const std::string& track, const std::string& components, const std::string& others) {
        const auto source = ReadTemplate(
            R"({"name": "Meeting", "components": [{"Director": {"tracks": "Meeting/Tracks"}}], "children": [)" +
                others + R"({"name": "Tracks", "active": false, "children": [{"name": "Track", "components": [{")" +
                track + R"(": {"bound": "Meeting/Bound"}}, )" + components + "]}]}]}",
            "Meeting.prefab", {});
        meeting = Instantiate(source->Root());
        bound = meeting->FindPath("Bound");
        director = meeting->Get<Director>();
    }
    void ShowAt(double time) {
        director->SetPlayTime(time);
        loop.Step(0.1f);
    }

    Loop loop;
    Ref<Node> meeting, bound;
    Ref<Director> director;
};

TEST_F(Tracks, ShotsCutAndFadeInTheBrain) {
    Open("CameraTrack",
         R"({"CameraShot": {"start": 0, "end": 2, "camera": "Meeting/A"}},
            {"CameraShot": {"start": 1, "end": 3, "camera": "Meeting/B"}},
            {"CameraShot": {"start": 4, "end": 5, "camera": "Meeting/B", "easeIn": 1}})",
         R"({"name": "Bound", "components": [{"Camera": {}}, {"CameraBrain": {}}]},
            {"name": "A", "active": false, "position": [10, 0, 0], "components": [{"VirtualCamera": {}}]},
            {"name": "B", "active": false, "position": [20, 0, 0], "components": [{"VirtualCamera": {}}]},
            {"name": "Usual", "position": [40, 0, 0], "components": [{"VirtualCamera": {}}]}, )");
    director->Play();
    // At 1.5 the shots overlap halfway, so the camera stands between 10 and 20. At 3.5 there is no
    // shot and the usual camera at 40 counts. At 4.5 the last shot has eased in by half, which
    // gives 30, between 40 and 20.
    for (const auto& [time, x] : std::map<double, float>{{0, 10}, {1.5, 15}, {2.5, 20}, {3.5, 40}, {4.5, 30}}) {
        ShowAt(time);
        EXPECT_NEAR(bound->Position().x, x, 1e-3f) << time;
    }
    director->Stop();
    loop.Step(0.1f);
    EXPECT_EQ(bound->Position().x, 40);
}

TEST_F(Tracks, NodesAreActiveWhileAClipRuns) {
    Open("ActivationTrack", R"({"ActivationClip": {"start": 1, "end": 2}})", R"({"name": "Bound"}, )");
    director->Play();
    loop.Step(0.1f);
    EXPECT_FALSE(bound->Active());
    ShowAt(1.5);
    EXPECT_TRUE(bound->Active());
    // Going back before the clip switches the node off again, so that Stop has a state to restore.
    director->SetPlayTime(0);
    loop.Step(0.1f);
    director->Stop();
    EXPECT_TRUE(bound->Active());  // as before
}

TEST_F(Tracks, TheNodeMayChangeAtAnyMoment) {
    Open("ActivationTrack", R"({"ActivationClip": {"start": 1, "end": 2}})", R"({"name": "Bound"}, )");
    director->Play();
    loop.Step(0.1f);
    const Ref<Node> other = NewNode("Another door");
    director->Tracks().front()->Bind(other);
    // The old node gets its state back and the new one is switched off in the same frame, as the
    // clip has not begun.
    loop.Step(0.1f);
    EXPECT_TRUE(bound->Active());
    EXPECT_FALSE(other->Active());
    ShowAt(1.5);
    EXPECT_TRUE(other->Active());
}

TEST_F(Tracks, TheLogTellsWhatPlaysWithoutItsNode) {
    int lines = 0;
    const LogSubscription log([&](const LogEntry& entry) {
        // Only lines that name the track by its full path count; the root's name ends in `(Clone)`
        // because the scene is an instance of the template.
        if (entry.text.find("Meeting(Clone)/Tracks/Track") != std::string::npos) ++lines;
    });
    // Holds the components for all three kinds of track, so with it none of them has a reason to
    // complain.
    const std::string good =
        R"({"name": "Bound", "components": [{"Animator": {}}, {"Camera": {}}, {"CameraBrain": {}}]}, )";
    for (const char* kind : {"ActivationTrack", "AnimationTrack", "CameraTrack"}) {
        for (const bool isThere : {true, false}) {
            Open(kind, R"({"ActivationClip": {"start": 0, "end": 1}})", isThere ? good : "");
            director->Play();
            lines = 0;
            loop.Step(0.1f);
            loop.Step(0.1f);
            // Two frames are played but a single line is expected: a missing node is reported
            // once, not in each frame.
            EXPECT_EQ(lines, isThere ? 0 : 1) << kind;
        }
    }
}

TEST_F(Tracks, FiguresMoveByTheClipsOfTheirAnimator) {
    Open("AnimationTrack", R"({"AnimationTrackClip": {"start": 1, "end": 3, "clip": "Wave"}})",
         R"({"name": "Bound", "components": [{"Animator": {}}], "children": [{"name": "Hand"}]}, )");
    const auto wave = std::make_shared<AnimationClip>();
    wave->name = "Wave";
    wave->length = 1;
    // The hand moves from 0 to 8 in one second, so its position tells the time inside the clip.
    wave->tracks = {{.node = "Hand", .times = {0, 1}, .values = {glm::vec4(0), glm::vec4(8, 0, 0, 0)}}};
    const auto controller = std::make_shared<AnimatorController>();
    // The track's clip gives only the name `Wave`; the animation itself comes from the controller
    // of the bound animator.
    controller->clips = {{wave, {}}};
    bound->Get<Animator>()->SetController(controller);
    director->Play();
    // The clip starts at 1, so 1.25 is a quarter of the way and gives 2. At 2.5 the wave has been
    // over for half a second and holds its last value, 8; a repeating one would give 4.
    for (const auto& [time, x] : std::map<double, float>{{1.25, 2}, {1.5, 4}, {2.5, 8}}) {
        ShowAt(time);
        EXPECT_NEAR(bound->FindPath("Hand")->LocalPosition().x, x, 1e-3f) << time;
    }
}

TEST_F(Tracks, SoundsFollowTheDirector) {
    AudioDevice device(loop, AudioDevice::Output::Silent);
    // Its level tells the place: 0.1 for each second.
    std::vector<std::int16_t> samples(4 * AudioDevice::Frequency);
    for (std::size_t i = 0; i < samples.size(); ++i)
        samples[i] = static_cast<std::int16_t>(3276.8 * static_cast<double>(i) / AudioDevice::Frequency);
    const auto sound = std::make_shared<AudioClip>(1, AudioDevice::Frequency, samples);

    // The bound node is tried with and without an AudioSource; the same must be heard in both
    // cases.
    for (const std::string source : {"", R"(, "components": [{"AudioSource": {}}])"}) {
        Open("AudioTrack", R"({"AudioTrackClip": {"start": 1, "end": 6}})", R"({"name": "Bound")" + source + "}, ");
        const auto track = As<AudioTrack>(director->Tracks().front());
        As<AudioTrackClip>(track->Clips().front())->clip = sound;
        // Where the frame began: changes of the volume are smoothed, so that only its end is exact.
        const auto place = [&] {
            // Dividing by the volume makes the place independent of it. A last sample at 2.1
            // seconds is 0.21, times 10 is 2.1, less the frame's 0.1 is 2. Silence is reported as
            // 0.
            const float end = device.Heard().empty() ? 0 : device.Heard().back() * 10 / track->volume;
            return end == 0 ? 0 : end - 0.1f;
        };
        director->Play();
        ShowAt(0.5);
        EXPECT_EQ(place(), 0);
        ShowAt(2);
        EXPECT_NEAR(place(), 1, 0.03f);
        loop.Step(0.1f);
        EXPECT_NEAR(place(), 1.1f, 0.03f);

        director->speed = 0;
        loop.Step(0.1f);
        // A second frame, because the sound may still be fading out in the first.
        loop.Step(0.1f);
        EXPECT_EQ(place(), 0);
        director->speed = 1;
        track->volume = 0.5f;
        loop.Step(0.1f);
        // The pause lost nothing: the place goes on from 1.1 to 1.2, now at half the volume.
        EXPECT_NEAR(place(), 1.2f, 0.03f);

        ShowAt(4);
        EXPECT_NEAR(place(), 3, 0.03f);
        // 5.5 is 4.5 seconds into a sound that lasts 4.
        ShowAt(5.5);  // the sound is over, the clip is not
        loop.Step(0.1f);
        EXPECT_EQ(place(), 0);
        ShowAt(1);
        // A frame from the very start would give a place near 0, which is also the answer for
        // silence. One frame later it has to be 0.1, which proves that the sound plays again after
        // it had run out.
        loop.Step(0.1f);
        EXPECT_NEAR(place(), 0.1f, 0.03f);
        director->Stop();
        loop.Step(0.1f);
        EXPECT_EQ(place(), 0);
    }
}

}  // namespace
