#pragma once

namespace engine {
class Types;
}

namespace client {

/// The camera stack, the volume components and whatever else templates and profiles may name.
void RegisterRender(engine::Types& types);

}  // namespace client
