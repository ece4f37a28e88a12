#pragma once

#include <string_view>

namespace engine {

class Node;

/// Calls the operation `name` of every component of a node, and of all below it, that has one.
void Broadcast(Node& node, std::string_view name);

}  // namespace engine
