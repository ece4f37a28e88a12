/*
 * Computes how far the ground sinks with its distance from a middle, and gives the shaders the
 * same values. HeightAt answers for a single place, OnLate fills the global properties; a change
 * to the inputs of one has to be made in the other.
 */
#include "client/world/BendControllerRadial.h"

#include <cmath>

#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Properties.h"

namespace client {
namespace {

constexpr float CurvatureUnit = -0.00001f;

}  // namespace

// Without a node the origin of the world is taken.
glm::vec2 BendControllerRadial::OnGround(engine::Ref<engine::Node> node) {
    return node ? glm::vec2(node->Position().x, node->Position().z) : glm::vec2(0);
}

std::optional<float> BendControllerRadial::HeightAt(glm::vec2 place) const {
    if (m_scale.x == 0 || m_scale.z == 0) return std::nullopt;
    const glm::vec2 way = (place - OnGround(m_curveOrigin)) / glm::vec2(m_scale.x, m_scale.z);
    const float distance = glm::length(way);
    float wave = 1;
    if (m_horizonWaves) {
        const glm::vec2 ahead = OnGround(m_referenceDirection);
        const float turn = glm::dot(engine::Normalized(engine::Lerp(ahead, way, distance)), ahead);
        // The limit keeps acos from giving NaN, since ahead need not have length 1. In the
        // reference direction the wave is 1; a quarter turn from it with frequency 2 gives
        // cos(180°) = -1, and the ground rises instead.
        wave = std::cos(std::acos(std::clamp(turn, -1.0f, 1.0f)) * m_horizonWaveFrequency);
    }
    const float bent = std::max(0.0f, distance - m_flatMargin);
    // Curvature 10, margin 5 and distance 25 give 20 * 20 * 10 * -0.00001 = -0.04.
    return wave * bent * bent * m_curvature * CurvatureUnit;
}

void BendControllerRadial::OnLate() {
    static const engine::PropertyId origin("_BendOrigin"), scale("_BendScale"), shape("_BendShape");
    const glm::vec2 middle = OnGround(m_curveOrigin), ahead = OnGround(m_referenceDirection);
    engine::PropertySet& shared = engine::GlobalProperties();
    shared.SetVector(origin, {middle, ahead});
    const bool canBend = m_scale.x != 0 && m_scale.z != 0;
    // A zero scale goes out as 1 with curvature 0, which leaves the ground flat.
    shared.SetVector(scale, canBend ? glm::vec4(m_scale.x, m_scale.z, 0, 0) : glm::vec4(1, 1, 0, 0));
    shared.SetVector(shape,
                     {canBend ? m_curvature * CurvatureUnit : 0, m_flatMargin, m_horizonWaves, m_horizonWaveFrequency});
}

}  // namespace client
