#pragma once

namespace engine {
class Types;
}

namespace client {

/// The developers' tools.
void RegisterTools(engine::Types& types);

}  // namespace client
