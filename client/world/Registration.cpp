#include "client/world/Registration.h"

#include "client/world/CollapseInfoEx.h"
#include "client/world/MeshPanel.h"
#include "client/world/TriangleFixEx.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace client {

void RegisterWorldMap(engine::Types& types) {
    types.Add<stCollapseEx>("stCollapseEx");
    types.Add<CollapseInfoEx>("CollapseInfoEx");
    types.Add<TriangleFixEx>("TriangleFixEx");
    types.Add<MeshPanel>("MeshPanel");
}

}  // namespace client
