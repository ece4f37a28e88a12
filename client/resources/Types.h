#pragma once

namespace engine {
class Types;
}

namespace client {

void RegisterResourceTypes(engine::Types& types);

}  // namespace client
