#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace client::vessa {

/// Everything loaded, in the order of the requests, and by name; of several with one name the first is found.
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

    /// The same, but passes over those that are outdated, as Find does from then on.
    std::shared_ptr<T> FindCurrent(const std::string& name) {
        const auto found = mByName.find(name);
        if (found == mByName.end()) return nullptr;
        std::erase_if(found->second, [](const auto& item) { return item->IsOutdated(); });
        if (!found->second.empty()) return found->second.front();
        mByName.erase(found);
        return nullptr;
    }

    template <class Action>
    void ForEach(const Action& action) const {
        for (const Entry& entry : mItems)
            if (entry.item) action(*entry.item);
    }

    /// Find no longer gives those for which the condition is true. They stay until they are unused.
    template <class Condition>
    void Hide(const Condition& condition) {
        for (const Entry& entry : mItems)
            if (entry.item && condition(*entry.item)) Forget(entry);
    }

    template <class Condition>
    std::shared_ptr<T> FindIf(const Condition& condition) const {
        for (const Entry& entry : mItems)
            if (entry.item && condition(*entry.item)) return entry.item;
        return nullptr;
    }

    /// Takes out, in order, all for which `isUnused` answers true. It may add and remove, and is asked about new ones
    /// too.
    template <class IsUnused>
    std::vector<std::shared_ptr<T>> Sweep(const IsUnused& isUnused) {
        std::vector<std::shared_ptr<T>> unused;
        for (std::size_t i = 0; i < mItems.size(); ++i) {
            const std::shared_ptr<T> item = mItems[i].item;
            if (!item || !isUnused(*item)) continue;
            unused.push_back(item);
            Remove(mItems[i]);
        }
        std::erase_if(mItems, [](const Entry& entry) { return !entry.item; });
        return unused;
    }

    void Remove(const std::shared_ptr<T>& item) {
        const auto found = std::find_if(mItems.begin(), mItems.end(), [&](const Entry& e) { return e.item == item; });
        if (found != mItems.end()) Remove(*found);
    }

    void Clear() {
        mItems.clear();
        mByName.clear();
    }

private:
    /// Without item from its removal until the next sweep.
    struct Entry {
        std::string name;
        std::shared_ptr<T> item;
    };

    void Remove(Entry& entry) {
        if (!entry.item) return;
        Forget(entry);
        entry.item = nullptr;
    }

    void Forget(const Entry& entry) {
        const auto named = mByName.find(entry.name);
        if (named == mByName.end()) return;
        std::erase(named->second, entry.item);
        if (named->second.empty()) mByName.erase(named);
    }

    std::vector<Entry> mItems;
    std::unordered_map<std::string, std::vector<std::shared_ptr<T>>> mByName;
};

}  // namespace client::vessa
