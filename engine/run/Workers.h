#pragma once

#include <atomic>
#include <condition_variable>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/base/Log.h"

namespace engine {

/// Work that one thread does, once: a worker, or whoever cannot wait for one.
class Task {
public:
    virtual ~Task() = default;

    bool IsDone() const { return mIsDone; }
    /// Returns when it is done; does it here when nobody has begun.
    void Finish();

protected:
    /// Its log lines are held back until Tell.
    virtual void Work() = 0;
    void Tell();

private:
    std::once_flag mOnce;
    std::atomic<bool> mIsDone = false;
    std::vector<LogEntry> mLines;
};

/// Makes a value on any thread.
template <class Value>
class Job : public Task {
public:
    explicit Job(std::function<Value()> make) : mMake(std::move(make)) {}

    /// Valid only once it is done.
    const Value& Look() const { return mValue; }
    /// Finishes it, tells the log what there was to say, and gives the value away. An empty one when the work threw.
    Value Take() {
        Finish();
        Tell();
        return std::exchange(mValue, {});
    }

private:
    void Work() override { mValue = mMake(); }

    const std::function<Value()> mMake;
    Value mValue;
};

/// Threads that do beside the frames what needs no main thread. There are fewer than the machine has cores, and none
/// before the first task.
class Workers {
public:
    /// Waits for what has begun; the rest is dropped.
    ~Workers();

    /// Begins tasks in the order of the calls. A task that nobody holds any more is left out.
    void Do(const std::shared_ptr<Task>& task);
    /// Returns when all is done; false when there was nothing since the last call.
    bool Wait();

private:
    void Run();

    std::mutex mMutex;
    std::condition_variable mChanged;
    std::deque<std::weak_ptr<Task>> mTasks;
    std::size_t mBusy = 0;
    bool mHadTasks = false;
    bool mIsEnding = false;
    std::vector<std::thread> mThreads;
};

}  // namespace engine
