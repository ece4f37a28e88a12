/*
 * Builds the list of passes that draw one camera. TakePasses collects those of the features, then
 * the renderer's own, then the shadow and copy passes if their Setup finds a use for them, and
 * sorts them all by event. The list holds bare pointers, so the renderer and its features must
 * keep the passes alive until the camera is drawn. What Setup decides for the scene copies is kept
 * in the pass for Execute, and Cleanup gives the copies back.
 */
#include "engine/render/ForwardRenderer.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/PostPass.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShadowMapPass.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

// Reads masks and stencil through the renderer when it runs, so changes to them count without
// building the pass anew.
class ScenePass : public RenderPass {
public:
    ScenePass(ForwardRenderer& renderer, bool isOpaque)
        : RenderPass(isOpaque ? "Opaques" : "Transparents",
                     isOpaque ? RenderEvent::BeforeOpaques : RenderEvent::BeforeTransparents),
          mRenderer(renderer),
          mIsOpaque(isOpaque) {}

    void Execute(RenderContext& context, RenderingData& data) override {
        const DrawFilter filter = mIsOpaque ? DrawFilter::Opaque(mRenderer.opaqueLayerMask)
                                            : DrawFilter::Transparent(mRenderer.transparentLayerMask);
        ForwardRenderer::DrawSurfaces(context, data, mIsOpaque, filter, mRenderer.stencil);
    }

private:
    ForwardRenderer& mRenderer;
    bool mIsOpaque;
};

class SkyboxPass : public RenderPass {
public:
    SkyboxPass() : RenderPass("Skybox", RenderEvent::Skybox), mCube(Mesh::Cube()) {}

    void Execute(RenderContext& context, RenderingData& data) override {
        const Camera& camera = data.camera;
        if (camera.clear != Camera::Clear::Skybox) return;
        std::shared_ptr<Material> material = RenderPipeline::Current().settings.skybox;
        // The camera's own sky wins only if it is enabled and has a material; otherwise the
        // scene's stays.
        if (const Ref<CameraSkybox> own = camera.GetNode().Get<CameraSkybox>(); own && own->Enabled() && own->material)
            material = own->material;
        if (!material) return;
        // As large as this, its sides lie beyond the near plane and its corners before the far one.
        const glm::vec3 position = glm::inverse(context.View())[3];
        // The position comes from the view in use, not from the node, so the cube stays centred
        // under a matrix that was set by hand. For a cube of side 1 and a far plane of 1000, the
        // sides are 500 away and the corners about 866.
        context.DrawMesh(*mCube, PoseMatrix(position, glm::quat(1, 0, 0, 0), glm::vec3(camera.farPlane)), *material);
    }

private:
    std::shared_ptr<Mesh> mCube;
};

// One slot that reads the copy is enough. Slots without a material or shader are skipped.
bool IsReadBy(const Renderer& renderer, PropertyId copy) {
    for (int slot = 0; slot < renderer.MaterialCount(); ++slot) {
        const Material* material = renderer.SlotMaterial(slot);
        if (material && material->GetShader() && material->GetShader()->Reads(copy)) return true;
    }
    return false;
}

}  // namespace

/// Copies the scene so far for shaders, since a target can't be read while it is drawn into. Each copy moves the whole
/// picture through the memory, so only those that something reads are made.
class SceneCopiesPass : public RenderPass {
public:
    SceneCopiesPass()
        : RenderPass("SceneCopies", RenderEvent::SceneCopies), mDepthMaterial(Shader::BuiltIn("CopyDepth")) {}

    /// Decides which copies to make; false when none is needed.
    bool Setup(const RenderingData& data, const std::vector<RenderPass*>& passes) {
        // Passes are asked as well, since they may draw things that aren't among the visible
        // renderers.
        const auto isRead = [&](PropertyId copy) {
            return std::ranges::any_of(data.visible, [&](const Renderer* seen) { return IsReadBy(*seen, copy); }) ||
                   std::ranges::any_of(passes, [&](const RenderPass* pass) { return pass->ReadsCopy(copy); });
        };
        const CameraPipelineData* wanted = data.cameraData;
        // A copy must be both asked for and read. Colour can be asked for only by the pipeline
        // data, depth also by the camera itself.
        mHasColor = wanted && wanted->requiresColorTexture && isRead(Color);
        mHasDepth = (data.camera.needsDepthTexture || (wanted && wanted->requiresDepthTexture)) && isRead(Depth);
        return mHasColor || mHasDepth;
    }
    void Execute(RenderContext& context, RenderingData& data) override {
        if (mHasColor) Copy(context, data.targets.color, Color, nullptr);
        if (mHasDepth) Copy(context, data.targets.depth, Depth, &mDepthMaterial);
    }
    void Cleanup() override {
        // The global properties go together with the copies, or shaders of a later camera could
        // still read textures that were given back. Clearing the list keeps a second call from
        // releasing them twice.
        for (const auto& copy : mCopies) RenderTexture::ReleaseTemporary(copy);
        mCopies.clear();
        GlobalProperties().Remove(Color);
        GlobalProperties().Remove(Depth);
    }

private:
    // Inside this class Color means this property, not the colour type.
    static inline const PropertyId Color = "_SceneColor", Depth = "_SceneDepth";

    void Copy(RenderContext& context, const std::shared_ptr<Texture>& source, PropertyId name,
              const Material* material) {
        const auto copy = RenderTexture::GetTemporary(source->Width(), source->Height(), 0, source->Format());
        // Noted before the blit, so that Cleanup finds it even if the blit throws.
        mCopies.push_back(copy);
        context.Blit(source, copy, material);
        GlobalProperties().SetTexture(name, copy);
    }

    Material mDepthMaterial;
    std::vector<std::shared_ptr<RenderTexture>> mCopies;
    bool mHasColor = false, mHasDepth = false;
};

StencilState ForwardRendererConfig::Stencil() const {
    StencilState stencil;
    stencil.enabled = stencilEnabled;
    // Keeps the low 8 bits: 255 stays, 256 becomes 0.
    stencil.reference = static_cast<std::uint8_t>(stencilReference);
    stencil.compare = stencilCompare;
    stencil.pass = stencilPass;
    stencil.fail = stencilFail;
    stencil.depthFail = stencilDepthFail;
    return stencil;
}

ForwardRenderer::ForwardRenderer(const ForwardRendererConfig& config)
    : opaqueLayerMask(config.opaqueLayerMask),
      transparentLayerMask(config.transparentLayerMask),
      stencil(config.Stencil()) {
    mOwn.push_back(std::make_unique<ScenePass>(*this, true));
    mOwn.push_back(std::make_unique<SkyboxPass>());
    mOwn.push_back(std::make_unique<ScenePass>(*this, false));
    mOwn.push_back(std::make_unique<PostPass>());
    // Kept apart from mOwn, because they are queued only when their Setup returns true.
    mShadows = std::make_unique<SceneShadowPass>();
    mSceneCopies = std::make_unique<SceneCopiesPass>();
}

// Defined here because the header only declares the shadow and copy passes, and deleting them
// needs their full types.
ForwardRenderer::~ForwardRenderer() = default;

void ForwardRenderer::DrawSurfaces(RenderContext& context, const RenderingData& data, bool isOpaque,
                                   const DrawFilter& filter, const StencilState& stencil) {
    static const std::string outline[] = {"Outline"}, depth[] = {"PreDepth"},
                             surface[] = {"ForwardLit", "Forward", "ForwardUnlit"};
    const DrawOrder order = isOpaque ? DrawOrder::Opaque : DrawOrder::Transparent;
    // Drawn without the stencil state, which applies only to the surfaces that follow.
    context.DrawRenderers(data.visible, isOpaque ? outline : depth, order, filter);
    context.DrawRenderers(data.visible, surface, order, filter, &stencil);
}

std::vector<RenderPass*> ForwardRenderer::TakePasses(RenderingData& data) {
    // Drops what an earlier call left behind if it threw before the queue was taken.
    mQueue.clear();
    // Walks a copy, since a feature gets the renderer and may change its list of features
    // meanwhile.
    for (const auto& feature : std::vector(features)) {
        if (!feature->active) continue;
        // A feature that throws doesn't stop the others; the passes that it queued before stay.
        try {
            feature->AddRenderPasses(*this, data);
        } catch (...) {
            LogCaught("render feature");
        }
    }
    // Queued after the features' passes, which therefore come first among equal events.
    for (const auto& pass : mOwn) Enqueue(*pass);
    if (mShadows->Setup(data)) Enqueue(*mShadows);
    // Must come last, because it asks every pass queued so far whether it reads a copy.
    if (mSceneCopies->Setup(data, mQueue)) Enqueue(*mSceneCopies);
    std::vector<RenderPass*> passes = std::exchange(mQueue, {});
    // Has to be stable to keep the queue's order within an event: a feature's pass at 450 runs
    // just before the transparent renderers, one at 451 after them.
    std::stable_sort(passes.begin(), passes.end(),
                     [](const RenderPass* a, const RenderPass* b) { return a->event < b->event; });
    return passes;
}

}  // namespace engine
