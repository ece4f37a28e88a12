#include "engine/run/Routine.h"

#include <algorithm>
#include <iterator>

#include "engine/base/Log.h"
#include "engine/object/World.h"
#include "engine/run/Clock.h"
#include "engine/run/Loop.h"

namespace engine {

/// A started routine with those that it waits for on top of it.
struct RoutineTask {
    Routines& routines;
    Ref<Component> host;
    /// How often the routines of the host had been stopped when this one started.
    std::uint32_t stops = 0;
    Wait wait;
    const std::function<bool()>* condition = nullptr;
    /// The frame in which the wait began.
    std::uint64_t since = 0;
    std::vector<Routine::Handle> stack;
    std::exception_ptr failure;
    bool stopped = false;
    bool stepping = false;

    explicit RoutineTask(Routines& routines) : routines(routines) {}
    ~RoutineTask() {
        while (!stack.empty()) {
            const Routine::Handle top = stack.back();
            stack.pop_back();
            top.destroy();
        }
    }
    /// Also when an object has gone whose routine waits for a nested one.
    bool IsOver() const {
        const Component* known = host.Get();
        return stopped || stack.empty() || !known || known->mRoutineStops != stops ||
               std::any_of(stack.begin(), stack.end(), [](auto part) { return !part.promise().IsOwnerAlive(); });
    }
};

namespace {

bool HasWaited(const RoutineTask& task) {
    switch (task.wait.kind) {
        case Wait::Kind::Seconds:
            return Time().game >= task.wait.time;
        case Wait::Kind::RealSeconds:
            return Time().Real() >= task.wait.time;
        case Wait::Kind::Condition:
            return (*task.condition)();
        default:
            return true;
    }
}

}  // namespace

void Routine::promise_type::WaitStep::await_suspend(Handle handle) const {
    RoutineTask& task = *handle.promise().task;
    const Clock& clock = Time();
    task.routines.Expect(wait.kind);
    task.wait = wait;
    task.since = clock.frame;
    if (wait.kind == Wait::Kind::Seconds) task.wait.time += clock.game;
    if (wait.kind == Wait::Kind::RealSeconds) task.wait.time += clock.Real();
}

void Routine::promise_type::ConditionStep::await_suspend(Handle handle) const {
    RoutineTask& task = *handle.promise().task;
    task.wait = {Wait::Kind::Condition};
    task.since = Time().frame;
    task.condition = &until.condition;
}

void Routine::promise_type::NestedStep::await_suspend(Handle handle) {
    task = handle.promise().task;
    nested.promise().task = task;
    task->stack.push_back(nested);
}

void Routine::promise_type::NestedStep::await_resume() const {
    if (task->failure) std::rethrow_exception(std::exchange(task->failure, nullptr));
}

bool RoutineHandle::IsRunning() const {
    const auto task = mTask.lock();
    return task && !task->IsOver();
}

void RoutineHandle::Stop() {
    if (const auto task = mTask.lock()) task->stopped = true;
}

RoutineHandle Start(Ref<Component> host, Routine routine) {
    return Loop::Current().GetRoutines().Start(host, std::move(routine));
}
void StopRoutines(Ref<Component> host) {
    Loop::Current().GetRoutines().StopAll(host);
}

Routines::Routines() = default;
Routines::~Routines() = default;

RoutineHandle Routines::Start(Ref<Component> host, Routine routine) {
    if (!host) throw MissingReference();
    auto task = std::make_shared<RoutineTask>(*this);
    task->host = host;
    task->stops = host->mRoutineStops;
    routine.mHandle.promise().task = task.get();
    task->stack.push_back(std::exchange(routine.mHandle, nullptr));
    Step(*task);
    if (!task->IsOver()) mTasks.push_back(task);
    return RoutineHandle(task);
}

void Routines::StopAll(Ref<Component> host) {
    if (host) ++host->mRoutineStops;
}

/// Runs until the next wait. What a nested routine throws reaches the one that waits for it.
void Routines::Step(RoutineTask& task) {
    task.stepping = true;
    do {
        const Routine::Handle top = task.stack.back();
        top.resume();
        if (top.done()) {
            task.failure = top.promise().failure;
            task.stack.pop_back();
            top.destroy();
        } else if (task.stack.back() == top) {
            break;
        }
    } while (!task.IsOver());
    task.stepping = false;
    mSomeEnded |= task.stack.empty();
    if (!task.stack.empty() || !task.failure) return;
    try {
        std::rethrow_exception(task.failure);
    } catch (...) {
        LogCaught("routine of " + (task.host ? task.host->Description() : "a component that is gone"));
    }
}

/// Ended routines stay in the list until the sweep, so that it does not move under the walk.
template <class Filter>
void Routines::RunWhere(const Filter& filter) {
    // Routines that start during the walk have made their first step already.
    for (std::size_t i = 0, count = mTasks.size(); i < count; ++i) {
        RoutineTask& task = *mTasks[i];
        if (!filter(task) || task.stepping) continue;
        if (task.IsOver()) {
            mSomeEnded = true;
            continue;
        }
        bool ready = task.wait.kind == Wait::Kind::Frame;
        if (!ready && !Guarded(*task.host, [&] { ready = HasWaited(task) && !task.IsOver(); })) task.stopped = true;
        if (ready) Step(task);
    }
}

void Routines::RunFixed() {
    if (!IsExpected(Wait::Kind::FixedStep)) return;
    RunWhere([](const RoutineTask& task) { return task.wait.kind == Wait::Kind::FixedStep; });
}

void Routines::RunFrame() {
    const std::uint64_t frame = Time().frame;
    RunWhere([frame](const RoutineTask& task) {
        return task.wait.kind != Wait::Kind::FixedStep && task.wait.kind != Wait::Kind::EndOfFrame &&
               task.since != frame;
    });
}

void Routines::RunEnd() {
    if (!IsExpected(Wait::Kind::EndOfFrame)) return;
    RunWhere([](const RoutineTask& task) { return task.wait.kind == Wait::Kind::EndOfFrame; });
}

/// Clears the mark, once for each walk: routines that wait anew during the walk set it again.
bool Routines::IsExpected(Wait::Kind kind) {
    return std::exchange(mExpected[static_cast<int>(kind)], false);
}

bool Routines::Sweep() {
    if (!std::exchange(mSomeEnded, false)) return false;
    const auto ended =
        std::stable_partition(mTasks.begin(), mTasks.end(), [](const auto& task) { return !task->IsOver(); });
    // Destructors of ended routines may start others: the list is whole by then.
    const std::vector<std::shared_ptr<RoutineTask>> freed(std::make_move_iterator(ended),
                                                          std::make_move_iterator(mTasks.end()));
    mTasks.erase(ended, mTasks.end());
    return !freed.empty();
}

}  // namespace engine
