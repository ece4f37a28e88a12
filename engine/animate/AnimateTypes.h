#pragma once

namespace engine {

class AssetKinds;
class Types;

/// Adds components that move nodes, and the base class of state behaviours.
void RegisterAnimateTypes(Types& types);
/// Adds the reader of animator controllers.
void RegisterAnimateAssets(AssetKinds& kinds);

}  // namespace engine
