#pragma once

#include <algorithm>
#include <vector>

namespace engine {

/// The running components of one kind, in the order in which they joined. They may leave while it is walked.
template <class T>
class Roster {
public:
    void Join(T& component) {
        component.mRosterPlace = static_cast<int>(mItems.size());
        mItems.push_back(&component);
    }
    void Leave(T& component) {
        if (component.mRosterPlace < 0) return;
        mItems[static_cast<std::size_t>(component.mRosterPlace)] = nullptr;
        component.mRosterPlace = -1;
        ++mGaps;
    }
    template <class Visitor>
    void ForEach(const Visitor& visit) {
        if (mGaps && !mWalks) Close();
        ++mWalks;
        for (std::size_t i = 0, count = mItems.size(); i < count; ++i)
            if (mItems[i]) visit(*mItems[i]);
        --mWalks;
    }

private:
    void Close() {
        std::erase(mItems, nullptr);
        for (std::size_t i = 0; i < mItems.size(); ++i) mItems[i]->mRosterPlace = static_cast<int>(i);
        mGaps = 0;
    }

    std::vector<T*> mItems;
    int mGaps = 0;
    int mWalks = 0;
};

}  // namespace engine
