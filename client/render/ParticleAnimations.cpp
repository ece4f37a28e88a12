/*
 * Steers particle systems from outside, late in the frame: one component moves and widens the
 * shapes that particles come from along a curve, the other makes living particles circle an axis.
 */
#include "client/render/ParticleAnimations.h"

#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/ParticleSystem.h"
#include "engine/run/Clock.h"

namespace client {

void ParticleShapeCurve::OnEnable() {
    mUpdateTime = 0;
    // The list is gathered once and kept over later enablings; only the time starts anew.
    if (!mParticles.empty()) return;
    for (const auto& system : GetNode().GetAllBelow<engine::ParticleSystem>(engine::Search::All))
        if (system->shape.enabled) mParticles.push_back(system);
}

void ParticleShapeCurve::OnLate() {
    // This also keeps a durationTime of 0 from being divided by.
    if (mUpdateTime >= durationTime) return;
    const float way = engine::Clamp01(curve.At(mUpdateTime / durationTime));
    for (const auto& system : mParticles) {
        if (!system) continue;
        engine::EmitterShape& shape = system->shape;
        if (needPosition) shape.position = engine::Lerp(startPosition, endPosition, way);
        if (needScale) shape.scale = {glm::vec2(engine::Lerp(startScale, endScale, way)), shape.scale.z};
    }
    mUpdateTime += engine::Time().delta;
}

void Vortex::OnLate() {
    const auto system = GetNode().Get<engine::ParticleSystem>();
    if (!system || !system->IsPlaying() || strength == 0) return;
    const glm::vec3 axis = engine::Normalized(direction);
    // Places are measured from the node: world-space particles need its position taken off, the
    // others already count from it.
    const glm::vec3 origin = system->inWorldSpace ? GetNode().Position() : glm::vec3(0);
    for (engine::Particle& particle : system->Particles()) {
        const glm::vec3 place = particle.position - origin;
        const float distance = glm::length(place);
        // A particle right at the centre has no direction to turn in, and dividing by its distance
        // would fail.
        if (distance == 0) continue;
        glm::vec3 swirl = engine::Normalized(glm::cross(place / distance, axis)) * distance * strength;
        // The curve runs from birth to death: with 1 of 4 seconds remaining it is read at 0.75.
        if (useCurve) swirl *= vortexOverLifetime.At(1 - particle.remainingLifetime / particle.startLifetime);
        // Of the old velocity only the share along the axis stays, so the swirl does not build up
        // from frame to frame.
        particle.velocity = swirl + glm::dot(particle.velocity, axis) * axis;
    }
}

}  // namespace client
