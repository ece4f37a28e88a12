/*
 * Unpacks an update archive on a worker thread that the constructor starts, while the owner polls
 * Progress and IsComplete from its own thread.
 */
#include "client/update/UnzipJob.h"

#include "client/core/Define.h"
#include "engine/asset/Archive.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Replacement.h"

namespace client {

// The stamp is composed on the caller's thread, before the worker exists. The worker is the last
// member, since Run may begin at once and uses the others.
UnzipJob::UnzipJob(std::filesystem::path archive)
    : filename(std::move(archive)),
      mStamp(Define::language + "," + Define::platform + "," + Define::channel + "," + Define::bigVersion + "," +
             Define::smallVersion),
      mWorker([this] { Run(); }) {}

UnzipJob::~UnzipJob() {
    mIsCancelled = true;
    mWorker.join();
}

float UnzipJob::Progress() const {
    return mCount > 0 ? static_cast<float>(progress) / static_cast<float>(mCount) : 0;
}

void UnzipJob::Run() {
    try {
        engine::Archive archive(filename);
        mCount = archive.Count();
        engine::Replacement files(Define::AutoUpdateDownLoadPath());
        archive.UnpackTo(files, progress, mIsCancelled);
        // With the files, so that it never names another version than theirs.
        engine::OutputFile stamp(files.Add(Define::GameVerFileName), engine::OutputFile::Content::Dropped);
        stamp.Write(mStamp);
        stamp.Flush();
        files.Apply();
    } catch (...) {
        // An exception that left the thread would end the program.
        mFailure = engine::CaughtText();
    }
    // Set last, so whoever sees it true can read mFailure.
    unzipComplete = true;
}

}  // namespace client
