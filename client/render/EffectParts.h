#pragma once

#include <vector>

#include "engine/object/Ref.h"

namespace engine {
class Animator;
class Node;
class ParticleSystem;
class TrailRenderer;
}  // namespace engine

namespace client {

class EffectDelay;

/// The moving parts of an effect's instance, hidden ones included. Each may go at any time.
struct EffectParts {
    EffectParts() = default;
    explicit EffectParts(const engine::Node& instance);

    /// Stretches the shapes from which particles come, or the systems that have none.
    void Stretch(float scale, bool needShape) const;
    void SetSpeed(float speed) const;

    std::vector<engine::Ref<engine::ParticleSystem>> mParticleSystems;
    std::vector<engine::Ref<engine::TrailRenderer>> mTrailRenderers;
    std::vector<engine::Ref<engine::Animator>> mAnimator;
    std::vector<engine::Ref<EffectDelay>> mDelays;
};

/// Calls `action` with each part that still exists.
void ForEachLiving(const auto& parts, const auto& action) {
    for (const auto& part : parts)
        if (part) action(*part);
}

}  // namespace client
