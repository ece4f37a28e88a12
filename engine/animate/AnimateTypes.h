#pragma once

namespace engine {

class Types;

/// What moves nodes and may stand in templates.
void RegisterAnimateTypes(Types& types);

}  // namespace engine
