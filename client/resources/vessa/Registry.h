#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace client::vessa {

/// What is loaded, in the order in which it was asked for, and by name; of several with one name the first is found.
template <class T>
class Registry {
public:
    void Add(const std::string& name, std::shared_ptr<T> item) {
        mByName[name].push_back(item);
        mItems.push_back({name, std::move(item)});
    }

    std::shared_ptr<T> Find(const std::string& name) const {
        const auto found = mByName.find(name);
        return found == mByName.end() ? nullptr : found->second.front();
    }

    template <class Condition>
    std::shared_ptr<T> FindIf(const Condition& condition) const {
        for (const Entry& entry : mItems)
            if (condition(*entry.item)) return entry.item;
        return nullptr;
    }

    /// Takes out, in order, all for which `isUnused` answers true. It may add, and is asked about those too.
    template <class IsUnused>
    std::vector<std::shared_ptr<T>> Sweep(const IsUnused& isUnused) {
        std::vector<std::shared_ptr<T>> unused;
        for (std::size_t i = 0; i < mItems.size();) {
            const std::shared_ptr<T> item = mItems[i].item;
            if (!isUnused(*item)) {
                ++i;
                continue;
            }
            unused.push_back(item);
            // The question may have removed others.
            if (i < mItems.size() && mItems[i].item == item)
                Remove(i);
            else
                Remove(item);
        }
        return unused;
    }

    void Remove(const std::shared_ptr<T>& item) {
        const auto found = std::find_if(mItems.begin(), mItems.end(), [&](const Entry& e) { return e.item == item; });
        if (found != mItems.end()) Remove(static_cast<std::size_t>(found - mItems.begin()));
    }

    void Clear() {
        mItems.clear();
        mByName.clear();
    }

private:
    struct Entry {
        std::string name;
        std::shared_ptr<T> item;
    };

    void Remove(std::size_t index) {
        const auto named = mByName.find(mItems[index].name);
        std::erase(named->second, mItems[index].item);
        if (named->second.empty()) mByName.erase(named);
        mItems.erase(mItems.begin() + static_cast<std::ptrdiff_t>(index));
    }

    std::vector<Entry> mItems;
    std::unordered_map<std::string, std::vector<std::shared_ptr<T>>> mByName;
};

}  // namespace client::vessa
