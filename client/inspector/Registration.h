#pragma once

namespace engine {
class Types;
}

namespace client {

/// Adds the inspector of the running game, and what belongs to it.
void RegisterInspector(engine::Types& types);

}  // namespace client
