/*
 * Emits small pictures, moves them and turns them into one mesh of quads. OnLate drives each
 * frame: Advance walks the time in short steps, ages and moves the particles and lets EmitDuring
 * add new ones, then UpdateBounds measures them and marks the mesh stale. GetReady rebuilds the
 * mesh from that mark, so repeated calls in between cost nothing. The state decides what runs:
 * Playing emits and moves, Stopping just moves, and Stopped and Paused stand still. Particles stay
 * in the node's space or the world's, as inWorldSpace says, and reach the world's in the bounds
 * and the mesh.
 */
#include "engine/render/ParticleSystem.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Numbers.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

/// Longer stretches are walked in steps of this, so that a prewarmed system looks like one that ran.
constexpr float LongestStep = 1 / 30.0f;
/// Longer runs look the same, and the durations of endless effects are very long.
constexpr float LongestStretch = 600;
/// More would hold up every frame.
constexpr int MostParticles = 100'000;

// With 4 of 5 seconds remaining the age is 0.2. A lifetime of zero counts as fully aged, which
// avoids a division by zero.
float AgeOf(const Particle& particle) {
    return particle.startLifetime > 0 ? Clamp01(1 - particle.remainingLifetime / particle.startLifetime) : 1;
}

}  // namespace

// The actions call back with false, so a system found here does not walk its own children again.
// This system is skipped because its caller has already handled it.
template <class Action>
void ParticleSystem::ForChildren(bool withChildren, const Action& action) {
    if (!withChildren) return;
    for (const Ref<ParticleSystem> system : GetNode().GetAllBelow<ParticleSystem>(Search::All))
        if (system.Get() != this) action(*system);
}

// A paused system keeps its clock and goes on. One that is Stopping restarts its clock and random
// numbers, but Restart leaves the old particles in place.
void ParticleSystem::Play(bool withChildren) {
    if (mState == State::Stopped || mState == State::Stopping) Restart();
    mState = State::Playing;
    ForChildren(withChildren, [](ParticleSystem& system) { system.Play(false); });
}

// A stopped system stays stopped, so that a later Play still restarts it.
void ParticleSystem::Pause(bool withChildren) {
    if (IsPlaying()) mState = State::Paused;
    ForChildren(withChildren, [](ParticleSystem& system) { system.Pause(false); });
}

// With living particles the state is Stopping, and Advance turns it into Stopped once the last one
// is gone.
void ParticleSystem::Stop(bool withChildren) {
    mState = mParticles.empty() ? State::Stopped : State::Stopping;
    ForChildren(withChildren, [](ParticleSystem& system) { system.Stop(false); });
}

// Dropping mAhead also cancels a prewarm that has not run yet. The state stays as it is, so a
// playing system goes on emitting.
void ParticleSystem::Clear(bool withChildren) {
    mParticles.clear();
    mAhead = 0;
    UpdateBounds();
    ForChildren(withChildren, [](ParticleSystem& system) { system.Clear(false); });
}

void ParticleSystem::Simulate(float seconds, bool withChildren, bool restart) {
    if (restart) {
        mParticles.clear();
        Restart();
    }
    // Advance emits in this state alone. Pausing afterwards overrides whatever state the run ended
    // in, so OnLate leaves the result alone.
    mState = State::Playing;
    Advance(seconds);
    mState = State::Paused;
    ForChildren(withChildren, [&](ParticleSystem& system) { system.Simulate(seconds, false, restart); });
}

void ParticleSystem::OnEnable() {
    Renderer::OnEnable();
    if (playOnEnable) Play(false);
}

void ParticleSystem::OnDisable() {
    Renderer::OnDisable();
    // Stopped, not paused, so that playing after the next enabling begins anew.
    mState = State::Stopped;
    Clear(false);
}

void ParticleSystem::OnLate() {
    if (mState == State::Playing || mState == State::Stopping) Advance(Time().delta * simulationSpeed);
    // Also while paused: the node may have moved, or the particles may have been changed through
    // Particles().
    UpdateBounds();
}

void ParticleSystem::Restart() {
    // The same seed each time makes a system repeat its random sequence after every restart.
    mRandom.seed(Id());
    // Time below zero is the delay; EmitDuring emits nothing until it has passed.
    mTime = -startDelay;
    mOwed = 0;
    // Not at once: whoever makes it places it after that.
    mAhead = prewarm && loop ? duration : 0;
}

// A stretch of 0.05 s becomes one step of 1/30 s and one of 1/60 s. The prewarm time is taken out
// of mAhead here, so it is run through once.
void ParticleSystem::Advance(float seconds) {
    seconds = std::min(seconds + std::exchange(mAhead, 0.0f), LongestStretch);
    while (seconds > 0) {
        const float step = std::min(seconds, LongestStep);
        seconds -= step;
        for (Particle& particle : mParticles) {
            particle.remainingLifetime -= step;
            // Velocity changes before position, so the new speed already counts in this step.
            // Without inWorldSpace, down is the node's own -y.
            particle.velocity.y -= gravity * step;
            particle.position += particle.velocity * step;
        }
        // The dead go before the emitting, which makes room for new particles under the limit. The
        // state is asked in each step, as EmitDuring may end the emitting halfway through a
        // stretch.
        std::erase_if(mParticles, [](const Particle& particle) { return particle.remainingLifetime <= 0; });
        if (mState == State::Playing) EmitDuring(step);
    }
    if (mState == State::Stopping && mParticles.empty()) mState = State::Stopped;
}

void ParticleSystem::EmitDuring(float seconds) {
    const float before = std::exchange(mTime, mTime + seconds);
    if (mTime <= 0) return;
    // The clock crosses zero at the start, and a loop sets it back to exactly zero, so each round
    // gets its burst.
    if (before <= 0) Emit(burst);
    // Only time after the delay counts: a step of 0.03 s from -0.01 pays for 0.02 s. At a rate of
    // 10, a step of 1/30 s owes a third of a particle, and the fraction is carried over until it
    // makes a whole one.
    mOwed += rate * std::min(seconds, mTime);
    const float whole = std::floor(mOwed);
    mOwed -= whole;
    Emit(ToInt32(whole));
    if (mTime < duration) return;
    if (loop)
        mTime = 0;
    else
        mState = State::Stopping;
}

void ParticleSystem::Emit(int count) {
    // With 990 alive and a limit of 1000, a request for 30 yields 10; the other 20 are dropped,
    // not owed. When the limit was lowered below the living number, the count is negative and the
    // loop does not run.
    count = std::min(count, std::min(maxParticles, MostParticles) - ParticleCount());
    for (int i = 0; i < count; ++i) mParticles.push_back(NewParticle());
}

float ParticleSystem::Between(glm::vec2 range) {
    return std::uniform_real_distribution<float>(0, 1)(mRandom) * (range.y - range.x) + range.x;
}

// An even height z together with an even turn spreads directions evenly over the sphere. For z =
// 0.6 the flat part is 0.8, which keeps the length at 1.
glm::vec3 ParticleSystem::RandomDirection() {
    const float z = Between({-1, 1});
    const float turn = glm::radians(Between({0, 360}));
    const float flat = std::sqrt(std::max(1 - z * z, 0.0f));
    return {std::cos(turn) * flat, std::sin(turn) * flat, z};
}

Particle ParticleSystem::NewParticle() {
    glm::vec3 place(0), direction(0, 0, 1);
    const EmitterKind kind = shape.enabled ? shape.kind : EmitterKind::Point;
    switch (kind) {
        case EmitterKind::Point:
            break;
        case EmitterKind::Sphere:
            direction = RandomDirection();
            // The cube root fills the volume evenly; without it particles would crowd at the
            // centre.
            place = direction * shape.radius * std::cbrt(Between({0, 1}));
            break;
        case EmitterKind::Box:
            place = {Between({-0.5f, 0.5f}), Between({-0.5f, 0.5f}), Between({-0.5f, 0.5f})};
            break;
        case EmitterKind::Circle:
        case EmitterKind::Cone:
        case EmitterKind::ConeVolume: {
            const float turn = glm::radians(Between({0, 360}));
            // The square root fills the disc evenly: a draw of 0.25 lands at half the radius.
            const float out = std::sqrt(Between({0, 1}));
            const glm::vec3 side(std::cos(turn), std::sin(turn), 0);
            place = side * out * shape.radius;
            // A circle sends particles straight outwards. In a cone the tilt grows from the axis
            // to the rim: with an angle of 25, halfway out gives 12.5 degrees.
            const float tilt = kind == EmitterKind::Circle ? glm::radians(90.0f) : glm::radians(shape.angle) * out;
            direction = side * std::sin(tilt) + glm::vec3(0, 0, std::cos(tilt));
            if (kind == EmitterKind::ConeVolume) place += direction * Between({0, shape.length});
            break;
        }
    }
    if (shape.enabled) {
        const glm::quat turn = FromEuler(shape.rotation);
        // Scale, then turn, then shift. The direction is only turned, so the shape's scale does
        // not alter the speed.
        place = turn * (place * shape.scale) + shape.position;
        direction = turn * direction;
    }
    // Scale() is 1 in this mode, so ToWorld does not apply the node's scale a second time.
    if (scaling == ParticleScaling::Shape) place *= GetNode().Scale();
    Particle particle;
    // In the world's space the node's place and turn are applied once, at birth, and later
    // movement of the node leaves the particle behind.
    particle.position = inWorldSpace ? ToWorld(place) : place;
    particle.velocity = (inWorldSpace ? GetNode().Rotation() * direction : direction) * Between(startSpeed);
    particle.startLifetime = particle.remainingLifetime = Between(startLifetime);
    particle.startSize = Between(startSize);
    particle.startColor = startColor;
    particle.rotation = Between(startRotation);
    return particle;
}

float ParticleSystem::SizeOf(const Particle& particle) const {
    return particle.startSize * (sizeOverLifetime.Keys().empty() ? 1 : sizeOverLifetime.At(AgeOf(particle)));
}

glm::vec3 ParticleSystem::Scale() const {
    switch (scaling) {
        case ParticleScaling::Hierarchy:
            return GetNode().Scale();
        case ParticleScaling::Local:
            return GetNode().LocalScale();
        case ParticleScaling::Shape:
            break;
    }
    return glm::vec3(1);
}

// Outside of Hierarchy the scale comes from Scale() instead of the whole chain of nodes.
glm::vec3 ParticleSystem::ToWorld(glm::vec3 position) const {
    if (scaling == ParticleScaling::Hierarchy) return GetNode().ToWorld(position);
    return GetNode().Position() + GetNode().Rotation() * (position * Scale());
}

const glm::mat4& ParticleSystem::MeshToWorld() const {
    // Each particle may have a place in the world.
    static const glm::mat4 identity(1);
    return identity;
}

void ParticleSystem::UpdateBounds() {
    mIsStale = true;
    mBounds = Bounds();
    float size = 0, speed = 0;
    for (const Particle& particle : mParticles) {
        mBounds.Add(inWorldSpace ? particle.position : ToWorld(particle.position));
        size = std::max(size, SizeOf(particle));
        if (stretched) speed = std::max(speed, glm::length(particle.velocity));
    }
    // Empty bounds must stay empty, so no margin is added to them.
    if (mBounds.IsEmpty()) return;
    const glm::vec3 scale = glm::abs(Scale());
    const float length = stretched ? std::max(lengthScale, 1.0f) : 1;
    // Half the diagonal of the largest picture.
    const float reach = size * 0.71f * std::max(sizeOfAxes.x, sizeOfAxes.y) * length + speed * velocityScale / 2;
    const glm::vec3 margin(reach * std::max({scale.x, scale.y, scale.z}));
    mBounds = {mBounds.min - margin, mBounds.max + margin};
}

void ParticleSystem::GetReady() {
    if (!std::exchange(mIsStale, false)) return;
    const glm::vec3 scale = Scale();
    const bool hasColors = !colorOverLifetime.colors.empty() || !colorOverLifetime.alphas.empty();
    MeshData& data = mMesh.Edit();
    data.positions.clear();
    data.uvs.clear();
    data.colors.clear();
    data.offsets.clear();
    for (const Particle& particle : mParticles) {
        glm::vec2 half = SizeOf(particle) / 2 * sizeOfAxes * glm::vec2(scale);
        glm::vec3 way(0);
        float turn = glm::radians(particle.rotation);
        if (stretched) {
            way = inWorldSpace ? particle.velocity : GetNode().Rotation() * particle.velocity;
            turn = 0;
            // Half a length of 0.5 with lengthScale 2, speed 5, velocityScale 0.1 and scale 1
            // becomes 1 + 0.25 = 1.25.
            half.y = half.y * lengthScale + glm::length(way) * scale.y * velocityScale / 2;
        }
        const glm::vec2 x = glm::vec2(std::cos(turn), std::sin(turn)) * half.x;
        const glm::vec2 y = glm::vec2(-std::sin(turn), std::cos(turn)) * half.y;
        // All four corners share the particle's centre and differ by their offsets. Offsets and
        // uvs must list the corners in the same order, and each list needs four entries a particle
        // for IndexQuads.
        data.positions.insert(data.positions.end(), 4, inWorldSpace ? particle.position : ToWorld(particle.position));
        data.offsets.insert(data.offsets.end(), {{-x - y, way}, {-x + y, way}, {x + y, way}, {x - y, way}});
        data.uvs.insert(data.uvs.end(), {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
        const Color color =
            hasColors ? particle.startColor * colorOverLifetime.At(AgeOf(particle)) : particle.startColor;
        data.colors.insert(data.colors.end(), 4, ByteColor(color));
    }
    data.IndexQuads();
}

}  // namespace engine
