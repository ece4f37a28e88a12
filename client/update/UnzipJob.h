#pragma once

#include <atomic>
#include <filesystem>
#include <string>
#include <thread>

namespace client {

/// Puts the files of an update archive and the stamp with the new version into the folder for updates, on a thread of
/// its own. The old files come back with the next start if engine::Replacement::Keep is not called. The destructor
/// waits for the thread.
class UnzipJob {
public:
    explicit UnzipJob(std::filesystem::path archive);
    ~UnzipJob();

    /// Entries done of all entries.
    float Progress() const;
    bool IsComplete() const { return unzipComplete; }
    /// Once it is complete: empty when every entry was written and its sum was right.
    const std::string& Failure() const { return mFailure; }

private:
    void Run();

    const std::filesystem::path filename;
    const std::string mStamp;
    std::atomic<int> progress = 0;
    std::atomic<int> mCount = 0;
    std::atomic<bool> unzipComplete = false;
    std::atomic<bool> mIsCancelled = false;
    std::string mFailure;
    std::thread mWorker;
};

}  // namespace client
