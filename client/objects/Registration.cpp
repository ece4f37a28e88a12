#include "client/objects/Registration.h"

#include "client/objects/AnimatorIK.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace client {

void RegisterObjects(engine::Types& types) {
    types.Add<AnimatorIK>("AnimatorIK");
}

}  // namespace client
