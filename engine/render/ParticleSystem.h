#pragma once

#include <boost/describe/enum.hpp>
#include <cstdint>
#include <random>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/render/Mesh.h"
#include "engine/render/Renderer.h"

namespace engine {

struct Particle {
    /// In the space of the system's node, or of the world when the system simulates there.
    glm::vec3 position{0};
    /// Units a second.
    glm::vec3 velocity{0};
    float remainingLifetime = 0;
    float startLifetime = 0;
    float startSize = 1;
    Color startColor;
    /// Degrees, about the line of sight.
    float rotation = 0;
};

enum class EmitterKind { Point, Sphere, Box, Circle, Cone, ConeVolume };
BOOST_DESCRIBE_ENUM(EmitterKind, Point, Sphere, Box, Circle, Cone, ConeVolume)

/// Where particles begin and which way they go. Cones open towards +z.
struct EmitterShape {
    bool enabled = true;
    EmitterKind kind = EmitterKind::Cone;
    glm::vec3 position{0};
    glm::vec3 rotation{0};
    glm::vec3 scale{1};
    float radius = 1;
    /// Half the opening of a cone, in degrees.
    float angle = 25;
    /// Of a cone volume.
    float length = 5;
    BOOST_DESCRIBE_CLASS(EmitterShape, (), (enabled, kind, position, rotation, scale, radius, angle, length), (), ())
};

/// The scale that reaches the particles: that of the node and all above it, that of the node alone, or none, so that
/// only the places where they begin are scaled.
enum class ParticleScaling { Hierarchy, Local, Shape };
BOOST_DESCRIBE_ENUM(ParticleScaling, Hierarchy, Local, Shape)

/// Many small pictures that live for a moment. Where two numbers are given, each particle gets one between them.
class ParticleSystem : public Renderer {
public:
    /// Late enough for everything that moves its node.
    static constexpr LatePlace LateOrder = LatePlace::Particles;

    /// Seconds of emitting; a looping system begins again.
    float duration = 5;
    bool loop = true;
    /// A looping system starts as if it had run for one duration.
    bool prewarm = false;
    bool playOnEnable = true;
    bool inWorldSpace = false;
    float simulationSpeed = 1;
    int maxParticles = 1000;
    float startDelay = 0;
    glm::vec2 startLifetime{5, 5};
    glm::vec2 startSpeed{5, 5};
    glm::vec2 startSize{1, 1};
    /// Width and height of the pictures, as parts of their size.
    glm::vec2 sizeOfAxes{1, 1};
    glm::vec2 startRotation{0, 0};
    Color startColor;
    /// Downwards, in units a second each second.
    float gravity = 0;
    /// Particles a second.
    float rate = 10;
    /// Particles at the start of each duration.
    int burst = 0;
    EmitterShape shape;
    ParticleScaling scaling = ParticleScaling::Hierarchy;
    /// The pictures point along their flight. They are then `lengthScale` times as long, and longer by their speed
    /// times `velocityScale`.
    bool stretched = false;
    float lengthScale = 2;
    float velocityScale = 0;
    /// Over the life of each particle, in 0..1; empty ones change nothing.
    Gradient colorOverLifetime;
    Curve sizeOverLifetime;

    // By default all of these reach the systems below the node too.

    /// Goes on after a pause. Once the emitting has ended it begins anew, also while old particles live.
    void Play(bool withChildren = true);
    void Pause(bool withChildren = true);
    /// Ends the emitting; living particles live on.
    void Stop(bool withChildren = true);
    void Clear(bool withChildren = true);
    /// Advances by that much time, on request from the beginning, and then pauses.
    void Simulate(float seconds, bool withChildren = true, bool restart = true);
    /// Emits, or has living particles.
    bool IsPlaying() const { return mState == State::Playing || (mState == State::Stopping && !mParticles.empty()); }
    bool IsPaused() const { return mState == State::Paused; }

    int ParticleCount() const { return static_cast<int>(mParticles.size()); }
    /// To read and to change.
    std::vector<Particle>& Particles() { return mParticles; }
    void Emit(int count);

    const Bounds& WorldBounds() const override { return mBounds; }
    const Mesh* ShownMesh() const override { return &mMesh; }
    const glm::mat4& MeshToWorld() const override;
    VertexForm Vertices() const override { return VertexForm::Facing; }
    void GetReady() override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnLate() override;

private:
    enum class State { Stopped, Playing, Paused, Stopping };
    template <class Action>
    void ForChildren(bool withChildren, const Action& action);
    void Restart();
    void Advance(float seconds);
    void EmitDuring(float seconds);
    Particle NewParticle();
    void UpdateBounds();
    float Between(glm::vec2 range);
    glm::vec3 RandomDirection();
    float SizeOf(const Particle& particle) const;
    /// The factor for places and sizes.
    glm::vec3 Scale() const;
    glm::vec3 ToWorld(glm::vec3 position) const;

    State mState = State::Stopped;
    float mTime = 0;
    /// The part of a particle that is due but not emitted yet.
    float mOwed = 0;
    /// The time through which a prewarmed system has yet to run.
    float mAhead = 0;
    std::vector<Particle> mParticles;
    std::minstd_rand mRandom;
    Bounds mBounds;
    Mesh mMesh;
    /// The particles have changed since the mesh was made.
    bool mIsStale = false;

    BOOST_DESCRIBE_CLASS(ParticleSystem, (Renderer),
                         (duration, loop, prewarm, playOnEnable, inWorldSpace, simulationSpeed, maxParticles,
                          startDelay, startLifetime, startSpeed, startSize, sizeOfAxes, startRotation, startColor,
                          gravity, rate, burst, shape, scaling, stretched, lengthScale, velocityScale,
                          colorOverLifetime, sizeOverLifetime),
                         (), ())
};

}  // namespace engine
