#pragma once

namespace engine {
class Types;
}

namespace client {

/// Everything of this folder that templates may name, with its bound properties.
void RegisterWidgets(engine::Types& types);

}  // namespace client
