#pragma once

namespace engine {

class AssetKinds;
class Types;

/// What moves nodes and may stand in templates, and the base of what animators' states do.
void RegisterAnimateTypes(Types& types);
/// Controllers of animators.
void RegisterAnimateAssets(AssetKinds& kinds);

}  // namespace engine
