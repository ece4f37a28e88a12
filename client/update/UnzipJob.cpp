#include "client/update/UnzipJob.h"

#include "client/core/Define.h"
#include "client/resources/vessa/Utility.h"
#include "engine/asset/Archive.h"
#include "engine/base/Log.h"

namespace client {

UnzipJob::UnzipJob(std::filesystem::path archive) : filename(std::move(archive)), mWorker([this] { Run(); }) {}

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
        // Manifests come last: until then the next start finds its way in the old files.
        const std::set<std::string> last{std::string(vessa::Utility::AssetBundles),
                                         std::string(vessa::Utility::ManifestBundle),
                                         std::string(Define::GameVerFileName)};
        archive.UnpackTo(Define::AutoUpdateDownLoadPath(), last, progress, mIsCancelled);
    } catch (...) {
        mFailure = engine::CaughtText();
    }
    unzipComplete = true;
}

}  // namespace client
