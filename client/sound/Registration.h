#pragma once

namespace engine {
class Types;
}

namespace client {

/// The components of this folder, for templates; what scripts and windows call to play sounds.
void RegisterSound(engine::Types& types);

}  // namespace client
