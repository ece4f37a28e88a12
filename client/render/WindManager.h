#pragma once

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace client {

/// The wind of a scene, in gusts. Ribbons whose bones want it swing in it.
class WindManager : public engine::Component {
public:
    /// The manager that was made last.
    static inline engine::Ref<WindManager> Instance;

    /// The wind blows along the +z of this node; null: of its own.
    engine::Ref<engine::Node> windDir;
    /// Strength of the steady part, which swells and fades.
    float windScale = 0.01f;
    /// How fast the turbulence changes, and how far it reaches on each axis.
    float windSample = 0.8f;
    glm::vec3 noiseScale{-0.1f, 0.001f, -0.03f};
    /// How often a gust begins or ends. At 0 none ever comes.
    float strengthSample = 0;
    /// While off, the force dies away.
    bool bWind = false;

    glm::vec3 WindForce() const { return windForce; }

protected:
    void OnCreate() override { Instance = this; }
    void OnFrame() override;

private:
    glm::vec3 windForce{0};

    BOOST_DESCRIBE_CLASS(WindManager, (Component), (windDir, windScale, windSample, noiseScale, strengthSample, bWind),
                         (), ())
};

}  // namespace client
