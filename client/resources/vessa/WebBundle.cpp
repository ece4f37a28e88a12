/*
 * Opens a bundle from the cache folder or downloads it, writes it there and opens the written
 * file. Load chooses between the two; a download is completed only inside isDone, which must
 * therefore be polled or reached through Finish.
 */
#include "client/resources/vessa/WebBundle.h"

#include "engine/asset/Bundle.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/platform/WebRequest.h"

namespace client::vessa {

namespace {

std::filesystem::path CacheFolder() {
    return engine::AppFolders().cache / "bundles";
}

}  // namespace

void WebBundle::ClearCache() {
    std::error_code ignored;
    std::filesystem::remove_all(CacheFolder(), ignored);
}

std::filesystem::path WebBundle::CacheFile() const {
    // Both halves are padded to 16 digits, so that different pairs cannot run together into one
    // name, as 1 and 23 would with 12 and 3.
    return CacheFolder() / engine::Format("{0:X16}{1:X16}", {hash[0], hash[1]});
}

void WebBundle::Load() {
    loadState = LoadState::LoadAssetBundle;
    std::error_code ignored;
    if (cache && std::filesystem::exists(CacheFile(), ignored)) {
        Take(engine::Bundle::Open(CacheFile()));
        loadState = LoadState::Loaded;
    } else {
        _request = engine::WebRequest::Start({name});
    }
}

void WebBundle::Unload() {
    _request = nullptr;
    loadState = LoadState::Unload;
    Bundle::Unload();
}

void WebBundle::Finish() {
    if (loadState == LoadState::Init) Load();
    if (_request) _request->Finish();
    isDone();
}

bool WebBundle::isDone() {
    // Past this line Load has run and found no cached file, so _request is set.
    if (loadState != LoadState::LoadAssetBundle) return loadState != LoadState::Init;
    if (!_request->IsDone()) return false;
    if (!_request->Error().empty())
        SetError(_request->Error());
    else if (engine::WriteFile(CacheFile(), _request->Body()))
        Take(engine::Bundle::Open(CacheFile()));
    else
        SetError(CacheFile().string() + " cannot be written.");
    _request = nullptr;
    // A failed download ends as Loaded too; only the error set above tells the difference.
    loadState = LoadState::Loaded;
    return true;
}

float WebBundle::progress() const {
    if (loadState == LoadState::Loaded) return 1;
    return _request ? _request->Progress() : 0;
}

}  // namespace client::vessa
