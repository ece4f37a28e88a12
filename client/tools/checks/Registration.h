#pragma once

namespace engine {
class Types;
}

namespace client {

/// Makes the makers' tools of this folder known to templates and inspectors.
void RegisterChecks(engine::Types& types);

}  // namespace client
