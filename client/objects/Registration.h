#pragma once

namespace engine {
class Types;
}

namespace client {

/// What templates of characters name.
void RegisterObjects(engine::Types& types);

}  // namespace client
