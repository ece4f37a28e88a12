#pragma once

namespace engine {
class Types;
}

namespace client {

/// Makes the components of this folder known to templates, and gives each object its player of fights.
void RegisterFight(engine::Types& types);

}  // namespace client
