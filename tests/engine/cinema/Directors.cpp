/*
 * Plays small timelines of clips that report their own calls, and compares those reports frame by
 * frame. Each call on a Teller goes through Tell, which appends a line to `told` and then runs the
 * action that `meanwhile` holds for that line, so a test can interfere from inside a running
 * frame. Step moves the loop on and hands over the lines gathered so far, leaving `told` empty.
 * Both are globals, so the fixture clears them before it builds the stage, the director and a
 * first track.
 */
#include <gtest/gtest.h>

#include "engine/cinema/ActivationTrack.h"
#include "engine/cinema/AudioTrack.h"
#include "engine/cinema/CameraBrain.h"
#include "engine/cinema/CameraTrack.h"
#include "engine/cinema/CinemaTypes.h"
#include "engine/cinema/Director.h"
#include "engine/cinema/VirtualCamera.h"
#include "engine/object/Template.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderTypes.h"
#include "engine/run/Loop.h"

using namespace engine;

namespace {

std::vector<std::string> told;
/// Runs in the middle of some call.
std::map<std::string, std::function<void()>> meanwhile;

// The line is recorded before its action runs, so whatever the action causes is listed after it.
// An action must not replace or clear `meanwhile`, as it is being run from there.
void Tell(const std::string& what) {
    told.push_back(what);
    if (const auto action = meanwhile.find(what); action != meanwhile.end()) action->second();
}

/// Tells what it is called for, by the name of its clip.
class Teller : public ClipBehaviour {
public:
    explicit Teller(std::string name) : mName(std::move(name)) {}
    void OnPlay(const ClipFrame&) override { Tell(mName + " plays"); }
    void OnPrepare(const ClipFrame&) override { Tell(mName + " prepares"); }
    void OnProcess(const ClipFrame& frame) override {
        weight = frame.weight;
        Tell(mName + " works");
    }
    void OnStop(const ClipFrame&) override { Tell(mName + " stops"); }
    // Stays -1 until the first OnProcess, which tells a clip that never worked from one with
    // weight 0.
    float weight = -1;

private:
    std::string mName;
};

class TellingClip : public TrackClip {
public:
    std::string name;
    bool blends = false;
    /// The present behaviour.
    mutable std::weak_ptr<Teller> teller;

    bool CanBlend() const override { return blends; }
    std::shared_ptr<ClipBehaviour> MakeBehaviour() const override {
        const auto made = std::make_shared<Teller>(name);
        teller = made;
        return made;
    }
};

class Directors : public testing::Test {
protected:
    Directors() {
        told.clear();
        meanwhile.clear();
        stage = NewNode("Stage");
        const auto tracks = NewNode("Tracks", stage);
        tracks->SetActive(false);
        director = stage->Add<Director>();
        director->tracks = tracks;
        director->onStopped.Add(this, [](Director&) { Tell("stopped"); });
        track = AddTrack<Track>("Track");
    }
    template <class T>
    Ref<T> AddTrack(const std::string& name) {
        return NewNode(name, director->tracks)->Add<T>();
    }
    // Adds to the current `track`; tests point that member at another track to fill it.
    Ref<TellingClip> AddClip(const std::string& name, double start, double end) const {
        const auto clip = track->GetNode().Add<TellingClip>();
        clip->name = name;
        clip->start = start;
        clip->end = end;
        return clip;
    }
    /// Steps one frame, and returns what was told in it.
    std::vector<std::string> Step(float seconds) {
        loop.Step(seconds);
        return std::exchange(told, {});
    }
    using Lines = std::vector<std::string>;

    Loop loop;
    Ref<Node> stage;
    Ref<Director> director;
    Ref<Track> track;
};

// B is added first, yet A plays first, as start times decide. An end is exclusive: at 0.5 A has
// stopped before B plays. At 1, the duration, B stops and the director ends; a new Play begins at
// 0 again.
TEST_F(Directors, ClipsEndBeforeOthersBegin) {
    AddClip("B", 0.5, 1);
    AddClip("A", 0.25, 0.5);
    EXPECT_EQ(director->Duration(), 1);
    EXPECT_EQ(Step(0.25f), Lines());
    director->Play();
    EXPECT_EQ(Step(0.25f), Lines());
    EXPECT_EQ(director->PlayTime(), 0);  // the first frame shows the beginning
    EXPECT_EQ(Step(0.25f), (Lines{"A plays", "A prepares", "A works"}));
    EXPECT_EQ(Step(0.25f), (Lines{"A stops", "B plays", "B prepares", "B works"}));
    Step(0.25f);
    EXPECT_EQ(Step(0.25f), (Lines{"B stops", "stopped"}));
    EXPECT_FALSE(director->IsPlaying());
    EXPECT_EQ(Step(0.25f), Lines());
    director->Play();
    Step(0.25f);
    EXPECT_EQ(Step(0.25f).front(), "A plays");
}

TEST_F(Directors, SpeedZeroHoldsTheClips) {
    AddClip("A", 0, 1);
    director->Play();
    Step(0.1f);
    director->speed = 0;
    // At speed 0 the running clip still prepares and works in each frame; only the time stands
    // still.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(Step(0.3f), (Lines{"A prepares", "A works"}));
    EXPECT_EQ(director->PlayTime(), 0);
    director->speed = 2;
    Step(0.25f);
    // 0.25 seconds at speed 2 make 0.5.
    EXPECT_EQ(director->PlayTime(), 0.5);
}

TEST_F(Directors, OneThatIsHeldInItsLastMomentDoesNotEnd) {
    AddClip("Question", 0.9, 1);
    director->Play();
    director->SetPlayTime(0.8);
    Step(0.1f);
    // The step from 0.8 would reach 1.1, past the end at 1. The clip sets the speed to 0 while it
    // works, so it stops but the director stays playing, until a frame with speed 1 lets it end.
    meanwhile["Question works"] = [&] { director->speed = 0; };
    EXPECT_EQ(Step(0.3f).back(), "Question stops");
    EXPECT_EQ(Step(0.3f), Lines());
    EXPECT_TRUE(director->IsPlaying());
    director->speed = 1;
    EXPECT_EQ(Step(0.1f), Lines{"stopped"});
}

TEST_F(Directors, TwoTracksOfOneNodeLeaveItAsItWas) {
    const auto door = NewNode("Door"), newDoor = NewNode("New door");
    for (const char* name : {"First", "Second"}) {
        track = AddTrack<ActivationTrack>(name);
        track->Bind(door);
        AddClip("", 1, 2);
    }
    director->Play();
    Step(0.1f);
    EXPECT_FALSE(door->Active());
    // Both tracks switched the first door off. Handing it back must restore the state from before
    // either of them; a track that noted what the other had left behind would keep it off.
    for (const Ref<Track> each : director->Tracks()) each->Bind(newDoor);
    Step(0.1f);
    EXPECT_TRUE(door->Active());
    EXPECT_FALSE(newDoor->Active());
    director->Stop();
    EXPECT_TRUE(newDoor->Active());
}

TEST_F(Directors, ALongFrameLosesNoClip) {
    AddClip("Long", 0, 3);
    AddClip("Second", 0.7, 0.8);
    AddClip("First", 0.2, 0.3);
    director->Play();
    Step(0.1f);
    // `First` lies wholly inside the frame from 0 to 0.3. The frame is therefore worked in two
    // passes: one while `First` runs, then, after it has stopped, one for the end of the frame.
    EXPECT_EQ(Step(0.3f), (Lines{"First plays", "Long prepares", "First prepares", "Long works", "First works",
                                 "First stops", "Long prepares", "Long works"}));
    // A jump passes over what lies between.
    director->SetPlayTime(0.1);
    Step(0.3f);
    director->SetPlayTime(1);
    EXPECT_EQ(Step(0.3f), (Lines{"Long prepares", "Long works"}));
    EXPECT_EQ(director->PlayTime(), 1);

    // The step would lead to 1.3 but is held at 1.1. The hold works once: the next step goes on to
    // 1.4.
    director->WaitAt(1.1);
    Step(0.3f);
    EXPECT_EQ(director->PlayTime(), 1.1);
    Step(0.3f);
    EXPECT_NEAR(director->PlayTime(), 1.4, 1e-6);
}

TEST_F(Directors, WeightsFadeOnlyWhereClipsMay) {
    const auto a = AddClip("A", 0, 2), b = AddClip("B", 1, 4);
    b->easeOut = 1;
    // A frame after SetPlayTime shows exactly that time, without adding the step's seconds.
    const auto weights = [&](double time) {
        director->SetPlayTime(time);
        Step(0.1f);
        return std::pair(a->teller.lock()->weight, b->teller.lock()->weight);
    };
    director->Play();
    EXPECT_EQ(weights(0.5), std::pair(1.0f, -1.0f));
    EXPECT_EQ(weights(1.5), std::pair(0.0f, 1.0f));  // the later one counts
    // `b` ends at 4 and eases out over 1 second, so at 3.5 half of it is left, even without
    // blending.
    EXPECT_EQ(weights(3.5).second, 0.5f);
    a->blends = b->blends = true;
    // Makes the director take in the changed `blends`. The overlap runs from 1 to 2, so at 1.5
    // each clip has half the weight.
    director->Rebuild();
    EXPECT_EQ(weights(1.5), std::pair(0.5f, 0.5f));
    // At 2 `a` has ended and works no more, so its teller still shows the 0.5 of the frame before.
    EXPECT_EQ(weights(2), std::pair(0.5f, 1.0f));  // the first one is over
}

TEST_F(Directors, StopOnceWhateverHappens) {
    AddClip("A", 0, 2);
    // The second track sits one node deeper, so the director has to search below the direct
    // children as well.
    const auto other = NewNode("Group", director->tracks);
    track = NewNode("Other", other)->Add<Track>();
    AddClip("B", 0, 2);
    const Lines end{"A stops", "B stops", "stopped"};
    const std::vector<std::function<void()>> ways = {
        [&] { director->Stop(); },        [&] { director->SetEnabled(false); },
        [&] { stage->SetActive(false); }, [&] { director->Stop(), director->Stop(); },
        [&] { DestroyNow(stage); },
    };
    // From outside, and from the middle of a clip's own work: then the rest of the frame is left out.
    for (std::size_t way = 0; way < ways.size(); ++way) {
        for (const bool isInside : {false, true}) {
            // The last way destroys the stage in its outside run, and nothing is left to play
            // after that.
            if (!stage) break;
            // Undoes what the way before may have switched off.
            stage->SetActive(true);
            director->SetEnabled(true);
            director->Play();
            if (isInside) meanwhile["A works"] = ways[way];
            Lines lines = Step(0.1f);
            if (!isInside) ways[way]();
            // Step has already emptied `told`, so lines from a way used outside the frame are
            // added here.
            lines.insert(lines.end(), told.begin(), told.end());
            told.clear();
            // Comparing the last three lines also catches a second `stopped`, which would push `A
            // stops` out of the range.
            EXPECT_EQ(Lines(lines.end() - 3, lines.end()), end) << way;
            EXPECT_EQ(std::ranges::count(lines, "B works"), !isInside);
            meanwhile.clear();
            EXPECT_EQ(Step(0.1f), Lines());
        }
    }
}

TEST_F(Directors, ChangesInsideCallsCountFromTheNextFrame) {
    AddClip("A", 0, 2);
    AddClip("B", 4, 5);
    director->Play();
    meanwhile["A prepares"] = [&] { director->SetPlayTime(4); };
    // The jump to 4 comes in the middle of the frame, yet A still works in it; the next frame
    // shows the new time.
    EXPECT_EQ(Step(0.1f), (Lines{"A plays", "A prepares", "A works"}));
    EXPECT_EQ(Step(0.1f), (Lines{"A stops", "B plays", "B prepares", "B works"}));

    meanwhile["B works"] = [&] { track->SetMuted(true); };
    Step(0.1f);
    EXPECT_EQ(Step(0.1f), Lines{"B stops"});
    // A clip that sends its director back keeps it from ending.
    meanwhile = {{"B stops", [&] { director->SetPlayTime(4.5); }}};
    track->SetMuted(false);
    director->SetPlayTime(4.9);
    Step(0.1f);
    // The step from 4.9 passes the end at 5, but the jump to 4.5 made while B stops keeps
    // `stopped` from being told.
    EXPECT_EQ(Step(0.3f), Lines{"B stops"});
    EXPECT_EQ(Step(0.3f), (Lines{"B plays", "B prepares", "B works"}));

    director->SetPlayTime(4);
    // An exception from a clip must neither leave the loop's step nor stop the director.
    meanwhile = {{"B works", [] { throw std::runtime_error("a clip that fails"); }}};
    Step(0.1f);
    EXPECT_TRUE(director->IsPlaying());
}

TEST_F(Directors, ClipsWithoutATimeAreLeftOut) {
    AddClip("Backwards", 2, 1);
    AddClip("Endless", 0, INFINITY);
    AddClip("Good", 0, 1);
    director->Play();
    // A time that is not a number must not move the director, so the one usable clip still starts
    // in the first frame.
    director->SetPlayTime(NAN);
    EXPECT_EQ(Step(0.1f).front(), "Good plays");
}

}  // namespace
