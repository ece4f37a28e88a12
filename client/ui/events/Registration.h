#pragma once

namespace engine {
class Types;
}

namespace client {

/// The forwarders for templates, and what scripts can bind of them.
void RegisterEvents(engine::Types& types);

}  // namespace client
