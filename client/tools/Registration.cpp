#include "client/tools/Registration.h"

#include "client/tools/Console.h"
#include "engine/object/Types.h"

namespace client {

void RegisterTools(engine::Types& types) {
    types.Add<Console>("Halvik.Console");
}

}  // namespace client
