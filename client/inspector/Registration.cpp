#include "client/inspector/Registration.h"

#include "client/inspector/RuntimeHierarchy.h"

namespace client {

void RegisterInspector(engine::Types& types) {
    types.Add<RuntimeHierarchy>("RuntimeHierarchy");
}

}  // namespace client
