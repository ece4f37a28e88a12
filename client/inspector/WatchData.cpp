/*
 * Finds, adds and tidies the watched properties of a node, grouped by component.
 */
#include "client/inspector/WatchData.h"

#include <algorithm>

namespace client {

using namespace engine;

bool WatchData::HasComponent(Ref<Component> com) const {
    return std::ranges::find(components, com, &ComponentData::component) != components.end();
}

// The result points into the vector, so a later Get that adds an entry can invalidate it.
ComponentData& WatchData::Get(Ref<Component> com) {
    const auto found = std::ranges::find(components, com, &ComponentData::component);
    return found != components.end() ? *found : components.emplace_back(ComponentData{com, {}});
}

void WatchData::Trim() {
    // Goes first, so that components left without names are dropped below.
    for (ComponentData& data : components) std::erase(data.propertyNames, "");
    std::erase_if(components, [](const ComponentData& data) { return data.propertyNames.empty(); });
}

}  // namespace client
