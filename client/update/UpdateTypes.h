/*
 * Declares a registration function, with the engine's registry only forward-declared.
 */
#pragma once

namespace engine {
class Types;
}

namespace client {

void RegisterUpdateTypes(engine::Types& types);

}  // namespace client
