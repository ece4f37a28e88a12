#include "engine/object/Broadcast.h"

#include "engine/object/Node.h"

namespace engine {

void Broadcast(Node& node, std::string_view name) {
    node.SendMessage(name);
    for (const auto& child : node.Children()) Broadcast(*child, name);
}

}  // namespace engine
