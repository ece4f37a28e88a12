#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <typeinfo>

#include "engine/object/Component.h"

namespace engine {

/// The component as a T, or null. The same as a dynamic_cast, which takes several times as long: where the T lies in
/// a component depends on the component's class alone, so it is remembered.
template <class T>
T* AsKind(Component& component) {
    struct Known {
        const std::type_info* type;
        bool isKind;
        std::ptrdiff_t offset;
    };
    static constinit thread_local std::array<Known, 32> remembered{};
    const std::type_info* type = &typeid(component);
    auto* start = reinterpret_cast<char*>(&component);
    Known& known = remembered[reinterpret_cast<std::uintptr_t>(type) / alignof(std::max_align_t) % remembered.size()];
    if (known.type != type) {
        auto* found = reinterpret_cast<char*>(dynamic_cast<T*>(&component));
        known = {type, found != nullptr, found ? found - start : 0};
    }
    return known.isKind ? reinterpret_cast<T*>(start + known.offset) : nullptr;
}

}  // namespace engine
