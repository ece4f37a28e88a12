#pragma once

namespace engine {
class Types;
}

namespace client {

/// Makes the components of this folder known to templates.
void RegisterWorldMap(engine::Types& types);

}  // namespace client
