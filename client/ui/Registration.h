#pragma once

namespace engine {
class Types;
}

namespace client {

/// Components for templates, functions for scripts, and what the widgets ask of the client.
void RegisterUi(engine::Types& types);

}  // namespace client
