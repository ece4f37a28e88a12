#pragma once

#include <boost/describe/class.hpp>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/render/Properties.h"
#include "engine/render/RenderContext.h"

namespace engine {

class Camera;
class CameraPipelineData;
class ForwardRenderer;
class SceneCopiesPass;
class SceneShadowPass;
class Shader;
class VolumeStack;

/// The places of a camera's rendering at which passes run. Passes of the same event keep the order in which they came,
/// those of features before the renderer's own.
namespace RenderEvent {
constexpr int BeforeShadows = 50;
constexpr int BeforeOpaques = 250;
constexpr int Skybox = 400;
constexpr int SceneCopies = 425;
constexpr int BeforeTransparents = 450;
constexpr int Post = 550;
constexpr int AfterRendering = 1000;
}  // namespace RenderEvent

/// The render targets of a camera stack. All have the same size but the last two, which are as large as the screen and
/// only used while the others are smaller.
struct CameraTargets {
    std::shared_ptr<Texture> color, depth;
    /// The post effects write to `color2D` if it is set, else to `afterPost`. Without post effects both are null.
    std::shared_ptr<Texture> afterPost;
    std::shared_ptr<Texture> color2D, depth2D;
    /// True when nothing reads the depth after the camera's last pass.
    bool dropsDepth = false;
};

/// The camera that is being drawn, for passes.
struct RenderingData {
    Camera& camera;
    /// Null for a camera without it.
    CameraPipelineData* cameraData;
    const std::vector<Renderer*>& visible;
    VolumeStack& volumes;
    bool postProcessing;
    /// Drawn by itself, inside of another camera's drawing.
    bool isSingle;
    CameraTargets& targets;
};

/// A step of drawing a camera. Target, viewport, winding and camera are reset before each one.
class RenderPass {
public:
    RenderPass(std::string name, int event) : event(event), mName(std::move(name)) {}
    virtual ~RenderPass() = default;

    /// May ask for targets of its own; otherwise the pass draws into those of the camera.
    virtual void Configure(RenderContext&, RenderingData&) {}
    virtual void Execute(RenderContext& context, RenderingData& data) = 0;
    /// Whether it needs the camera's depth. Asked only of the last pass: for the others the depth is kept anyway.
    virtual bool ReadsDepth(const RenderingData&) const { return true; }
    /// Whether it draws something besides the renderers in sight that reads a copy of the scene, such as `_SceneColor`.
    virtual bool ReadsCopy(PropertyId) const { return false; }
    /// Called after the camera's last pass.
    virtual void Cleanup() {}
    /// Called while loading: compiles what would make the frame of its first use stutter.
    virtual void WarmUp(RenderContext&) {}

    const std::string& Name() const { return mName; }
    int event;
    /// The next pass goes on with the view and projection that this one leaves.
    bool handsOnCamera = false;

private:
    std::string mName;
};

/// Adds passes to a renderer for each camera that it draws.
class RenderFeature {
public:
    virtual ~RenderFeature() = default;
    virtual void AddRenderPasses(ForwardRenderer& renderer, RenderingData& data) = 0;
    bool active = true;
};

/// The settings of a forward renderer, as a data asset.
class ForwardRendererConfig : public DataRecord {
public:
    std::uint32_t opaqueLayerMask = 0xFFFFFFFF;
    std::uint32_t transparentLayerMask = 0xFFFFFFFF;
    std::uint32_t afterSkyboxLayerMask = 0;
    // How the surfaces of the scene treat the stencil.
    bool stencilEnabled = false;
    int stencilReference = 0;
    CompareFunction stencilCompare = CompareFunction::Always;
    StencilOperation stencilPass = StencilOperation::Replace;
    StencilOperation stencilFail = StencilOperation::Keep;
    StencilOperation stencilDepthFail = StencilOperation::Keep;
    /// Writes the farthest depth over everything.
    std::shared_ptr<Shader> clearDepthShader;

    StencilState Stencil() const;

private:
    BOOST_DESCRIBE_CLASS(ForwardRendererConfig, (DataRecord),
                         (opaqueLayerMask, transparentLayerMask, afterSkyboxLayerMask, stencilEnabled, stencilReference,
                          stencilCompare, stencilPass, stencilFail, stencilDepthFail, clearDepthShader),
                         (), ())
};

/// Draws one camera: shadows, opaque renderers, the sky, transparent ones and the post effects, with what its features
/// add between them.
class ForwardRenderer {
public:
    explicit ForwardRenderer(const ForwardRendererConfig& config = {});
    ~ForwardRenderer();

    std::uint32_t opaqueLayerMask;
    std::uint32_t transparentLayerMask;
    StencilState stencil;
    std::vector<std::shared_ptr<RenderFeature>> features;

    void WarmUp(RenderContext& context) {
        for (const auto& pass : mOwn) pass->WarmUp(context);
    }

    /// Called by features; the pass must live until the camera is drawn.
    void Enqueue(RenderPass& pass) { mQueue.push_back(&pass); }

    /// Draws opaque renderers after their outlines, or transparent ones after their depth.
    static void DrawSurfaces(RenderContext& context, const RenderingData& data, bool isOpaque, const DrawFilter& filter,
                             const StencilState& stencil);

private:
    friend class RenderPipeline;
    /// Its own passes and those of its features, in the order in which they run.
    std::vector<RenderPass*> TakePasses(RenderingData& data);

    std::vector<std::unique_ptr<RenderPass>> mOwn;
    // Passes that run only for cameras that ask for them.
    std::unique_ptr<SceneShadowPass> mShadows;
    std::unique_ptr<SceneCopiesPass> mSceneCopies;
    std::vector<RenderPass*> mQueue;
};

}  // namespace engine
