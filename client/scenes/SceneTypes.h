#pragma once

namespace engine {
class Types;
}

namespace client {

void RegisterSceneTypes(engine::Types& types);
/// Gives the scripts their table.
void ConnectScenes();

}  // namespace client
