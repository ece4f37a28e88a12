#pragma once

namespace engine {

class Types;

void RegisterCinemaTypes(Types& types);

}  // namespace engine
