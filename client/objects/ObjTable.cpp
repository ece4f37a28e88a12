/*
 * Holds objects in slots in order of arrival, with a map from id to slot. Removing empties a slot
 * at once, but slots are packed only when no walk runs, so that its indices hold. The lists of
 * objects and ids change length together.
 */
#include "client/objects/ObjTable.h"

#include <utility>

namespace client {

ObjTable::Object ObjTable::Add(std::uint64_t id, Object object) {
    const auto [place, isNew] = mPlaces.try_emplace(id, mObjects.size());
    // A known id keeps its slot, and so its turn in the order.
    if (!isNew) return std::exchange(mObjects[place->second], std::move(object));
    mObjects.push_back(std::move(object));
    mIds.push_back(id);
    return nullptr;
}

ObjTable::Object ObjTable::Take(std::uint64_t id) {
    const auto place = mPlaces.find(id);
    if (place == mPlaces.end()) return nullptr;
    Object object = std::exchange(mObjects[place->second], nullptr);
    mPlaces.erase(place);
    if (mWalks == 0) CloseGaps();
    return object;
}

std::vector<ObjTable::Object> ObjTable::TakeAll() {
    std::vector<Object> all;
    for (Object& object : mObjects)
        if (object) all.push_back(std::exchange(object, nullptr));
    mPlaces.clear();
    if (mWalks == 0) CloseGaps();
    return all;
}

/// Only closes them when they are the greater part, so that removing stays cheap.
void ObjTable::CloseGaps() {
    // With 10 objects left, 35 slots stay and 36 are packed; with none left, all slots go.
    if (mObjects.size() < 2 * mPlaces.size() + 16 && !mPlaces.empty()) return;
    std::size_t kept = 0;
    for (std::size_t i = 0; i < mObjects.size(); ++i) {
        if (!mObjects[i]) continue;
        mPlaces[mIds[i]] = kept;
        mIds[kept] = mIds[i];
        if (kept != i) mObjects[kept] = std::move(mObjects[i]);
        ++kept;
    }
    mObjects.resize(kept);
    mIds.resize(kept);
}

}  // namespace client
