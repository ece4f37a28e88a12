#pragma once

namespace client {

/// The `SoundType` of a row of the table "Sound".
enum class SoundKind { Music, UI, Dialog, Effect, Count };

/// The kind whose volume a setting's number means: 1 music, 2 effects, 3 spoken lines, 4 the sounds of windows. `Count`
/// for other numbers.
constexpr SoundKind KindOfVolume(int setting) {
    constexpr SoundKind kinds[] = {SoundKind::Music, SoundKind::Effect, SoundKind::Dialog, SoundKind::UI};
    return setting >= 1 && setting <= 4 ? kinds[setting - 1] : SoundKind::Count;
}

}  // namespace client
