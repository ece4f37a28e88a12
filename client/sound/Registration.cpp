/*
 * Makes the sound components known to the engine and both function tables known to LuaBinder, and
 * passes the sounds that widgets ask for to SoundManager.
 */
#include "client/sound/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/sound/AsrManager.h"
#include "client/sound/ScriptFunctions.h"
#include "client/sound/SoundManager.h"
#include "client/sound/SoundPanel.h"
#include "engine/audio/AudioSource.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetHooks.h"

namespace client {

void RegisterSound(engine::Types& types) {
    types.Add<SoundManager>();
    types.Add<AsrManager>();
    types.Add<SoundPanel>();
    LuaBinder::Provide(soundfunction);
    LuaBinder::Provide(SoundFunctions);

    // Instance is looked up at each call, so widgets stay silent without a SoundManager.
    engine::WidgetHooks::Current().playSound = [](int id) {
        if (SoundManager::Instance) SoundManager::Instance->PlaySound(id);
    };
}

}  // namespace client
