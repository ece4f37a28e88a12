#pragma once

namespace engine {
class Types;
}

namespace client {

/// What templates of characters name, and what scripts do with these.
void RegisterObjects(engine::Types& types);

}  // namespace client
