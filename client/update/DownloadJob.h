#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <thread>

namespace engine {
class WebStream;
}

namespace client {

/// A file to fetch, with its final size and digest.
struct DownloadOrder {
    std::string url;
    std::filesystem::path file;
    std::int64_t size = 0;
    std::string md5;
};

/// An attempt to fetch an update archive on a thread of its own. Resumes earlier attempts, and checks the whole at the
/// end. The destructor waits for the thread.
class DownloadJob {
public:
    enum class EDownloadState { DOWNLOAD_PROGRESS, DOWNLOAD_COMPLETE, DOWNLOAD_ERROR };

    /// Throws when the file cannot be written or the address is none.
    explicit DownloadJob(DownloadOrder order);
    ~DownloadJob();

    EDownloadState State() const { return mState; }
    /// Bytes on the disk.
    std::int64_t FileLength() const { return mLength; }
    /// Whether the complete archive is the one that was ordered.
    bool IsValid() const { return mIsValid; }

private:
    void Run();
    void Fetch();
    bool Check() const;

    const DownloadOrder mOrder;
    std::unique_ptr<engine::WebStream> mResponse;
    std::atomic<std::int64_t> mLength = 0;
    std::atomic<EDownloadState> mState = EDownloadState::DOWNLOAD_PROGRESS;
    std::atomic<bool> mIsValid = false;
    std::thread mWorker;
};

}  // namespace client
