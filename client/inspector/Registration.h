#pragma once

namespace engine {
class Types;
}

namespace client {

/// Looking into the running game.
void RegisterInspector(engine::Types& types);

}  // namespace client
