#pragma once

#include <string>
#include <vector>

#include "engine/object/Node.h"

namespace client {

/// Properties of one component that are watched.
struct ComponentData {
    engine::Ref<engine::Component> component;
    std::vector<std::string> propertyNames;
};

/// The watched members of one node.
struct WatchData {
    engine::Ref<engine::Node> targetObject;
    std::vector<ComponentData> components;

    bool HasComponent(engine::Ref<engine::Component> com) const;
    /// The watched properties of a component. Made when they are missing.
    ComponentData& Get(engine::Ref<engine::Component> com);
    /// Drops entries that watch nothing.
    void Trim();
};

}  // namespace client
