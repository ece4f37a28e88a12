#pragma once

namespace engine {
class Types;
}

namespace client {

/// Adds the components of this folder, and the functions by which scripts and windows play sounds.
void RegisterSound(engine::Types& types);

}  // namespace client
