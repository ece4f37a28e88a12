#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

#include "engine/object/Ref.h"

namespace engine {

/// The running components of one kind, in the order in which they joined. They may come and go while it is walked.
/// T has an `int mRosterPlace = -1` for it.
template <class T>
class Roster {
public:
    void Join(T& component) {
        component.mRosterPlace = static_cast<int>(mItems.size());
        mItems.push_back(component);
    }
    void Leave(T& component) {
        if (component.mRosterPlace < 0) return;
        mItems[static_cast<std::size_t>(component.mRosterPlace)] = nullptr;
        component.mRosterPlace = -1;
        mHasGaps = true;
    }

    /// Objects that left are empty references until the next walk.
    const std::vector<Ref<T>>& Items() const { return mItems; }

    Ref<T> First() const {
        const auto first = std::ranges::find_if(mItems, [](const Ref<T>& item) { return bool(item); });
        return first == mItems.end() ? nullptr : *first;
    }

    /// Newcomers wait for the next walk.
    template <class Visitor>
    void ForEach(const Visitor& visit) {
        if (mHasGaps && !mWalks) Close();
        const Walk walk(mWalks);
        for (std::size_t i = 0, count = mItems.size(); i < count; ++i) {
            if (T* item = mItems[i].Get())
                visit(*item);
            else
                mHasGaps = true;
        }
    }

    /// Not during a walk.
    template <class Less>
    void Sort(const Less& less) {
        std::erase_if(mItems, [](const Ref<T>& item) { return !item; });
        std::stable_sort(mItems.begin(), mItems.end(), [&](const Ref<T>& a, const Ref<T>& b) { return less(*a, *b); });
        Close();
    }

private:
    struct Walk {
        explicit Walk(int& walks) : walks(walks) { ++walks; }
        ~Walk() { --walks; }
        int& walks;
    };

    void Close() {
        std::erase_if(mItems, [](const Ref<T>& item) { return !item; });
        for (std::size_t i = 0; i < mItems.size(); ++i) mItems[i]->mRosterPlace = static_cast<int>(i);
        mHasGaps = false;
    }

    std::vector<Ref<T>> mItems;
    bool mHasGaps = false;
    int mWalks = 0;
};

}  // namespace engine
