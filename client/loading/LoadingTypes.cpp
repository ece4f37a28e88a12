/*
 * Adds the two component types of the loading screen to the registry, each under its class name;
 * the base class goes in before `LoadingLogic`.
 */
#include "client/loading/LoadingTypes.h"

#include "client/loading/LoadingLogic.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

void RegisterLoadingTypes(engine::Types& types) {
    types.Add<CharacterShowcase>("CharacterShowcase");
    types.Add<LoadingLogic>("LoadingLogic");
}

}  // namespace client
