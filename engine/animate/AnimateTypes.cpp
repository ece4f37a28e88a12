#include "engine/animate/AnimateTypes.h"

#include "engine/animate/Animator.h"
#include "engine/animate/ClipPlayer.h"
#include "engine/animate/NodeTween.h"
#include "engine/asset/AssetKinds.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace engine {

void RegisterAnimateTypes(Types& types) {
    types.Add<ClipPlayer>("ClipPlayer");
    types.Add<NodeTweens>("NodeTweens");
    types.Add<StateBehaviour>("StateBehaviour");
    types.Add<Animator>("Animator");
    types.Add<LookAtComponent>("LookAtComponent");
}

void RegisterAnimateAssets(AssetKinds& kinds) {
    kinds.Add(typeid(AnimatorController), {".controller"},
              JsonReader([](const auto& json, const std::string& name, const AssetSource& assets) {
                  return AnimatorController::Read(*json, name, assets);
              }));
}

}  // namespace engine
