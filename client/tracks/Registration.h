#pragma once

namespace engine {
class Types;
}

namespace client {

/// Makes the components of this folder known to templates.
void RegisterTracks(engine::Types& types);

}  // namespace client
