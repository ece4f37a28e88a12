/*
 * Adds GameStart and AutoUpdateLogic to the engine's type registry, and holds no state. A
 * component of this folder that templates use needs its line here too.
 */
#include "client/update/Registration.h"

#include "client/update/AutoUpdateLogic.h"
#include "client/update/GameStart.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetProgressBar.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"
#include "engine/widget/WidgetTweener.h"

namespace client {

void RegisterUpdate(engine::Types& types) {
    types.Add<GameStart>();
    types.Add<AutoUpdateLogic>();
}

}  // namespace client
