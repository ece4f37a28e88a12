#pragma once

namespace engine {
class Types;
}

namespace client {

/// What this folder adds to templates and scripts.
void RegisterLists(engine::Types& types);

}  // namespace client
