#pragma once

namespace engine {
class Types;
}

namespace client {

/// Adds this folder's components and script functions.
void RegisterInput(engine::Types& types);

}  // namespace client
