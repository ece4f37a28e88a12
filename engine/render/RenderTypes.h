#pragma once

namespace engine {

class AssetKinds;
class Types;

/// Cameras, renderers, volumes and what else templates may name.
void RegisterRenderTypes(Types& types);
/// Pictures, shaders, materials, models and volume profiles.
void RegisterRenderAssets(AssetKinds& kinds);

}  // namespace engine
