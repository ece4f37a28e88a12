#pragma once

namespace engine {
class Types;
}

namespace client {

/// The components and layers of this folder, for templates.
void RegisterCore(engine::Types& types);

}  // namespace client
