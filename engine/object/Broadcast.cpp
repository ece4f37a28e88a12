/*
 * Sends a message to a node, then to its whole subtree, parents before children.
 */
#include "engine/object/Broadcast.h"

#include "engine/object/Node.h"

namespace engine {

void Broadcast(Node& node, std::string_view name) {
    node.SendMessage(name);
    for (const Ref<Node> child : node.Children())
        if (child) Broadcast(*child, name);
}

}  // namespace engine
