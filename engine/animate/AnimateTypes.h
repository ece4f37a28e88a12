#pragma once

namespace engine {

class AssetKinds;
class Types;

/// Adds components that move nodes, and the base of the behaviours of animators' states.
void RegisterAnimateTypes(Types& types);
/// Controllers of animators.
void RegisterAnimateAssets(AssetKinds& kinds);

}  // namespace engine
