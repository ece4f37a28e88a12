#pragma once

namespace engine {
class Types;
}

namespace client {

/// Makes the components of this folder known to templates, and gives scene objects their head boards.
void RegisterBoards(engine::Types& types);

}  // namespace client
