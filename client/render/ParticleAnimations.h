#pragma once

#include <vector>

#include "engine/math/Curve.h"
#include "engine/object/Component.h"

namespace engine {
class ParticleSystem;
}

namespace client {

/// Moves and stretches the shapes from which the particle systems below it emit.
class ParticleShapeCurve : public engine::Component {
public:
    /// How far the values have come from start to end, over the share of the time.
    engine::Curve curve;
    /// Scales x and y of the shapes, and leaves z.
    bool needScale = false;
    glm::vec3 startScale{0}, endScale{0};
    bool needPosition = false;
    glm::vec3 startPosition{0}, endPosition{0};
    /// In seconds.
    float durationTime = 0;

protected:
    void OnEnable() override;
    void OnLate() override;

private:
    std::vector<engine::Ref<engine::ParticleSystem>> mParticles;
    float mUpdateTime = 0;

    BOOST_DESCRIBE_CLASS(ParticleShapeCurve, (Component),
                         (curve, needScale, startScale, endScale, needPosition, startPosition, endPosition,
                          durationTime),
                         (), ())
};

/// Swirls the particles of the system beside it about an axis through its origin.
class Vortex : public engine::Component {
public:
    glm::vec3 direction{0, 0, 1};
    float strength = 1;
    bool useCurve = false;
    /// Over the life of each particle, from 0 to 1.
    engine::Curve vortexOverLifetime;

protected:
    void OnLate() override;

private:
    BOOST_DESCRIBE_CLASS(Vortex, (Component), (direction, strength, useCurve, vortexOverLifetime), (), ())
};

}  // namespace client
