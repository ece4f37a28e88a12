#pragma once

#include <optional>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace client {

/// Bends a flat map away all around a place, and tells the shaders of its ground how.
class BendControllerRadial : public engine::Component {
public:
    engine::Ref<engine::Node> m_curveOrigin;
    /// Towards it the waves of the horizon begin.
    engine::Ref<engine::Node> m_referenceDirection;
    /// Distances are divided by x and z.
    glm::vec3 m_scale{1};
    float m_curvature = 0;
    /// So far around the middle the map is flat.
    float m_flatMargin = 0;
    bool m_horizonWaves = false;
    float m_horizonWaveFrequency = 0;

    /// How high a place of the ground lies; empty while nothing can be bent.
    std::optional<float> HeightAt(glm::vec2 place) const;

protected:
    void OnLate() override;

private:
    static glm::vec2 OnGround(engine::Ref<engine::Node> node);

    BOOST_DESCRIBE_CLASS(BendControllerRadial, (Component),
                         (m_curveOrigin, m_referenceDirection, m_scale, m_curvature, m_flatMargin, m_horizonWaves,
                          m_horizonWaveFrequency),
                         (), ())
};

}  // namespace client
