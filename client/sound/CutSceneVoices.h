#pragma once

#include <cstdint>
#include <optional>

#include "engine/object/Ref.h"

namespace engine {
class Animator;
}

namespace client {

/// The services of cut-scenes that sounds need. The player of cut-scenes sets `Current`, and resets it when it goes.
class CutSceneVoices {
public:
    /// Null while nobody plays cut-scenes.
    static inline CutSceneVoices* Current = nullptr;
    virtual ~CutSceneVoices() = default;

    /// The animator that speaks for an actor's number, or null.
    virtual engine::Ref<engine::Animator> GetAnimParent(int actor) = 0;
    /// Called when other music is asked for. May switch music on again, which then starts.
    virtual void ResetSound() = 0;

    /// The line that an actor speaks, 0 for none. Whoever waits for its end sets both back.
    std::uint32_t DialogAudioTag = 0;
    /// In seconds; 0 until its clip has arrived.
    float DialogAudioTime = 0;
    /// Whether the player wants music, from when a cut-scene has switched it off until it is switched on again.
    std::optional<bool> enableBGM;
};

}  // namespace client
