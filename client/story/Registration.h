#pragma once

namespace engine {
class Types;
}

namespace client {

/// Components for templates, and functions for scripts.
void RegisterStory(engine::Types& types);

}  // namespace client
