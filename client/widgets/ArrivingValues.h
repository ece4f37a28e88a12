#pragma once

#include <optional>
#include <vector>

namespace client {

/// Values that come one by one, each for its place. They count once there is one for every place.
template <class T>
class ArrivingValues {
public:
    /// False when there is no such place.
    bool Set(int index, int count, T value) {
        if (index < 0 || index >= count) return false;
        mValues.resize(static_cast<std::size_t>(count));
        mValues[static_cast<std::size_t>(index)] = std::move(value);
        return true;
    }
    bool AreComplete() const {
        for (const auto& value : mValues)
            if (!value) return false;
        return true;
    }
    /// Only once they are complete.
    const T& operator[](std::size_t index) const { return *mValues[index]; }
    std::size_t Count() const { return mValues.size(); }

private:
    std::vector<std::optional<T>> mValues;
};

}  // namespace client
