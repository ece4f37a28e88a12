/*
 * Collects asset paths in the order of first arrival, without duplicates.
 */
#include "client/tables/FightResource.h"

namespace client {

bool ResourcePaths::Add(std::string_view path, bool isAttack) {
    const auto known = mPlaces.find(path);
    if (known != mPlaces.end()) {
        // Once an attack needs the path, the mark stays.
        known->second->IsAttack |= isAttack;
        return false;
    }
    FightResourceData& added = mPaths.emplace_back(FightResourceData{std::string(path), isAttack});
    // The key views the stored copy, since the caller's text may go.
    mPlaces.emplace(added.Path, &added);
    return true;
}

void ResourcePaths::Clear() {
    mPaths.clear();
    mPlaces.clear();
}

void FightResource::Clear() {
    *this = {};
}

}  // namespace client
