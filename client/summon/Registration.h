#pragma once

namespace engine {
class Types;
}

namespace client {

/// Makes the components of this folder known to templates.
void RegisterSummon(engine::Types& types);

}  // namespace client
