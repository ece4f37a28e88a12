/*
 * Fetches an asset by web request and keeps the response as text, bytes or an engine asset,
 * depending on assetType. Load starts the request; after that isDone must be polled or Finish
 * called, because the response is taken over inside isDone.
 */
#include "client/resources/vessa/WebAsset.h"

#include "engine/asset/AssetKinds.h"
#include "engine/platform/WebRequest.h"

namespace client::vessa {

void WebAsset::Load() {
    _www = engine::WebRequest::Start({name});
    loadState = LoadState::LoadAsset;
}

void WebAsset::Unload() {
    asset = nullptr;
    _www = nullptr;
    text.clear();
    bytes.clear();
}

void WebAsset::Finish() {
    if (_www) _www->Finish();
    isDone();
}

bool WebAsset::isDone() {
    if (loadState == LoadState::Init) return false;
    if (loadState != LoadState::LoadAsset || !_www) return true;
    if (!_www->IsDone()) return false;
    if (_www->Error().empty()) {
        Take();
        loadState = LoadState::Loaded;
    }
    // A failed request is done as well: the state stays LoadAsset and error() tells the reason.
    return true;
}

void WebAsset::Take() {
    if (assetType == typeid(engine::TextAsset))
        text = _www->Body();
    else if (assetType == typeid(engine::Asset))
        bytes = _www->Body();
    else
        asset = engine::AssetKinds::All().Read({name, _www->Body()}, assetType);
}

float WebAsset::progress() const {
    return _www ? _www->Progress() : 0;
}

std::string WebAsset::error() const {
    return _www ? _www->Error() : std::string();
}

}  // namespace client::vessa
