#pragma once

namespace engine {
class Types;
}

namespace client {

/// Adds this folder's components and script functions. From then on it knows the controls of all windows.
void RegisterGuide(engine::Types& types);

}  // namespace client
