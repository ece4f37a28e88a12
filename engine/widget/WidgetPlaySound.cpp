/*
 * Passes a sound id on to the application's hook, and stays silent when none is set.
 */
#include "engine/widget/WidgetPlaySound.h"

#include "engine/widget/WidgetHooks.h"

namespace engine {

void WidgetPlaySound::PlaySoundById(int soundId) {
    if (const auto& play = WidgetHooks::Current().playSound) play(soundId);
}

}  // namespace engine
