#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/object/ValueType.h"

namespace client {

/// Which part of a long collection is open: one at most.
struct ListData {
    int currentIndex = -1;

    bool IsFoldered(int index) const { return index != currentIndex; }
    void ToggleFolder(int index) { currentIndex = index == currentIndex ? -1 : index; }
};

/// The entry that is being made for a map.
struct DictionaryData {
    bool show = false;
    std::shared_ptr<void> key, value;
};

/// Throws for a type whose values cannot be made from nothing.
std::shared_ptr<void> NewValue(const engine::ValueType& type);
std::shared_ptr<void> CopyOf(const engine::ValueType& type, const void* value);
/// For people: the name under which it is registered, or what its values are.
std::string NameOf(const engine::ValueType& type);
/// A new element for a list. Null, mostly after a log line, when there can be none.
std::shared_ptr<void> CreateInstance(const engine::ValueType& type);

/// One row for each part of `eachSize` elements. The open one is drawn with its first element and the one behind its
/// last.
void DrawIEnumerableFolder(std::size_t size, int depth, ListData& longListData,
                           const std::function<void(std::size_t first, std::size_t end)>& onDraw, std::size_t eachSize);

}  // namespace client
