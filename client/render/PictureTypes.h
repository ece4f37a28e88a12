#pragma once

namespace engine {
class Types;
}

namespace client {

/// The camera stack, the volume components and whatever else templates and profiles may name.
void RegisterPictureTypes(engine::Types& types);

}  // namespace client
