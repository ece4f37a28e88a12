/*
 * Keeps partial sums beside the heights, so that a change, a sum and a search take at most 31
 * steps each. `Change` writes both maps and keeps them in step.
 */
#include "client/lists/EntryHeights.h"

#include <algorithm>
#include <climits>

namespace client {

void EntryHeights::Resize(int count) {
    // Set first; the loop uses `Change`, since `Set` refuses entries beyond the count.
    mCount = std::max(count, 0);
    while (!mHeights.empty() && mHeights.rbegin()->first >= mCount) Change(mHeights.rbegin()->first, 0);
}

float EntryHeights::At(int index) const {
    const auto known = mHeights.find(index);
    return known == mHeights.end() ? 0 : known->second;
}

void EntryHeights::Set(int index, float height) {
    if (index >= 0 && index < mCount) Change(index, height);
}

void EntryHeights::Change(int index, float height) {
    const double more = double(height) - At(index);
    if (height == 0)
        mHeights.erase(index);
    else
        mHeights[index] = height;
    // Entry 4 adds to places 5, 6, 8, 16 and so on. Unsigned, as the last doubling passes
    // `INT_MAX`.
    for (unsigned place = unsigned(index) + 1; place <= INT_MAX; place += place & -place) mSums[place] += more;
    // Also drops rounding errors left in the sums.
    if (mHeights.empty()) mSums.clear();
}

double EntryHeights::SumAt(unsigned place) const {
    const auto known = mSums.find(place);
    return known == mSums.end() ? 0 : known->second;
}

double EntryHeights::Before(int index) const {
    double sum = 0;
    for (unsigned place = unsigned(std::clamp(index, 0, mCount)); place > 0; place -= place & -place)
        sum += SumAt(place);
    return sum;
}

// With heights 10, 20, 30, place 15 skips the 10 and gives entry 1. Entries without height are
// passed over.
int EntryHeights::Find(double place) const {
    unsigned found = 0;
    for (unsigned step = 1u << 30; step > 0; step /= 2) {
        const double sum = SumAt(found + step);
        if (sum > place) continue;
        found += step;
        place -= sum;
    }
    return found < unsigned(mCount) ? int(found) : -1;
}

}  // namespace client
