#pragma once

namespace engine {
class Types;
}

namespace client {

/// What this folder adds to templates and scripts. From then on it knows the controls of all windows.
void RegisterGuide(engine::Types& types);

}  // namespace client
