#pragma once

#include <functional>
#include <map>
#include <memory>
#include <utility>
#include <vector>

#include "engine/object/World.h"
#include "engine/run/Calls.h"
#include "engine/run/Clock.h"
#include "engine/run/Routine.h"
#include "engine/run/Workers.h"

namespace engine {

/// The places of the frame into which other parts of the engine hang their work, in this order.
enum class Phase {
    Input,      ///< input is sampled, platform messages are delivered
    Touches,    ///< after the fixed steps, before the frame hooks
    Animation,  ///< after the routines, before the hooks that set poses
    Render,
    Gui,
    Present  ///< after the routines that wait for the end of the frame
};

/// Owns the world and runs its frames. One exists at a time; tests make their own and step it by hand.
class Loop {
public:
    Loop();
    ~Loop();
    static Loop& Current();

    World& GetWorld() { return mWorld; }
    Clock& GetClock() { return mClock; }
    Routines& GetRoutines() { return mRoutines; }
    DelayedCalls& GetCalls() { return mCalls; }
    Workers& GetWorkers() { return mWorkers; }

    /// Adds work to every frame; in one phase, a smaller order comes first.
    void Add(Phase phase, std::function<void()> work, int order = 0);

    /// Does the steps of an operation at the start of the next frames, as it gets ready and as time allows, unless
    /// somebody finishes it before. A loop that is stepped by hand has time for all, and waits for its workers.
    void FinishLater(std::shared_ptr<Operation> operation) { mOperations.push_back(std::move(operation)); }

    /// Runs one frame that took so many seconds. Game time advances by a third of a second at most, before scaling.
    void Step(float seconds = 1 / 60.0f);
    /// From now on frames take the time that they take.
    void FollowMachineClock();
    /// Steps with the machine's clock.
    void StepNow();

    /// Asks the application to end; whoever runs the loop looks at it.
    void Quit();
    bool IsQuitting() const { return mQuitting; }
    void Pause(bool paused);

private:
    void Advance(float seconds);
    /// The scale of the clock, clamped. Logs when clamping begins.
    float GameSpeed();
    void FinishOperations();
    bool IsReady(Operation& operation);
    void RunFixedSteps();
    void SweepRoutines();
    void Run(Phase phase);

    Loop* mBefore;
    Clock mClock;
    World mWorld;
    Routines mRoutines;
    DelayedCalls mCalls;
    /// By phase and order. A multimap, since work may be added while a frame walks it.
    std::multimap<std::pair<Phase, int>, std::function<void()>> mWork;
    std::vector<std::shared_ptr<Operation>> mOperations;
    Workers mWorkers;
    double mFixedRest = 0;
    double mLastReal = 0;
    bool mIsSpeedClamped = false;
    bool mQuitting = false;
};

}  // namespace engine
