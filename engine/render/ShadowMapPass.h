#pragma once

#include <string>
#include <vector>

#include "engine/render/ForwardRenderer.h"
#include "engine/render/Properties.h"

namespace engine {

class RenderTexture;

/// Draws the depth of some renderers as a light sees them, and lends it to the shaders until the camera is drawn.
class ShadowMapPass : public RenderPass {
public:
    /// Shaders know the map under names that begin with the prefix, such as "_SceneShadowmap".
    ShadowMapPass(std::string name, const std::string& prefix);

    void Configure(RenderContext& context, RenderingData& data) override;
    void Execute(RenderContext& context, RenderingData& data) override;
    void Cleanup() override;

protected:
    struct View {
        glm::mat4 view{1}, projection{1};
        /// From the surfaces towards the light.
        glm::vec3 direction{0};
        int resolution = 1024;
        /// How far surfaces step back from the light, and into themselves, in pixels of the map.
        float depthBias = 0, normalBias = 0;
        bool isSoft = false;
    };
    View mView;
    std::vector<Renderer*> mCasters;

private:
    struct Names {
        PropertyId map, worldToShadow, size, direction, offsets[4];
    } mNames;
    std::string mTargetName;
    std::shared_ptr<RenderTexture> mMap;
};

/// The shadows that fall on the scene, as the camera's CustomShadowData wants them.
class SceneShadowPass : public ShadowMapPass {
public:
    SceneShadowPass();
    /// Collects the renderers that throw shadows, also those out of sight; false when there are none.
    bool Setup(const RenderingData& data);
};

}  // namespace engine
