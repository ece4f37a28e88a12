#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "client/render/EffectParts.h"
#include "client/resources/LoadTicket.h"
#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
}

namespace client {

struct EffectRecord;

/// Finds a mount point, a row of the table "AttachPoint", on whoever carries an effect; null when there is none.
using GetMountDelegate = std::function<engine::Ref<engine::Node>(int mountId)>;

/// A visual effect in the world, from a row of the table "Effect". It waits, plays, lingers and goes; what it shows may
/// arrive at any time, or not at all. The EffectManager makes it and runs its steps.
class Effect : public std::enable_shared_from_this<Effect> {
public:
    static constexpr std::uint64_t INVALID_ID = 0;

    /// GUID stays invalid without a row for `effectId`. A speed that is not above 0, or not finite, counts as 1.
    Effect(int effectId, GetMountDelegate getMount, glm::vec3 dir, std::optional<glm::vec3> pos, float speed,
           float scale);
    Effect(const Effect&) = delete;
    Effect& operator=(const Effect&) = delete;

    static std::uint64_t GenerateNextId() { return ++idx; }

    /// Starts it, or starts it anew.
    void Reset();
    /// Holds everything still and out of sight.
    void Stop();
    /// Ends the effect at once, or after it has lingered; what has not arrived yet does not linger.
    void Destroy(bool immediateStop);

    void ChangePostion(glm::vec3 pos);
    /// Turns it towards another node; it must have arrived.
    void ChangeEffectOrientation(engine::Ref<engine::Node> target);
    /// Stretches the shapes from which its particles come, or the systems that have none; it must have arrived.
    void ChangeEffectScale(float scale, bool needShape);
    /// Moves an effect that follows its mount point to that of somebody else.
    void ChangeParent(GetMountDelegate getMount);
    void SetEffectVisible(bool isShow);

    /// Whether a place or a size can be one; logs it when not.
    static bool IsUsable(glm::vec3 value);
    /// The lowest level of the effects' quality, 1 to 3, at which a node shows, by its layer. A node that only its tag
    /// tells gets the layer of that.
    static int LayerToQuality(engine::Node& obj);

    std::uint64_t GUID = INVALID_ID;
    /// False once it is destroyed; then the manager forgets it.
    bool Enable = false;
    // The rest of each time, in seconds. A step ends when its time has fallen below 0.
    float Delay = 0;
    float Duration = 0;
    float DelayDestroyTime = 0;
    /// The present step: Wait, Run, DelayDestroy, or none.
    void (Effect::*Update)() = nullptr;

    void Wait();
    void Run();
    void DelayDestroy();

    /// The instance of the template, once loaded. May go at any time, with its carrier.
    engine::Ref<engine::Node> mGameObject;

private:
    void Show(const std::shared_ptr<engine::Asset>& asset, float scale);
    void Place(float scale);

    static inline std::uint64_t idx = 0;

    std::shared_ptr<const EffectRecord> mRecord;
    GetMountDelegate GetMount;
    /// The direction of an effect without a carrier.
    glm::vec3 mDirection;
    /// Its place in the world; without one, the row says where it is in its parent.
    std::optional<glm::vec3> mPosition;
    float mSpeed;
    engine::Ref<engine::Node> mparent;
    EffectParts mParts;
    LoadTicket mLoad;
};

}  // namespace client
