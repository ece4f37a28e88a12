#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <unordered_map>

namespace engine {
class AudioClip;
}

namespace client {

struct SoundRecord;

/// A play of a row of the table "Sound".
struct SoundClip {
    std::shared_ptr<engine::AudioClip> Audioclip;
    std::shared_ptr<const SoundRecord> TbSound;
    std::uint32_t mTag = 0;
    /// When it arrived, in seconds of real time.
    double m_LastActiveTime = 0;
};

/// Holds the clips of all plays by their tags. Each play loads its clip for itself, and gives it back for itself.
class SoundClipPools {
public:
    /// Gets null, after one log line, when there is nothing to play.
    using GetSoundClipDelegate = std::function<void(const std::shared_ptr<const SoundClip>& clip)>;

    /// Calls back inside the call when the clip is in memory, else in a later frame.
    void GetSoundClip(const std::shared_ptr<const SoundRecord>& sound, std::uint32_t tag,
                      GetSoundClipDelegate callback);
    /// Unknown tags do nothing.
    void ForceRemoveClipByTag(std::uint32_t tag);

    // Both leave the clips in memory.

    void ClearBGMMap() { m_SoundClipMap->clear(); }
    /// Forgets the clip that arrived first, used or not.
    void RemoveLastUnUsedClip();

private:
    using ClipMap = std::unordered_map<std::uint32_t, std::shared_ptr<const SoundClip>>;

    /// Loads that outlive the pool notice that it has gone.
    std::shared_ptr<ClipMap> m_SoundClipMap = std::make_shared<ClipMap>();
};

}  // namespace client
