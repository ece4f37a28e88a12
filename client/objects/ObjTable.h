#pragma once

#include <boost/unordered/unordered_flat_map.hpp>
#include <cstdint>
#include <memory>
#include <vector>

namespace client {

class ObjBaseEx;

/// Objects by id, in the order in which they came.
class ObjTable {
public:
    using Object = std::shared_ptr<ObjBaseEx>;

    ObjBaseEx* Find(std::uint64_t id) const {
        const auto place = mPlaces.find(id);
        return place == mPlaces.end() ? nullptr : mObjects[place->second].get();
    }
    /// Returns the object that had the id until now, or null.
    Object Add(std::uint64_t id, Object object);
    /// Removes the object and returns it; null for an unknown id.
    Object Take(std::uint64_t id);
    std::vector<Object> TakeAll();
    bool IsEmpty() const { return mPlaces.empty(); }
    int Count() const { return static_cast<int>(mPlaces.size()); }

    /// The visitor may add and remove objects: removed ones are skipped, and new ones are not visited.
    template <class Visitor>
    void ForEach(const Visitor& visit) {
        const Walk walk(*this);
        for (std::size_t i = 0, count = mObjects.size(); i < count; ++i)
            if (ObjBaseEx* object = mObjects[i].get()) visit(*object);
    }

private:
    /// Keeps places as they are while a ForEach runs.
    struct Walk {
        explicit Walk(ObjTable& table) : table(table) { ++table.mWalks; }
        ~Walk() {
            if (--table.mWalks == 0) table.CloseGaps();
        }
        ObjTable& table;
    };
    void CloseGaps();

    /// The objects, with gaps where some were removed.
    std::vector<Object> mObjects;
    std::vector<std::uint64_t> mIds;
    boost::unordered_flat_map<std::uint64_t, std::size_t> mPlaces;
    int mWalks = 0;
};

}  // namespace client
