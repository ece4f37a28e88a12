#pragma once

#include "engine/render/ForwardRenderer.h"
#include "engine/render/Material.h"

namespace engine {

class RenderTexture;
class VolumeStack;

/// A copy that went through ever smaller ones and back, each by the first pass of the material: what is far apart then
/// mixes at little cost. It is a temporary texture, to be released by the caller.
std::shared_ptr<RenderTexture> BlurredCopy(RenderContext& context, std::shared_ptr<Texture> source,
                                           const Material& material, float downScaling, int steps);

/// The post effects that volumes ask for, in one step where that is possible. The picture moves on into another target,
/// which may be larger.
class PostPass : public RenderPass {
public:
    PostPass();
    /// False when the picture would come out as it is.
    static bool HasWork(const Camera& camera, const CameraPipelineData& data, VolumeStack& volumes);

    void Execute(RenderContext& context, RenderingData& data) override;
    bool ReadsDepth(const RenderingData& data) const override;
    void Cleanup() override;
    void WarmUp(RenderContext& context) override;

private:
    void SetColors(const RenderingData& data);
    void SetRadialBlur(VolumeStack& volumes);
    void AddDistortion(RenderContext& context, RenderingData& data);
    void AddDepthOfField(RenderContext& context, const RenderingData& data);
    void AddBloom(RenderContext& context, const RenderingData& data);
    /// Gives the material a temporary texture, until Cleanup.
    void Lend(PropertyId name, std::shared_ptr<RenderTexture> texture);

    Material mMaterial, mBright, mBlur, mSmooth;
    std::vector<std::shared_ptr<RenderTexture>> mTaken;
};

}  // namespace engine
