#pragma once

namespace engine {

class Types;

/// Everything of this folder that templates may name.
void RegisterWidgetTypes(Types& types);

}  // namespace engine
