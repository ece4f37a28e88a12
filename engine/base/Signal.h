#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/Log.h"

namespace engine {

/// Identifies a listener: an object and, if it listens more than once, a number. Adding the same key again never
/// doubles.
struct SignalKey {
    const void* owner = nullptr;
    int number = 0;

    SignalKey(const void* owner, int number = 0) : owner(owner), number(number) {}
    bool operator==(const SignalKey&) const = default;
};

/// Tells any number of listeners, in the order in which they were added. Listeners may come and go during a call:
/// one that leaves is not called any more, one that joins is called from the next call on.
template <class... Arguments>
class Signal {
public:
    using Handler = std::function<void(Arguments...)>;

    void Add(SignalKey key, Handler handler) {
        auto entry = std::make_shared<Entry>(Entry{key, {}, true});
        const auto known = std::find_if(mEntries.begin(), mEntries.end(), [&](const auto& e) { return e->key == key; });
        if (known != mEntries.end()) {
            entry = *known;
            mEntries.erase(known);
        }
        entry->handler = std::make_shared<const Handler>(std::move(handler));
        mEntries.push_back(std::move(entry));
    }

    void Remove(SignalKey key) {
        std::erase_if(mEntries, [&](const auto& entry) {
            if (entry->key != key) return false;
            entry->listening = false;
            return true;
        });
    }

    void Clear() {
        for (auto& entry : mEntries) entry->listening = false;
        mEntries.clear();
    }

    bool IsEmpty() const { return mEntries.empty(); }

    /// A listener that throws is logged; the others are still told.
    void operator()(Arguments... arguments) const {
        const auto entries = mEntries;
        for (const auto& entry : entries) {
            if (!entry->listening) continue;
            try {
                const auto handler = entry->handler;  // it may be replaced while it runs
                (*handler)(arguments...);
            } catch (...) {
                LogCaught("signal");
            }
        }
    }

private:
    struct Entry {
        SignalKey key;
        std::shared_ptr<const Handler> handler;
        bool listening;
    };
    std::vector<std::shared_ptr<Entry>> mEntries;
};

}  // namespace engine
