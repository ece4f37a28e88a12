#include "client/resources/vessa/Asset.h"

#include <algorithm>
#include <utility>

#include "client/resources/vessa/Assets.h"

namespace client::vessa {

bool Asset::IsOutdated() const {
    return !asset && Assets::ExistInBundle(name);
}

void Asset::Require(engine::RefBase user) {
    _requires.push_back(user);
    Retain();
}

void Asset::Dequire(engine::RefBase user) {
    const auto found = std::find(_requires.begin(), _requires.end(), user);
    if (found == _requires.end()) return;
    _requires.erase(found);
    Release();
}

bool Asset::Update() {
    refCount -= static_cast<std::int32_t>(std::erase_if(_requires, [](engine::RefBase user) { return !user; }));
    if (!isDone()) return true;
    const auto listeners = std::exchange(completed, {});
    listeners(*this);
    return false;
}

}  // namespace client::vessa
