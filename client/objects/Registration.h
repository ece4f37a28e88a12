#pragma once

namespace engine {
class Types;
}

namespace client {

/// Adds the components of character templates and their script functions.
void RegisterObjects(engine::Types& types);

}  // namespace client
