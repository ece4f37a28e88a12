/*
 * Declares the function that registers the component types of the loading screen.
 */
#pragma once

namespace engine {
class Types;
}

namespace client {

void RegisterLoadingTypes(engine::Types& types);

}  // namespace client
