#pragma once

#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <list>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

namespace client {

/// A registered timer, and the handle that cancels it.
class TimedItem {
public:
    /// In milliseconds of real time.
    std::int64_t Tick() const { return mTick; }

private:
    friend class TimeDispatcher;
    std::int64_t mTick = 0;
    std::uint64_t mNumber = 0;
    std::function<void()> mAction;
    /// Held while the action runs: who cancels from another thread waits for its end.
    std::recursive_mutex mActionLock;
};

/// Runs delayed actions, earliest first, measured in real time. Registering and cancelling are safe from any thread.
class TimeDispatcher {
public:
    using Delay = std::chrono::duration<double, std::milli>;
    using Handle = std::shared_ptr<TimedItem>;
    /// Gives the time in milliseconds.
    using Clock = std::function<std::int64_t()>;

    /// Pumped by its owner. Without a clock it follows the one of the running loop.
    explicit TimeDispatcher(Clock clock = {});
    /// Has a thread of its own that runs what is due.
    TimeDispatcher(std::string threadName, Clock clock);
    ~TimeDispatcher();

    /// Never runs the action inside the call, however short the delay.
    Handle RegisterTimedEvent(Delay delay, std::function<void()> action);
    void UnregisterTimedEvent(const Handle& handle);

    /// Runs what is due. Ends early when the queue of the last action has run empty; the rest follows at the next call.
    void Update();
    bool Empty() const;
    /// Ends the thread, if there is one. A dispatcher without one works on.
    void Stop();

private:
    /// The timer that falls due first, and in which list it waits. The lock must be held.
    const Handle* First(bool& fromList) const;
    Handle TakeDue(bool& fromList);
    static void Run(TimedItem& item);
    void RunThread(const std::stop_token& stop);

    Clock mClock;
    mutable std::mutex mLock;
    std::condition_variable_any mWake;
    /// Most timers come in the order in which they fall due: they wait here, at constant cost…
    std::list<Handle> mSerialTimedItems;
    /// …and the others in this heap.
    std::vector<Handle> mTimers;
    std::uint64_t mRegistered = 0;
    std::jthread mThread;
};

/// The timer service of the client, pumped once a frame.
struct TimeInstance {
    static TimeDispatcher& instance();
};

}  // namespace client
