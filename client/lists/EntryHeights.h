#pragma once

#include <vector>

namespace client {

/// The heights of a list's entries, as far as they are known, and where that puts each of them. The others count as
/// nothing. No question walks all entries.
class EntryHeights {
public:
    int Count() const { return static_cast<int>(mHeights.size()); }
    /// Forgets those of entries that go.
    void Resize(int count);
    /// 0 for one that is not known.
    float At(int index) const { return index >= 0 && index < Count() ? mHeights[static_cast<std::size_t>(index)] : 0; }
    void Set(int index, float height);

    /// The sum of all before an entry.
    double Before(int index) const;
    double Total() const { return Before(Count()); }
    /// The entry at a place; -1 beyond the last one.
    int Find(double place) const;

private:
    std::vector<float> mHeights;
    /// Binary indexed: each holds the sum of as many heights as its lowest bit says, up to its own.
    std::vector<double> mSums;
};

}  // namespace client
