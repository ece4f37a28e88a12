#pragma once

namespace engine {
class Types;
}

namespace client {

/// What this folder adds to templates and scripts.
void RegisterInput(engine::Types& types);

}  // namespace client
