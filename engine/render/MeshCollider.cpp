/*
 * Gives the mesh's local box, moved by the node's world matrix, as collider bounds.
 */
#include "engine/render/MeshCollider.h"

#include "engine/object/Node.h"
#include "engine/render/Mesh.h"

namespace engine {

Bounds MeshCollider::WorldBounds() const {
    return mesh ? mesh->LocalBounds().Transformed(GetNode().WorldMatrix()) : Bounds();
}

}  // namespace engine
