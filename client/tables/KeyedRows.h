#pragma once

#include <boost/unordered/unordered_flat_map.hpp>
#include <cstdint>
#include <memory>
#include <vector>

namespace client {

/// Rows in the order in which their keys first came, and found by them.
template <class Key, class Row>
class KeyedRows {
public:
    using Pointer = std::shared_ptr<Row>;

    /// Null when there is none.
    template <class Name>
    Pointer Find(const Name& key) const {
        const auto place = mPlaces.find(key);
        return place == mPlaces.end() ? nullptr : mRows[place->second];
    }
    /// Replaces the row that has the key, or appends a new one. True for a new one.
    bool Set(const Key& key, Pointer row) {
        const auto [place, isNew] = mPlaces.try_emplace(key, static_cast<std::uint32_t>(mRows.size()));
        if (isNew)
            mRows.push_back(std::move(row));
        else
            mRows[place->second] = std::move(row);
        return isNew;
    }
    void Clear() {
        mRows.clear();
        mPlaces.clear();
    }

    const std::vector<Pointer>& Rows() const { return mRows; }
    auto begin() const { return mRows.begin(); }
    auto end() const { return mRows.end(); }

private:
    std::vector<Pointer> mRows;
    boost::unordered_flat_map<Key, std::uint32_t, std::hash<Key>> mPlaces;
};

}  // namespace client
