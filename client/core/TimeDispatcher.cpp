/*
 * Keeps timers in two queues and runs those whose tick the clock has reached. Registration appends
 * to a sorted list where it can and otherwise uses a heap; Update() repeatedly takes the earlier
 * of the two fronts and runs it. Either the owner calls Update(), or the dispatcher's own thread
 * does and sleeps in between. mLock guards the queues and the counter and is released while an
 * action runs, so actions may register timers; each timer's own lock guards its action.
 */
#include "client/core/TimeDispatcher.h"

#include <algorithm>
#include <cstdio>
#include <utility>

#include "client/core/Logger.h"
#include "engine/base/Log.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

/// Timers that keep registering themselves without a delay must not hold the frame for ever.
constexpr int MostFreshTimers = 100;

// Keeps the sum of delay and clock within the range of a 64-bit tick, even for an infinite delay.
constexpr double LongestDelay = 922337203685477;
/// The system cannot wait much longer at once.
constexpr TimeDispatcher::Delay LongestSleep = std::chrono::hours(24);

// The heap functions put the greatest element in front; this reversed order makes that the
// earliest timer.
struct Later {
    bool operator()(const TimeDispatcher::Handle& a, const TimeDispatcher::Handle& b) const {
        return a->Tick() > b->Tick();
    }
};

}  // namespace

TimeDispatcher::TimeDispatcher(Clock clock) : mClock(std::move(clock)) {
    if (!mClock) mClock = [] { return engine::Time().RealMilliseconds(); };
}

TimeDispatcher::TimeDispatcher(std::string threadName, Clock clock) : TimeDispatcher(std::move(clock)) {
    // The delegated constructor has finished by now, so the thread finds the clock and all other
    // members ready.
    mThread = std::jthread([this](std::stop_token stop) { RunThread(stop); });
    // The system takes at most 15 characters.
    pthread_setname_np(mThread.native_handle(), threadName.substr(0, 15).c_str());
}

// mThread is the last member and so is destroyed first: it is stopped and joined while the queues
// and locks still exist.
TimeDispatcher::~TimeDispatcher() = default;

TimeDispatcher::Handle TimeDispatcher::RegisterTimedEvent(Delay delay, std::function<void()> action) {
    auto item = std::make_shared<TimedItem>();
    item->mTick = static_cast<std::int64_t>(std::clamp(delay.count(), -LongestDelay, LongestDelay) +
                                            static_cast<double>(mClock()));
    item->mAction = std::move(action);
    {
        std::lock_guard lock(mLock);
        // The count serves twice: Update() tells new timers by it, and the sleeping thread sees
        // that it has to look again.
        item->mNumber = ++mRegistered;
        // Appending only ticks that are not before the last keeps the list sorted. After 100 and
        // 200, another 200 is appended, but 150 goes to the heap.
        if (mSerialTimedItems.empty() || item->mTick >= mSerialTimedItems.back()->mTick) {
            mSerialTimedItems.push_back(item);
        } else {
            mTimers.push_back(item);
            std::ranges::push_heap(mTimers, Later{});
        }
    }
    mWake.notify_one();
    return item;
}

void TimeDispatcher::UnregisterTimedEvent(const Handle& handle) {
    if (!handle) return;
    std::lock_guard lock(handle->mActionLock);
    // Only the action goes. The timer stays in its queue until it falls due, and Empty() counts it
    // until then.
    handle->mAction = nullptr;
}

void TimeDispatcher::Update() {
    std::uint64_t newest;
    {
        std::lock_guard lock(mLock);
        // Timers numbered above this were registered during the call, and only they count towards
        // the limit.
        newest = mRegistered;
    }
    for (int fresh = 0; fresh < MostFreshTimers;) {
        bool fromList = false;
        const Handle item = TakeDue(fromList);
        if (!item) return;
        Run(*item);
        if (item->mNumber > newest) ++fresh;
        std::lock_guard lock(mLock);
        if (fromList ? mSerialTimedItems.empty() : mTimers.empty()) return;
    }
}

const TimeDispatcher::Handle* TimeDispatcher::First(bool& fromList) const {
    fromList =
        !mSerialTimedItems.empty() && (mTimers.empty() || mSerialTimedItems.front()->mTick < mTimers.front()->mTick);
    // With equal ticks the heap's timer goes first. The pointer is good only while the lock is
    // held and the queue unchanged.
    if (fromList) return &mSerialTimedItems.front();
    return mTimers.empty() ? nullptr : &mTimers.front();
}

TimeDispatcher::Handle TimeDispatcher::TakeDue(bool& fromList) {
    std::lock_guard lock(mLock);
    const Handle* first = First(fromList);
    // The clock is read under mLock, so a clock function must not call this dispatcher.
    if (!first || (*first)->mTick > mClock()) return nullptr;
    Handle item = *first;
    if (fromList) {
        mSerialTimedItems.pop_front();
    } else {
        std::ranges::pop_heap(mTimers, Later{});
        mTimers.pop_back();
    }
    return item;
}

void TimeDispatcher::Run(TimedItem& item) {
    std::lock_guard lock(item.mActionLock);
    // Taken out first: the action may cancel itself.
    const auto action = std::exchange(item.mAction, nullptr);
    if (!action) return;
    try {
        action();
    } catch (...) {
        // An exception ends here, so the remaining timers still get their turn.
        Logger::Error("TimeDispatcher doFunc Error!{0}", engine::CaughtText());
    }
}

bool TimeDispatcher::Empty() const {
    std::lock_guard lock(mLock);
    return mSerialTimedItems.empty() && mTimers.empty();
}

void TimeDispatcher::Stop() {
    std::puts("Stop TimeDispatcher");
    if (!mThread.joinable()) return;
    mThread.request_stop();
    // Waits for a running action to end, so an action on this thread must not call Stop(). Timers
    // still queued stay there.
    mThread.join();
}

void TimeDispatcher::RunThread(const std::stop_token& stop) {
    while (!stop.stop_requested()) {
        Update();
        std::unique_lock lock(mLock);
        bool fromList;
        const Handle* first = First(fromList);
        // Read under the same lock as the first timer: what is registered later changes the count
        // and ends the wait. A timer already due makes the delay zero or negative, and Update()
        // follows at once.
        const auto registered = mRegistered;
        const auto isNew = [&] { return mRegistered != registered; };
        if (first)
            mWake.wait_for(lock, stop, std::min(Delay((*first)->mTick - mClock()), LongestSleep), isNew);
        else
            mWake.wait(lock, stop, isNew);
    }
}

TimeDispatcher& TimeInstance::instance() {
    static TimeDispatcher dispatcher;
    return dispatcher;
}

}  // namespace client
