/*
 * Runs queued tasks on background threads, each task at most once. Do queues a weak reference and
 * may start a thread; Run takes tasks from the front and calls Finish outside the lock. The queue,
 * the counters and the ending flag are shared under one mutex, and one condition variable wakes
 * both idle workers and Wait.
 */
#include "engine/run/Workers.h"

#include <algorithm>
#include <utility>

namespace engine {

void Task::Finish() {
    std::call_once(mOnce, [this] {
        mLines = HoldLog([this] { Work(); });
        mIsDone = true;
    });
}

void Task::Tell() {
    for (LogEntry& line : std::exchange(mLines, {})) LogWrite(std::move(line));
}

Workers::~Workers() {
    {
        const std::lock_guard lock(mMutex);
        mIsEnding = true;
    }
    mChanged.notify_all();
    for (std::thread& thread : mThreads) thread.join();
}

void Workers::Do(const std::shared_ptr<Task>& task) {
    const std::lock_guard lock(mMutex);
    mTasks.push_back(task);
    mHadTasks = true;
    // Leaves one core for the frames.
    const std::size_t most = std::max(std::thread::hardware_concurrency(), 2u) - 1;
    // With 4 cores the limit is 3: two busy threads and one queued task start a third, while an
    // idle thread is reused.
    if (mThreads.size() < std::min(mBusy + mTasks.size(), most)) mThreads.emplace_back([this] { Run(); });
    mChanged.notify_all();
}

bool Workers::Wait() {
    std::unique_lock lock(mMutex);
    mChanged.wait(lock, [this] { return mTasks.empty() && mBusy == 0; });
    return std::exchange(mHadTasks, false);
}

void Workers::Run() {
    std::unique_lock lock(mMutex);
    for (;;) {
        mChanged.wait(lock, [this] { return mIsEnding || !mTasks.empty(); });
        if (mIsEnding) return;
        const std::weak_ptr<Task> next = std::move(mTasks.front());
        mTasks.pop_front();
        ++mBusy;
        lock.unlock();
        // The strong reference is gone before the lock is taken again, so a task's destructor
        // never runs under the mutex.
        if (const auto task = next.lock()) task->Finish();
        lock.lock();
        --mBusy;
        mChanged.notify_all();
    }
}

}  // namespace engine
