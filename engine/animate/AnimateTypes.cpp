#include "engine/animate/AnimateTypes.h"

#include "engine/animate/ClipPlayer.h"
#include "engine/object/Types.h"

namespace engine {

void RegisterAnimateTypes(Types& types) {
    types.Add<ClipPlayer>("ClipPlayer");
}

}  // namespace engine
