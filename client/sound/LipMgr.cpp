/*
 * Plays recorded mouth shapes on an animator for the length of a spoken line. PlayLip loads the
 * sequence, Begin finds the layers and sets the time span, and UpdateLip applies the frame that is
 * due until the span ends or the animator is gone. StopLip then clears the state.
 */
#include "client/sound/LipMgr.h"

#include "client/core/LipSyncSequence.h"
#include "client/core/Logger.h"
#include "engine/animate/Animator.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"

namespace client {

void LipMgr::PlayLip(const std::string& path, engine::Ref<engine::Animator> animator, float duration) {
    // Written this way, the test also turns away a duration that is NaN.
    if (path.empty() || !animator || !(duration > 0)) return;
    Shape({});
    const std::string name = path + ".asset";
    mLoad = LoadTicket(name, [=, this](const std::shared_ptr<engine::Asset>& asset) {
        if (!asset) return engine::LogError("LoadLip resObj is null ; bundle:" + name);
        if (const auto sequence = std::dynamic_pointer_cast<LipSyncSequence>(asset))
            Begin(sequence, animator, duration);
    });
}

void LipMgr::Begin(std::shared_ptr<LipSyncSequence> sequence, engine::Ref<engine::Animator> animator, float duration) {
    // Comes before ObjAnimator changes: the former speaker went on during the load, and his mouth
    // would stay open.
    Shape({});
    currentSequence = std::move(sequence);
    ObjAnimator = animator;
    StartTime = engine::Time().game;
    EndTime = StartTime + duration;
    if (!animator || !animator->Controller()) return parentLayerIndexs.fill(-1);
    for (std::size_t vowel = 0; vowel < VowelList.size(); ++vowel) {
        parentLayerIndexs[vowel] = animator->LayerIndex(VowelList[vowel]);
        if (parentLayerIndexs[vowel] == -1)
            Logger::Warn("{0}找不到元音{1}状态机层", animator->GetNode().Name(), VowelList[vowel]);
    }
}

void LipMgr::UpdateLip() {
    if (!currentSequence) return;
    const double now = engine::Time().game;
    if (now >= EndTime || !ObjAnimator) return StopLip();
    // Frames count from the start of the line: begun at 10.0, the time 11.5 asks for 1.5. Without
    // a frame the last shape stays.
    if (const auto frame = currentSequence->GetFrameAtTime(static_cast<float>(now - StartTime)))
        Shape(frame->Weights());
}

void LipMgr::StopLip() {
    // Shape needs ObjAnimator, so it runs before the reset.
    Shape({});
    currentSequence = nullptr;
    ObjAnimator = nullptr;
    mLoad = {};
}

void LipMgr::Shape(const std::array<float, 5>& weights) {
    if (!ObjAnimator) return;
    for (std::size_t vowel = 0; vowel < weights.size(); ++vowel)
        ObjAnimator->SetLayerWeight(parentLayerIndexs[vowel], weights[vowel]);
}

}  // namespace client
