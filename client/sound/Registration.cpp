#include "client/sound/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/sound/ScriptFunctions.h"
#include "client/sound/SoundManager.h"
#include "engine/audio/AudioSource.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetHooks.h"

namespace client {

void RegisterSound(engine::Types& types) {
    types.Add<SoundManager>("SoundManager");
    LuaBinder::Provide(soundfunction);
    LuaBinder::Provide(LipFunctions);

    engine::WidgetHooks::Current().playSound = [](int id) {
        if (SoundManager::Instance) SoundManager::Instance->PlaySound(id);
    };
}

}  // namespace client
