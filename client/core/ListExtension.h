#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "client/core/Random.h"
#include "engine/base/Format.h"

/// List helpers that the library lacks. All return new lists and leave theirs unchanged.
namespace client::ListExtension {

/// Different numbers below `maxcount`, in the order drawn; all of them, in their own order, when there are not more.
std::vector<std::int32_t> Random(std::int32_t maxcount, std::int32_t count);

/// Different elements from `startIndex` on.
template <class T>
std::vector<T> RandRange(const std::vector<T>& list, std::int32_t startIndex, std::int32_t count) {
    std::vector<T> drawn;
    for (const std::int32_t index : Random(static_cast<std::int32_t>(list.size()) - startIndex, count))
        drawn.push_back(list.at(static_cast<std::size_t>(startIndex + index)));
    return drawn;
}

/// Any element. Throws when there is none.
template <class T>
const T& Range(const std::vector<T>& list) {
    if (list.empty()) throw std::out_of_range("List is empty.");
    return list[static_cast<std::size_t>(MyRandom::Random(static_cast<std::int32_t>(list.size())))];
}

/// The elements of the first list that the second holds too, with their repetitions.
template <class T>
std::vector<T> And(const std::vector<T>& list, const std::vector<T>& other) {
    std::vector<T> both;
    std::ranges::copy_if(list, std::back_inserter(both), [&](const T& e) { return std::ranges::count(other, e) > 0; });
    return both;
}

template <class T>
std::int32_t GetValueCount(const std::vector<T>& list, const T& key) {
    return static_cast<std::int32_t>(std::ranges::count(list, key));
}

/// Adds to the number of a key, which is 0 until then, and gives the sum.
template <class T>
std::int32_t modifyValue(std::map<T, std::int32_t>& map, const T& key, std::int32_t delta) {
    return map[key] += delta;
}

/// "<1,2,>", for the log.
template <class T>
std::string GetDataString(const std::vector<T>& list) {
    std::string text = "<";
    for (const T& element : list) text += engine::FormatArgument(element).Text() + ",";
    return text + ">";
}

}  // namespace client::ListExtension
