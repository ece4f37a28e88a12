#include "client/lists/EntryHeights.h"

#include <algorithm>
#include <bit>

namespace client {

void EntryHeights::Resize(int count) {
    const auto wanted = static_cast<std::size_t>(std::max(count, 0));
    mHeights.resize(wanted);
    if (mSums.size() > wanted) mSums.resize(wanted);
    while (mSums.size() < wanted) {
        const int place = static_cast<int>(mSums.size()) + 1;
        mSums.push_back(Before(place - 1) - Before(place - (place & -place)));
    }
}

void EntryHeights::Set(int index, float height) {
    if (index < 0 || index >= Count()) return;
    float& known = mHeights[static_cast<std::size_t>(index)];
    const double more = double(height) - known;
    known = height;
    for (int place = index + 1; place <= Count(); place += place & -place)
        mSums[static_cast<std::size_t>(place - 1)] += more;
}

double EntryHeights::Before(int index) const {
    double sum = 0;
    for (int place = std::min(index, Count()); place > 0; place -= place & -place)
        sum += mSums[static_cast<std::size_t>(place - 1)];
    return sum;
}

int EntryHeights::Find(double place) const {
    int found = 0;
    for (int step = static_cast<int>(std::bit_floor(static_cast<unsigned>(Count()))); step > 0; step /= 2) {
        if (found + step > Count() || mSums[static_cast<std::size_t>(found + step - 1)] > place) continue;
        found += step;
        place -= mSums[static_cast<std::size_t>(found - 1)];
    }
    return found < Count() ? found : -1;
}

}  // namespace client
