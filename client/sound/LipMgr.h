#pragma once

#include <array>
#include <memory>
#include <string>

#include "client/core/Singleton.h"
#include "client/resources/LoadTicket.h"
#include "engine/object/Ref.h"

namespace engine {
class Animator;
}

namespace client {

class LipSyncSequence;

/// Moves the mouth of whoever speaks, one at a time: the recorded shapes of a line are the weights of five layers of
/// the speaker's animator, named after the vowels.
class LipMgr : public Singleton<LipMgr> {
public:
    static constexpr std::array<const char*, 5> VowelList = {"a", "i", "u", "e", "o"};

    /// `path` is that of the shapes without ".asset"; the duration is in seconds. Until they are loaded, whoever spoke
    /// before goes on.
    void PlayLip(const std::string& path, engine::Ref<engine::Animator> animator, float duration);
    /// Once a frame.
    void UpdateLip();
    /// Closes the mouth; what still loads starts no more.
    void StopLip();
    /// The animator whose mouth moves, or null.
    engine::Ref<engine::Animator> Speaker() const { return ObjAnimator; }

private:
    void Begin(std::shared_ptr<LipSyncSequence> sequence, engine::Ref<engine::Animator> animator, float duration);
    /// Sets the weights of the vowels' layers, from 0 to 1.
    void Shape(const std::array<float, 5>& weights);

    LoadTicket mLoad;
    /// Null while no mouth moves.
    std::shared_ptr<LipSyncSequence> currentSequence;
    engine::Ref<engine::Animator> ObjAnimator;
    /// Layers of the vowels; -1 where the animator has none.
    std::array<int, 5> parentLayerIndexs{};
    /// In game time.
    double StartTime = 0, EndTime = 0;
};

}  // namespace client
