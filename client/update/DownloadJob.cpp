/*
 * Fetches one archive on a worker thread, appending to whatever an earlier attempt left, and then
 * checks the file. The constructor prepares everything on the caller's thread; the worker runs
 * Fetch and Check and reports through atomics that the owner polls.
 */
#include "client/update/DownloadJob.h"

#include "engine/asset/Archive.h"
#include "engine/base/Digest.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/platform/WebStream.h"

namespace client {
namespace {

constexpr std::size_t PieceSize = 65535;
/// The number of reads without data that makes an attempt fail.
constexpr int EmptyReads = 10;

}  // namespace

DownloadJob::DownloadJob(DownloadOrder order) : mOrder(std::move(order)) {
    mLength = engine::OutputFile(mOrder.file, engine::OutputFile::Content::Kept).Length();
    const std::string range = std::to_string(mLength) + "-" + std::to_string(mOrder.size);
    // A file that is already long enough needs no request: mResponse stays null and the worker
    // goes straight to the check.
    if (mLength < mOrder.size)
        mResponse = std::make_unique<engine::WebStream>(engine::WebQuery{.address = mOrder.url, .range = range});
    mWorker = std::thread([this] { Run(); });
}

DownloadJob::~DownloadJob() {
    // Cancelling comes before the join, which would otherwise last until the download ends by
    // itself.
    if (mResponse) mResponse->Cancel();
    mWorker.join();
}

void DownloadJob::Run() {
    try {
        if (mResponse) Fetch();
        // Validity is stored before the state, so whoever sees DOWNLOAD_COMPLETE can rely on
        // IsValid. A file that fails the check still counts as complete.
        mIsValid = Check();
        mState = EDownloadState::DOWNLOAD_COMPLETE;
    } catch (...) {
        // An exception leaving the thread's function would terminate the program.
        engine::LogError(engine::CaughtText());
        mState = EDownloadState::DOWNLOAD_ERROR;
    }
}

void DownloadJob::Fetch() {
    mResponse->Open();
    engine::OutputFile file(mOrder.file, engine::OutputFile::Content::Kept);
    // A server without ranges sends everything again.
    if (mLength > 0 && mResponse->Status() == 200) {
        file.Clear();
        mLength = 0;
    }
    for (int empty = 0; mLength < mOrder.size;) {
        const std::string piece = mResponse->Read(PieceSize);
        // Empty reads are counted over the whole attempt, not in a row; the tenth one throws.
        if (piece.empty() && ++empty == EmptyReads) throw engine::WebError(mOrder.url + " ends too early");
        if (piece.empty()) continue;
        file.Write(piece);
        // Flushed before the length grows, so FileLength does not run ahead of the file.
        file.Flush();
        mLength += static_cast<std::int64_t>(piece.size());
    }
}

bool DownloadJob::Check() const {
    if (engine::Md5OfFile(mOrder.file) != mOrder.md5) return false;
    try {
        // Opening is the test itself, as the constructor throws for a broken archive. Other
        // exceptions pass on to Run and end in DOWNLOAD_ERROR.
        const engine::Archive archive(mOrder.file);
        return true;
    } catch (const engine::ArchiveError& error) {
        engine::LogError(error.what());
        return false;
    }
}

}  // namespace client
