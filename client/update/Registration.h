#pragma once

namespace engine {
class Types;
}

namespace client {

/// The components of this folder, for templates.
void RegisterUpdate(engine::Types& types);

}  // namespace client
