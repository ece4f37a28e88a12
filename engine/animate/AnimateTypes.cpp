/*
 * Makes the animation components and the animator controller asset known to the engine's
 * registries.
 */
#include "engine/animate/AnimateTypes.h"

#include "engine/animate/Animator.h"
#include "engine/animate/ClipPlayer.h"
#include "engine/animate/NodeTween.h"
#include "engine/asset/AssetKinds.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace engine {

void RegisterAnimateTypes(Types& types) {
    types.Add<ClipPlayer>();
    types.Add<NodeTweens>();
    types.Add<StateBehaviour>();
    types.Add<Animator>();
    types.Add<LookAtComponent>();
}

// A file ending in .controller is read as JSON and goes, with its name and the asset source, to
// AnimatorController::Read.
void RegisterAnimateAssets(AssetKinds& kinds) {
    kinds.Add(typeid(AnimatorController), {".controller"},
              JsonReader([](const auto& json, const std::string& name, const AssetSource& assets) {
                  return AnimatorController::Read(*json, name, assets);
              }));
}

}  // namespace engine
