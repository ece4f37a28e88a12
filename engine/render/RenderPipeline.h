#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/base/Signal.h"
#include "engine/object/Ref.h"
#include "engine/render/ForwardRenderer.h"
#include "engine/render/RenderContext.h"

namespace engine {

class Camera;
class RenderDevice;

/// Settings of the whole picture.
struct RenderSettings {
    bool fog = true;
    int maximumLod = 0;
    float lodBias = 1;
    int pixelLightCount = 4;
    /// How many bones may move a vertex: 1, 2 or 4.
    int boneCount = 4;
    /// The sky of cameras without one of their own.
    std::shared_ptr<Material> skybox;
    /// Reaches surfaces from everywhere.
    Color ambientLight{0.35f, 0.38f, 0.45f, 1};
    /// Light maps that renderers name by their lightMapIndex.
    std::vector<std::shared_ptr<Texture>> lightMaps;
};

/// A pass of the last frame, in the order in which they ran.
struct TraceRow {
    std::string camera;
    std::string pass;
    int event;
    std::string target;
    /// Renderers, not draw calls.
    int drawn;
    bool operator==(const TraceRow&) const = default;
};

/// Draws the frame: every base camera with the overlays stacked on it, one camera after the other.
class RenderPipeline {
public:
    explicit RenderPipeline(RenderDevice& device);
    ~RenderPipeline();
    static RenderPipeline& Current();
    /// Null when there is none.
    static RenderPipeline* Find();

    using Cameras = std::vector<Ref<Camera>>;
    Signal<const Cameras&> onBeginFrame;
    /// Before the renderers that the camera sees are collected.
    Signal<Camera&> onBeginCamera;
    Signal<Camera&> onEndCamera;
    Signal<const Cameras&> onEndFrame;
    /// With the finished picture of a camera, just before its post effects.
    Signal<Camera&, const std::shared_ptr<Texture>&> onCapture;
    /// With its picture after them, over which the next camera of its stack draws.
    Signal<Camera&, const std::shared_ptr<Texture>&> onPicture;

    void RenderFrame();
    /// Draws one camera at once, also from inside of another's callbacks, and raises none of the signals itself. See
    /// NestedDrawing.
    void RenderSingle(Camera& camera);

    /// The renderers that the camera sees now; tells those that nobody saw before.
    std::vector<Renderer*> Cull(Camera& camera);

    RenderSettings settings;
    ForwardRenderer& DefaultRenderer() { return mDefaultRenderer; }
    RenderContext& Context() { return mContext; }
    /// The size of targets compared with the screen.
    float renderScale = 1;

    const std::vector<TraceRow>& Trace() const { return mTrace; }
    /// A line for each pass: "Main: Opaques 250 -> Color (3)".
    std::string TraceText() const;

private:
    class Stack;
    void DrawStack(Camera& base);
    void DrawNext(Camera& camera, Stack& stack, bool isLast);
    /// False when a callback destroyed the camera before its first pass.
    bool DrawCamera(Camera& camera, ForwardRenderer& renderer, CameraTargets& targets, bool isSingle);
    void TellVisible(const std::vector<Renderer*>& visible, Camera& camera);
    void RunPasses(ForwardRenderer& renderer, RenderingData& data);
    void Clear(const Camera& camera);
    void TellInvisible();

    RenderPipeline* mBefore;
    RenderDevice& mDevice;
    RenderContext mContext;
    ForwardRenderer mDefaultRenderer;
    std::vector<TraceRow> mTrace;
    std::vector<Ref<Renderer>> mSeen;
    std::vector<Ref<Renderer>> mSeenBefore;
    std::size_t mMostVisible = 0;
    unsigned mFrame = 1;
    /// Some camera of this frame clears nothing, and so needs the depth of the one before.
    bool mKeepsDepth = false;
};

/// Held while drawing a camera inside of another's callbacks: settings, winding, camera and target are then as they
/// were before it, also after an error.
class NestedDrawing {
public:
    explicit NestedDrawing(RenderPipeline& pipeline);
    ~NestedDrawing();
    NestedDrawing(const NestedDrawing&) = delete;
    NestedDrawing& operator=(const NestedDrawing&) = delete;

private:
    RenderPipeline& mPipeline;
    RenderSettings mSettings;
    RenderContext::State mState;
};

}  // namespace engine
