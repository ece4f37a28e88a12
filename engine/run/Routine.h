#pragma once

#include <array>
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/object/Component.h"
#include "engine/run/Operation.h"

namespace engine {

struct RoutineTask;

/// A function that goes on over many frames:
///
///     Routine Door::Open() {
///         while (mAngle < 90) { mAngle += 2; co_await NextFrame(); }
///         co_await Seconds(3);
///     }
///     Start(door, door->Open());
///
/// Its parameters are values and Refs. A member function ends with its object, whatever hosts it. In a statement with
/// co_await, name closures, braced values and results of ?: first: the compiler copies such temporaries wrongly.
class [[nodiscard]] Routine {
public:
    struct promise_type;
    using Handle = std::coroutine_handle<promise_type>;

    Routine(Routine&& other) noexcept : mHandle(std::exchange(other.mHandle, nullptr)) {}
    Routine& operator=(Routine&&) = delete;
    ~Routine() {
        if (mHandle) mHandle.destroy();
    }

private:
    friend class Routines;
    explicit Routine(Handle handle) : mHandle(handle) {}
    Handle mHandle;
};

/// A condition that a routine waits for.
struct Wait {
    enum class Kind { Frame, EndOfFrame, FixedStep, Seconds, RealSeconds, Condition };
    Kind kind = Kind::Frame;
    double time = 0;
};

/// The waits that a statement `co_await …` names.
inline Wait NextFrame() {
    return {};
}
inline Wait EndOfFrame() {
    return {Wait::Kind::EndOfFrame};
}
inline Wait FixedStep() {
    return {Wait::Kind::FixedStep};
}
/// In game time. 0 still waits for the next frame.
inline Wait Seconds(double seconds) {
    return {Wait::Kind::Seconds, seconds};
}
/// In real time. 0 still waits for the next frame.
inline Wait RealSeconds(double seconds) {
    return {Wait::Kind::RealSeconds, seconds};
}

struct Until {
    explicit Until(std::function<bool()> condition) : condition(std::move(condition)) {}
    explicit Until(std::shared_ptr<Operation> operation)
        : condition([operation] { return !operation || operation->IsDone(); }) {}
    /// Also when the other routine is stopped or fails.
    explicit Until(class RoutineHandle routine);
    std::function<bool()> condition;
};

struct Routine::promise_type {
    template <class... Arguments>
    explicit promise_type(Arguments&... arguments) {
        Remember(arguments...);
    }

    Routine get_return_object() { return Routine(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { failure = std::current_exception(); }

    struct WaitStep {
        Wait wait;
        bool await_ready() const noexcept { return false; }
        void await_suspend(Handle handle) const;
        void await_resume() const noexcept {}
    };
    WaitStep await_transform(Wait wait) { return {wait}; }

    struct ConditionStep {
        /// Stays in the routine's own memory while it waits.
        Until until;
        bool await_ready() const noexcept { return false; }
        void await_suspend(Handle handle) const;
        void await_resume() const noexcept {}
    };
    ConditionStep await_transform(Until until) { return {std::move(until)}; }

    struct NestedStep {
        Handle nested;
        RoutineTask* task = nullptr;
        bool await_ready() const noexcept { return false; }
        void await_suspend(Handle handle);
        /// Throws what the nested routine threw.
        void await_resume() const;
    };
    NestedStep await_transform(Routine&& nested) { return {std::exchange(nested.mHandle, nullptr)}; }

    /// False once the object has gone whose member function this routine is.
    bool IsOwnerAlive() const { return !hasOwner || owner; }

    RoutineTask* task = nullptr;
    std::exception_ptr failure;
    Ref<Component> owner;
    bool hasOwner = false;

private:
    void Remember() {}
    template <class First, class... Rest>
    void Remember(First& first, Rest&...) {
        if constexpr (std::derived_from<First, Component>) {
            owner = const_cast<std::remove_const_t<First>*>(&first);
            hasOwner = true;
        }
    }
};

/// Stops a routine, or tells whether it runs. Harmless when it has ended.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::weak_ptr<RoutineTask> task) : mTask(std::move(task)) {}
    bool IsRunning() const;
    /// Also from inside the routine: then it ends at its next wait.
    void Stop();

private:
    std::weak_ptr<RoutineTask> mTask;
};

inline Until::Until(RoutineHandle routine) : condition([routine] { return !routine.IsRunning(); }) {}

/// Makes the first step inside the call. The routine ends with its host.
RoutineHandle Start(Ref<Component> host, Routine routine);
void StopRoutines(Ref<Component> host);

/// All running routines; the loop drives them.
class Routines {
public:
    Routines();
    ~Routines();
    RoutineHandle Start(Ref<Component> host, Routine routine);
    void StopAll(Ref<Component> host);

    void RunFixed();
    void RunFrame();
    void RunEnd();
    /// Makes the next sweep look for routines whose host or owner has gone.
    void FindEnded() { mSomeEnded = true; }
    /// Frees routines that have ended. True when there were some.
    bool Sweep();
    /// Told by a routine that begins to wait.
    void Expect(Wait::Kind kind) { mExpected[static_cast<int>(kind)] = true; }

private:
    template <class Filter>
    void RunWhere(const Filter& filter);
    void Step(RoutineTask& task);

    bool IsExpected(Wait::Kind kind);

    bool mSomeEnded = false;
    /// By kind of wait: whether somebody may wait for it.
    std::array<bool, static_cast<std::size_t>(Wait::Kind::Condition) + 1> mExpected{};
    std::vector<std::shared_ptr<RoutineTask>> mTasks;
};

namespace detail {

/// References and views do not outlive the first wait, and closures are copied wrongly.
template <class T>
constexpr bool IsSafeArgument() {
    using Plain = std::remove_cvref_t<T>;
    if constexpr (std::is_same_v<Plain, std::string_view>)
        return false;
    else if constexpr (!std::is_reference_v<T>)
        return true;
    else if constexpr (requires { &Plain::operator(); })
        return std::is_empty_v<Plain>;
    else
        return std::is_class_v<Plain> && std::is_lvalue_reference_v<T> && !std::is_const_v<std::remove_reference_t<T>>;
}

}  // namespace detail
}  // namespace engine

template <class... Arguments>
struct std::coroutine_traits<engine::Routine, Arguments...> {
    static_assert((engine::detail::IsSafeArgument<Arguments>() && ...),
                  "a routine takes values and Refs: no references, no string views; a lambda that captures is none");
    using promise_type = engine::Routine::promise_type;
};
