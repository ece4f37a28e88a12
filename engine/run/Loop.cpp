#include "engine/run/Loop.h"

#include <algorithm>
#include <chrono>

#include "engine/base/Log.h"
#include "engine/base/Numbers.h"

namespace engine {
namespace {

Loop* current = nullptr;

/// A frame never counts for more game time than this, so that a stall does not make the game jump.
constexpr float LongestFrame = 1 / 3.0f;
/// At a higher speed the fixed steps of one frame would have no end.
constexpr float HighestSpeed = 100;

/// Time for the steps of operations in one frame; the last step may take longer.
constexpr double OperationSeconds = 0.003;

double MachineSeconds() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

}  // namespace

double Clock::Real() const {
    return FollowsMachine() ? MachineSeconds() - mMachineStart : mStepped;
}

Clock& Time() {
    return Loop::Current().GetClock();
}

Loop::Loop() : mBefore(current) {
    current = this;
}

Loop::~Loop() {
    // Hooks that run while the world ends may still ask for the time or start routines.
    mWork.clear();
    mWorld.Clear();
    SweepRoutines();
    current = mBefore;
}

Loop& Loop::Current() {
    if (!current) throw std::logic_error("There is no loop.");
    return *current;
}

void Loop::Add(Phase phase, std::function<void()> work, int order) {
    mWork.emplace(std::pair(phase, order), std::move(work));
}

void Loop::FollowMachineClock() {
    mClock.mMachineStart = MachineSeconds() - mClock.mStepped;
    mLastReal = mClock.mStepped;
}

void Loop::StepNow() {
    const double now = mClock.Real();
    const double before = std::exchange(mLastReal, now);
    Step(static_cast<float>(now - before));
}

void Loop::Step(float seconds) {
    Advance(seconds);
    Run(Phase::Input);
    FinishOperations();
    RunFixedSteps();
    Run(Phase::Touches);
    mWorld.StartNew();
    mWorld.Run(Hook::Frame);
    mCalls.Run();
    mRoutines.RunFrame();
    Run(Phase::Animation);
    mWorld.StartNew();
    mWorld.Run(Hook::Animate);
    mWorld.StartNew();
    mWorld.Run(Hook::Late);
    // What a tap has opened is whole in its first picture.
    mWorld.StartNew();
    Run(Phase::Render);
    Run(Phase::Gui);
    mRoutines.RunEnd();
    SweepRoutines();
    mWorld.FreeGone();
    Run(Phase::Present);
}

/// A routine's locals may use its host until they are destroyed, so ended routines are freed before the memory of
/// objects. Their destructors may destroy further objects.
void Loop::SweepRoutines() {
    do {
        if (mWorld.DestroyDying()) mRoutines.FindEnded();
    } while (mRoutines.Sweep());
}

float Loop::GameSpeed() {
    const float speed = mClock.scale > 0 ? std::min(mClock.scale, HighestSpeed) : 0;  // 0 for NaN
    const bool wasClamped = std::exchange(mIsSpeedClamped, speed != mClock.scale);
    if (mIsSpeedClamped && !wasClamped)
        LogError("The time scale " + ToText(mClock.scale) + " counts as " + ToText(speed));
    return speed;
}

void Loop::Advance(float seconds) {
    ++mClock.frame;
    mClock.mStepped += seconds;
    mClock.unscaledDelta = seconds;
    mClock.delta = std::min(seconds, LongestFrame) * GameSpeed();
    mClock.smoothDelta =
        mClock.frame == 1 ? mClock.delta : mClock.smoothDelta + (mClock.delta - mClock.smoothDelta) * 0.2f;
    mClock.game += mClock.delta;
}

void Loop::FinishOperations() {
    const double end = MachineSeconds() + OperationSeconds;
    bool hasTime = true, isHeldUp = false;
    std::vector<std::shared_ptr<Operation>> left;
    for (const auto& operation : std::exchange(mOperations, {})) {
        try {
            bool isOver = operation->IsDone();
            while (!isOver && IsReady(*operation) && hasTime && !(isHeldUp && operation->KeepsOrder())) {
                isOver = operation->Advance();
                hasTime = !mClock.FollowsMachine() || MachineSeconds() < end;
            }
            if (isOver) continue;
            isHeldUp |= operation->KeepsOrder();
            left.push_back(operation);
        } catch (...) {
            LogCaught("operation");
            operation->Complete();  // without a result: whoever waits must go on
        }
    }
    // New ones may have come from inside.
    mOperations.insert(mOperations.begin(), left.begin(), left.end());
}

bool Loop::IsReady(Operation& operation) {
    while (!operation.IsReady())
        if (mClock.FollowsMachine() || !mWorkers.Wait()) return false;
    return true;
}

void Loop::RunFixedSteps() {
    mFixedRest += mClock.delta;
    const float frameDelta = mClock.delta;
    // The small surplus keeps 0.02 + 0.02 from missing a step of 0.04.
    while (mFixedRest + 1e-6 >= mClock.fixedStep && mClock.scale > 0 && mClock.fixedStep > 0) {
        mFixedRest -= mClock.fixedStep;
        mClock.fixed += mClock.fixedStep;
        mClock.delta = mClock.fixedStep;
        mWorld.StartNew();
        mWorld.Run(Hook::Fixed);
        mRoutines.RunFixed();
    }
    mClock.delta = frameDelta;
}

void Loop::Run(Phase phase) {
    for (const auto& [place, work] : mWork) {
        if (place.first != phase) continue;
        try {
            work();
        } catch (...) {
            LogCaught("frame");
        }
    }
}

void Loop::Quit() {
    if (std::exchange(mQuitting, true)) return;
    mWorld.TellQuit();
}

void Loop::Pause(bool paused) {
    mWorld.TellPause(paused);
}

}  // namespace engine
