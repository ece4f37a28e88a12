#pragma once

#include <map>
#include <unordered_map>

namespace client {

/// The heights of a list's entries, as far as they are known, and where that puts each of them. The others count as
/// nothing and take no room: scripts may give any count. No question walks all entries.
class EntryHeights {
public:
    /// Forgets those of entries that go.
    void Resize(int count);
    /// 0 for one that is not known.
    float At(int index) const;
    void Set(int index, float height);

    /// The sum of all before an entry.
    double Before(int index) const;
    double Total() const { return Before(mCount); }
    /// The entry at a place; -1 beyond the last one.
    int Find(double place) const;

private:
    void Change(int index, float height);
    double SumAt(unsigned place) const;

    int mCount = 0;
    std::map<int, float> mHeights;
    /// Binary indexed: each holds the sum of as many heights as its lowest bit says, up to its own.
    std::unordered_map<unsigned, double> mSums;
};

}  // namespace client
