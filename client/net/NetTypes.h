/*
 * Declares the function that adds this folder's component to the engine's types.
 */
#pragma once

namespace engine {
class Types;
}

namespace client {

void RegisterNetTypes(engine::Types& types);

}  // namespace client
