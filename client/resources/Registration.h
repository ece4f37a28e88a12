#pragma once

namespace engine {
class Types;
}

namespace client {

/// The components and assets of this folder, for templates.
void RegisterResources(engine::Types& types);

}  // namespace client
