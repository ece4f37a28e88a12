#include "client/tables/FightResource.h"

namespace client {

void ResourcePaths::Add(std::string_view path, bool isAttack) {
    const auto [place, isNew] = mPlaces.try_emplace(std::string(path), mPaths.size());
    if (isNew) mPaths.push_back({std::string(path), false});
    if (isAttack) mPaths[place->second].IsAttack = true;
}

void ResourcePaths::Clear() {
    mPaths.clear();
    mPlaces.clear();
}

void FightResource::Clear() {
    *this = {};
}

}  // namespace client
