#pragma once

#include <memory>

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
    const engine::ValueType* keyType = nullptr;
    const engine::ValueType* valueType = nullptr;
    std::shared_ptr<void> key, value;
};

}  // namespace client
