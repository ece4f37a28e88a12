#pragma once

namespace engine {
class Types;
}

namespace client {

/// Components for templates, functions for scripts, and what scripts can bind.
void RegisterBindings(engine::Types& types);

}  // namespace client
