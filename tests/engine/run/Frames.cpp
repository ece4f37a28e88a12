/*
 * Drives the loop with steps of chosen length and checks what runs in them and in which order:
 * component callbacks, phases, routines, operations and calls by name. Most tests let everything
 * append a word to one shared list and compare the list after each step. Where the host's own
 * frame entries would be in the way, the host is disabled or its node made inactive, which also
 * shows that routines and delayed calls go on regardless.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <thread>

#include "engine/base/Log.h"
#include "engine/object/Types.h"
#include "engine/run/Loop.h"

using namespace engine;
using testing::ElementsAre;

namespace {

std::vector<std::string> steps;

class Host : public Component {
public:
    void Ring() { steps.push_back("ring"); }
    Routine Count(int times) {
        for (int i = 0; i < times; ++i) {
            steps.push_back("count " + std::to_string(i));
            co_await NextFrame();
        }
    }

protected:
    void OnFixed() override { steps.push_back("fixed"); }
    void OnFrame() override { steps.push_back("frame"); }
    void OnLate() override { steps.push_back("late"); }

private:
    // Lists Ring, the method that a test below calls by its name as text.
    BOOST_DESCRIBE_CLASS(Host, (Component), (Ring), (), ())
};

class Frames : public testing::Test {
protected:
    void SetUp() override {
        Types::All().Add<Host>();
        node = NewNode("node");
        host = node->Add<Host>();
        // The list is global, so whatever an earlier test left has to go.
        steps.clear();
    }
    Loop loop;
    Ref<Node> node;
    Ref<Host> host;
};

Routine Waits() {
    steps.push_back("begin");
    co_await EndOfFrame();
    steps.push_back("end of frame");
    co_await FixedStep();
    steps.push_back("fixed step");
    co_await Seconds(0.05);
    steps.push_back("seconds");
}

TEST_F(Frames, NoTimeScaleHoldsThemUp) {
    std::vector<std::string> errors;
    const LogSubscription log([&](const LogEntry& entry) { errors.push_back(entry.text); });
    const struct {
        float scale, seconds;
        const char* error;
    } cases[] = {{100, 10, nullptr},
                 {1e30f, 10, "The time scale 1e+30 counts as 100"},
                 {-1, 0, "The time scale -1 counts as 0"},
                 {std::nanf(""), 0, "The time scale NaN counts as 0"},
                 {1, 0.1f, nullptr}};
    for (const auto& [scale, seconds, error] : cases) {
        Time().scale = 1;
        loop.Step(0);
        Time().scale = scale;
        const double before = Time().game;
        // Two steps run with the same scale, but a wrong one may be reported only once. Each step
        // of 0.1 at a scale of 100 adds 10 seconds of game time.
        for (int i = 0; i < 2; ++i) loop.Step(0.1f);
        EXPECT_NEAR(Time().game - before, 2 * seconds, 1e-3) << scale;
        EXPECT_EQ(std::exchange(errors, {}), error ? std::vector<std::string>{error} : std::vector<std::string>())
            << scale;
    }
}

TEST_F(Frames, StepsComeInTheirOrder) {
    loop.Add(Phase::Render, [] { steps.push_back("render"); });
    loop.Add(Phase::Touches, [] { steps.push_back("touches"); });
    loop.Step(0.04f);
    // The 0.04 seconds hold two fixed steps. Touches come before the frame although they were
    // added after the render callback: the phase decides, not the order of adding.
    EXPECT_THAT(steps, ElementsAre("fixed", "fixed", "touches", "frame", "late", "render"));
    steps.clear();
    // Without game time no fixed step falls due, while the frame itself goes on and the unscaled
    // time still counts.
    Time().scale = 0;
    loop.Step(0.04f);
    EXPECT_THAT(steps, ElementsAre("touches", "frame", "late", "render"));
    EXPECT_EQ(Time().delta, 0);
    EXPECT_FLOAT_EQ(Time().unscaledDelta, 0.04f);
}

TEST_F(Frames, WhatComesLateHasStartedBeforeItIsDrawn) {
    class Late : public Component {
        void OnStart() override { steps.push_back("start"); }
    };
    class Opener : public Component {
        void OnLate() override {
            // Opens the window only once, and so late in the frame that the new component has to
            // be started between this phase and the drawing.
            if (!std::exchange(mIsDone, true)) NewNode("window")->Add<Late>();
        }
        bool mIsDone = false;
    };
    node->Add<Opener>();
    loop.Add(Phase::Render, [] { steps.push_back("render"); });
    loop.Step(0.01f);
    EXPECT_THAT(steps, ElementsAre("frame", "late", "start", "render"));
}

TEST_F(Frames, RoutinesWaitForWhatTheyName) {
    host->SetEnabled(false);
    Start(host, Waits());
    // A routine runs at once up to its first wait, before any step.
    EXPECT_THAT(steps, ElementsAre("begin"));
    loop.Step(0.01f);
    EXPECT_THAT(steps, ElementsAre("begin", "end of frame"));
    loop.Step(0.02f);
    EXPECT_EQ(steps.back(), "fixed step");
    // The wait of 0.05 seconds began in the step before. After 0.04 it is not over, after 0.08 it
    // is.
    loop.Step(0.04f);
    EXPECT_EQ(steps.back(), "fixed step");
    loop.Step(0.04f);
    EXPECT_EQ(steps.back(), "seconds");
}

Routine Outer(Ref<Host> host) {
    co_await host->Count(2);
    steps.push_back("counted");
    auto never = [] { return false; };
    co_await Until(never);
}

TEST_F(Frames, NestedRoutinesEndWithTheirObjectOnWhateverHost) {
    host->SetEnabled(false);
    Ref<Node> elsewhere = NewNode("elsewhere");
    const RoutineHandle outer = Start(elsewhere->Add<Host>(), Outer(host));
    elsewhere->Get<Host>()->SetEnabled(false);
    loop.Step();
    loop.Step();
    // The first entry comes with the start, the second with the first step. The next step ends the
    // inner routine and the outer one goes on in that same step.
    EXPECT_THAT(steps, ElementsAre("count 0", "count 1", "counted"));
    EXPECT_TRUE(outer.IsRunning());

    // This routine runs on one host but is a method of the other, so the end of either object has
    // to stop it. Here it is the owner of the method that goes.
    const RoutineHandle counting = Start(elsewhere->Get<Host>(), host->Count(100));
    DestroyNow(host);
    EXPECT_FALSE(counting.IsRunning());
    DestroyNow(elsewhere);
    EXPECT_FALSE(outer.IsRunning());
    loop.Step();
}

Routine Fails() {
    co_await NextFrame();
    throw std::runtime_error("broken");
}
Routine Catches() {
    try {
        // An error in the inner routine comes out at this wait, in the frame after the one in
        // which it was started.
        co_await Fails();
    } catch (const std::exception& exception) {
        steps.push_back(exception.what());
    }
}
Routine DestroysItsHost(Ref<Host> host) {
    co_await NextFrame();
    // The routine loses its host while it runs. It still gets as far as its next wait and is not
    // resumed from there.
    DestroyNow(host->GetNode());
    steps.push_back("still here");
    co_await NextFrame();
    steps.push_back("never");
}
Routine StopsItself(Ref<Host> host) {
    // The same holds for a routine that stops itself: the code runs on to the wait and ends there.
    StopRoutines(host);
    co_await NextFrame();
    steps.push_back("never");
}

TEST_F(Frames, RoutinesSurviveFailuresAndTheirOwnEnd) {
    Start(host, StopsItself(host));
    host->SetEnabled(false);
    Start(host, Catches());
    Start(host, DestroysItsHost(host));
    loop.Step();
    loop.Step();
    loop.Step();
    EXPECT_THAT(steps, ElementsAre("broken", "still here"));
}

class Failing : public Operation {
public:
    // Never calls Complete, so the loop itself must count the operation as over when it throws, or
    // the waiting routine would hang.
    void Finish() override { throw std::runtime_error("unreadable"); }
};
Routine WaitsFor(std::shared_ptr<Operation> operation) {
    co_await Until(operation);
    steps.push_back("goes on");
}

TEST_F(Frames, WhoeverWaitsForAFailingOperationGoesOn) {
    host->SetEnabled(false);
    const auto operation = std::make_shared<Failing>();
    loop.FinishLater(operation);
    Start(host, WaitsFor(operation));
    loop.Step();
    EXPECT_THAT(steps, ElementsAre("goes on"));
}

/// Each step takes most of the time that a frame has for them.
class Slow : public Operation {
public:
    void Finish() override {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        Complete();
    }
};

TEST_F(Frames, OperationsThatTakeTimeAreSpreadOverFrames) {
    std::vector<std::shared_ptr<Slow>> operations(10);
    const auto begin = [&] {
        for (auto& operation : operations) loop.FinishLater(operation = std::make_shared<Slow>());
    };
    const auto done = [&] { return std::ranges::count_if(operations, &Slow::IsDone); };
    begin();
    loop.Step();
    // As long as the loop does not follow the machine's clock, one step finishes all operations,
    // however long they take.
    EXPECT_EQ(done(), 10);

    loop.FollowMachineClock();
    begin();
    for (int frame = 1; frame <= 10; ++frame) {
        loop.StepNow();
        // At least one operation is finished in each frame, so ten frames are enough. A second may
        // still begin within the time allowed, but at 2 milliseconds each there is no room for a
        // third.
        EXPECT_GE(done(), frame);
        EXPECT_LE(done(), frame * 2);
    }
}

TEST_F(Frames, CallsByNameComeLaterAndRepeat) {
    node->SetActive(false);
    CallLater(host, "Ring", 0.05);
    loop.Step(0.04f);
    EXPECT_THAT(steps, ElementsAre());
    // The delay of 0.05 is not over after 0.04 seconds, but it is after 0.08.
    loop.Step(0.04f);
    EXPECT_THAT(steps, ElementsAre("ring"));

    steps.clear();
    CallRepeatedly(host, "Ring", 0, 0.1);
    loop.Step(0.25f);
    // The calls fall due at 0, 0.1 and 0.2, so a single long step makes up for all three.
    EXPECT_EQ(steps.size(), 3u);
    CancelCalls(host);
    loop.Step(0.25f);
    EXPECT_EQ(steps.size(), 3u);
}

}  // namespace
