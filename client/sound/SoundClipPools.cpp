/*
 * Loads a clip for each play and keeps it under the tag of that play. GetSoundClip checks what
 * arrives with Playable, stores it and hands it to the callback; ForceRemoveClipByTag takes it out
 * again and unloads its path. Loads and unloads have to balance, since two plays of one path hold
 * it separately.
 */
#include "client/sound/SoundClipPools.h"

#include <algorithm>

#include "client/core/Logger.h"
#include "client/resources/MBundleManager.h"
#include "client/tables/Records.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Log.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

/// Null, after one log line, for what cannot be played.
std::shared_ptr<engine::AudioClip> Playable(const std::shared_ptr<engine::Asset>& asset, const std::string& path) {
    if (!asset) {
        engine::LogError("soundClip load clip error   fullsoundName = " + path);
        return nullptr;
    }
    const auto clip = std::dynamic_pointer_cast<engine::AudioClip>(asset);
    if (!clip) Logger::Debug("sound clip {0} is null", path);
    // A null clip leaves here as well; only one that has failed goes on to the error.
    if (!clip || !clip->HasFailed()) return clip;
    Logger::Error("Cann't decompress the sound resource {0}", path);
    return nullptr;
}

}  // namespace

void SoundClipPools::GetSoundClip(const std::shared_ptr<const SoundRecord>& sound, std::uint32_t tag,
                                  GetSoundClipDelegate callback) {
    if (sound->Id < 0) return;
    if (sound->FullPathName.empty()) return callback(nullptr);
    MBundleManager::Instace->LoadAsync(
        sound->FullPathName, [pool = std::weak_ptr(m_SoundClipMap), sound, tag,
                              callback = std::move(callback)](const std::shared_ptr<engine::Asset>& asset) {
            // The lock keeps the map alive until the callback has returned.
            const auto clips = pool.lock();
            if (!clips) return;
            const auto clip = Playable(asset, sound->FullPathName);
            if (!clip) {
                // This clip never enters the map, so no later removal by tag could give it back.
                MBundleManager::Instace->Unload(sound->FullPathName);
                return callback(nullptr);
            }
            const auto entry = std::make_shared<const SoundClip>(SoundClip{clip, sound, tag, engine::Time().Real()});
            // Stored before the callback, which can therefore already remove it by tag. An entry
            // with the same tag would stay in place, so tags must be unique.
            clips->emplace(tag, entry);
            callback(entry);
        });
}

void SoundClipPools::ForceRemoveClipByTag(std::uint32_t tag) {
    const auto entry = m_SoundClipMap->extract(tag);
    if (entry) MBundleManager::Instace->Unload(entry.mapped()->TbSound->FullPathName);
}

void SoundClipPools::RemoveLastUnUsedClip() {
    // Of arrival times 12.5, 9.0 and 30.1 the entry with 9.0 goes. An empty map gives end().
    const auto first =
        std::ranges::min_element(*m_SoundClipMap, {}, [](const auto& entry) { return entry.second->m_LastActiveTime; });
    if (first == m_SoundClipMap->end()) return;
    Logger::Debug("RemoveLastUnUsedClip( {0} )", first->first);
    m_SoundClipMap->erase(first);
}

}  // namespace client
