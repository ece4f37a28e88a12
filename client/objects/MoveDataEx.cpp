/*
 * Flattens a wanted direction to the ground and keeps it, unless the facing is locked or the
 * change is slight.
 */
#include "client/objects/MoveDataEx.h"

#include "client/core/Extensions.h"
#include "engine/math/Space.h"

namespace client {

void MoveDataEx::SetDirection(glm::vec3 direction) {
    if (IsNoChangeFace) return;
    const glm::vec3 flat = engine::Normalized(glm::vec3(direction.x, 0, direction.z));
    if (!VectorExtension::Equal(flat, mDirection)) mDirection = flat;
}

}  // namespace client
