#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/render/Material.h"
#include "engine/run/Operation.h"

namespace engine {

class AssetKinds;

/// A material as something will wear it.
struct Surface {
    std::shared_ptr<const Material> material;
    /// That of the renderer that wears it.
    VertexForm form = VertexForm::Plain;
    /// Keywords that it will get later, besides its own.
    std::vector<std::string> keywords = {};
};

/// Makes the programs that are missing for the first draw of these surfaces, one in each of the next frames, since each
/// takes long. Done at once when there are none.
std::shared_ptr<Operation> WarmUpLater(std::vector<Surface> surfaces);

/// Has loads do the same for the materials and templates that they bring, before they are done.
void RegisterWarmUps(AssetKinds& kinds);

}  // namespace engine
