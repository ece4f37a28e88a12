#pragma once

namespace engine {
class Types;
}

namespace client {

/// Adds the developers' tools, and the script function that opens them.
void RegisterTools(engine::Types& types);

}  // namespace client
