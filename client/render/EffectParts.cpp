/*
 * Gathers the parts of an effect's instance once, at construction, and later changes them as a
 * group. The lists hold references that do not keep a part alive, so Stretch and SetSpeed go
 * through ForEachLiving, which passes over those that are gone.
 */
#include "client/render/EffectParts.h"

#include "client/render/EffectDelay.h"
#include "engine/animate/Animator.h"
#include "engine/object/Node.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/TrailRenderer.h"

namespace client {

EffectParts::EffectParts(const engine::Node& instance)
    : mParticleSystems(instance.GetAllBelow<engine::ParticleSystem>(engine::Search::All)),
      mTrailRenderers(instance.GetAllBelow<engine::TrailRenderer>(engine::Search::All)),
      mAnimator(instance.GetAllBelow<engine::Animator>(engine::Search::All)),
      mDelays(instance.GetAllBelow<EffectDelay>(engine::Search::All)) {}

void EffectParts::Stretch(float scale, bool needShape) const {
    ForEachLiving(mParticleSystems, [=](engine::ParticleSystem& system) {
        engine::EmitterShape& shape = system.shape;
        if (!shape.enabled) {
            const glm::vec3 before = system.GetNode().LocalScale();
            // Without a shape the node itself is stretched, along x alone, whatever needShape
            // says.
            system.GetNode().SetLocalScale({scale, before.y, before.z});
        } else if (needShape) {
            const bool isCone =
                shape.kind == engine::EmitterKind::Cone || shape.kind == engine::EmitterKind::ConeVolume;
            (isCone ? shape.length : shape.scale.z) = scale;
        }
    });
}

void EffectParts::SetSpeed(float speed) const {
    ForEachLiving(mParticleSystems, [=](engine::ParticleSystem& system) { system.simulationSpeed = speed; });
    ForEachLiving(mAnimator, [=](engine::Animator& animator) { animator.speed = speed; });
}

}  // namespace client
