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

/// What is to be fetched, and what it must be in the end.
struct DownloadOrder {
    std::string url;
    std::filesystem::path file;
    std::int64_t size = 0;
    std::string md5;
};

/// One attempt to fetch an update archive on a thread of its own. It goes on behind what earlier attempts have left,
/// and checks the whole at the end. Its end waits for the thread.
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
