#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "client/core/IManager.h"
#include "client/core/Singleton.h"
#include "client/render/Effect.h"

namespace engine {
class Curve;
}

namespace client {

class CameraShake;

/// All effects of the world, by their ids:
///
///     const auto id = EffectManager::Instance().CreateEffect(7, {}, {0, 0, 0}, place, 1, 1);
///     EffectManager::Instance().DestroyEffect(id, false);
///
/// What has ended goes by itself, and its id in the frame after that.
class EffectManager : public Singleton<EffectManager>, public IManager {
public:
    /// Without a mount point, the effect stands in the world: at `pos` or where its row says, looking along `dir`.
    /// Gives Effect::INVALID_ID when there is no such row, or a number is not finite.
    std::uint64_t CreateEffect(int effectId, GetMountDelegate getMount, glm::vec3 dir, std::optional<glm::vec3> pos,
                               float speed, float scale);
    /// Ends an effect, at once or after it has lingered. False for an unknown id.
    bool DestroyEffect(std::uint64_t id, bool Immediate);
    /// Null for an unknown id.
    std::shared_ptr<Effect> TryGet(std::uint64_t id) const;
    bool Contains(std::uint64_t id) const { return mDict.contains(id); }

    // The next two log an unknown id.

    /// Turns the effect towards a mount point, which the caller has found.
    void SetEffectOrientation(std::uint64_t effectDicId, engine::Ref<engine::Node> target);
    void SetEffectScale(std::uint64_t effectDicId, float scale, bool needShape);

    /// Ignores an unknown id.
    void SetAllCellEffectVisible(std::uint64_t guid, bool isShow);

    /// `shakeType` says what shakes: 0 up and down, 1 sideways, 2 about the line of sight, 3 the field of view.
    void ShakeCamera(CameraShake& shake, bool vLoseState, int vRangeType, const engine::Curve& vAnimationCurve,
                     float vAllTime, int shakeType, int numberOfShakes, float distance, std::function<void()> callback);
    /// Reset by whoever hears that the shake is over.
    bool IsCameraShaking = false;

    void StopAllEffect();

    void Init() override {}
    void Reset() override { StopAllEffect(); }
    void Tick(float) override;
    /// Effects that still play would stay in the picture for ever.
    void Destroy() override { StopAllEffect(); }

private:
    std::map<std::uint64_t, std::shared_ptr<Effect>> mDict;
    /// The effects of the present frame; their steps may create others.
    std::vector<std::shared_ptr<Effect>> mTicked;
};

}  // namespace client
