#pragma once

#include <algorithm>
#include <initializer_list>
#include <vector>

namespace engine {

/// A fixed number of values. The functions below make a longer or shorter copy, so that whoever walks the old array is
/// not disturbed.
template <class T>
class Array {
public:
    using value_type = T;

    Array() = default;
    Array(std::initializer_list<T> items) : mItems(items) {}
    explicit Array(std::vector<T> items) : mItems(std::move(items)) {}

    std::size_t size() const { return mItems.size(); }
    T& operator[](std::size_t index) { return mItems[index]; }
    const T& operator[](std::size_t index) const { return mItems[index]; }
    auto begin() { return mItems.begin(); }
    auto end() { return mItems.end(); }
    auto begin() const { return mItems.begin(); }
    auto end() const { return mItems.end(); }

private:
    std::vector<T> mItems;
};

/// An array that is longer by the item at `index`.
template <class T>
Array<T> Insert(const Array<T>& list, T item, std::size_t index) {
    std::vector<T> items(list.begin(), list.end());
    items.insert(items.begin() + static_cast<std::ptrdiff_t>(index), std::move(item));
    return Array<T>(std::move(items));
}

/// An array without the elements at some places.
template <class T>
Array<T> RemoveFrom(const Array<T>& list, const std::vector<std::size_t>& indexs) {
    std::vector<T> items;
    for (std::size_t i = 0; i < list.size(); ++i)
        if (std::ranges::find(indexs, i) == indexs.end()) items.push_back(list[i]);
    return Array<T>(std::move(items));
}

/// An empty array stays as it is.
template <class T>
Array<T> RemoveAt(const Array<T>& list, std::size_t index) {
    return RemoveFrom(list, {index});
}

}  // namespace engine
