/*
 * Draws a frame camera by camera. RenderFrame sorts the cameras by depth and hands the running
 * base cameras to DrawStack, which adds their overlays and keeps one Stack of targets for them.
 * For each camera, Stack::Prepare chooses the targets, DrawCamera culls, fills the context and
 * runs the passes, and Stack::Advance makes the result the ground for the next camera; Present
 * then brings the picture to its destination. Listeners and node callbacks run in between and may
 * destroy cameras, so these are held as Refs and tested again after such calls.
 */
#include "engine/render/RenderPipeline.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/Light.h"
#include "engine/render/PostPass.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/render/Volume.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

// Pipelines form a chain: each one remembers the pipeline that was current before it and puts it
// back when destroyed. They must therefore go in the reverse order of their making.
RenderPipeline* current = nullptr;

CameraPipelineData* DataOf(const Camera& camera) {
    return camera.GetNode().Get<CameraPipelineData>().Get();
}

// A camera without pipeline data counts as a base camera.
bool IsOverlay(const Camera& camera) {
    const CameraPipelineData* data = DataOf(camera);
    return data && data->cameraType == CameraType::Overlay;
}

/// Whether volumes, or the camera itself, ask for any.
bool HasPostEffects(const Camera& camera) {
    const CameraPipelineData* data = DataOf(camera);
    if (!data || !data->renderPostProcessing) return false;
    VolumeStack& volumes = VolumeStack::Current();
    // This moves the shared volume stack to this camera. Asking about one camera therefore changes
    // what the stack holds for another, and DrawCamera updates it again before drawing.
    volumes.Update(camera.GetNode().Position(), data->volumeLayerMask);
    return PostPass::HasWork(camera, *data, volumes);
}

// The base comes first, then its overlays in their given order. Overlays that are gone, not
// running or not of the overlay type are left out. The result is a copy, so callbacks that change
// cameraStack while drawing don't disturb the loop over it.
std::vector<Ref<Camera>> StackOf(Camera& base) {
    std::vector<Ref<Camera>> stack{base};
    if (const CameraPipelineData* data = DataOf(base))
        for (const Ref<Camera> overlay : data->cameraStack)
            if (overlay && overlay->IsRunning() && IsOverlay(*overlay)) stack.push_back(overlay);
    return stack;
}

/// The size at which a base camera is drawn, whatever size its picture has in the end.
glm::ivec2 TargetSize(const Camera& base, float renderScale) {
    const CameraPipelineData* data = DataOf(base);
    const bool isHalf = data && (data->m_ResolutionType == CameraResolutionType::Half ||
                                 data->m_ResolutionType == CameraResolutionType::All);
    // A fixed size wins over both scales, but only when its two sides are positive; otherwise the
    // scaled size below is used.
    if (isHalf && data->m_HalfWidth > 0 && data->m_HalfHeight > 0) return {data->m_HalfWidth, data->m_HalfHeight};
    // 1000 x 500 pixels with a renderScale of 0.5 and a camera scale of 0.5 give 250 x 125.
    // Fractions are cut off, and the maximum below keeps a tiny camera from asking for a texture
    // without size.
    const glm::vec2 size = glm::vec2(base.PixelSize()) * renderScale * (data ? data->m_RenderScale : 1);
    return glm::max(glm::ivec2(size), glm::ivec2(1));
}

/// Gives a renderer its light map, and its place there for the second texture coordinates.
void ShowLightMap(Renderer& renderer, const std::vector<std::shared_ptr<Texture>>& maps) {
    static const PropertyId map = "_LightMap", place = "_LightMap_ST";
    const auto index = static_cast<std::size_t>(renderer.lightMapIndex);
    // A renderer without a valid index keeps its property block as it is, and the shader goes on
    // with what it finds elsewhere.
    if (renderer.lightMapIndex < 0 || index >= maps.size()) return;
    renderer.Block().SetTexture(map, maps[index]);
    renderer.Block().SetVector(place, renderer.lightMapScaleOffset);
}

/// Renderers that receive no shadows get a map without size.
void ShowSceneShadow(Renderer& renderer) {
    static const PropertyId size = "_SceneShadowmapSize";
    // The block is touched only when it disagrees with the flag: receiving with an entry of its
    // own removes the entry, not receiving without one adds it. The other two cases are already
    // right and end here.
    if (renderer.receivesShadows != (renderer.Block().FindOwn(size) != nullptr)) return;
    if (renderer.receivesShadows)
        renderer.Block().Remove(size);
    else
        renderer.Block().SetVector(size, glm::vec4(0));
}

/// Logs an exception of a step, so that the others still run.
template <class Step>
bool Guard(const std::string& name, const Step& step) {
    try {
        step();
        return true;
    } catch (...) {
        LogCaught(name);
        return false;
    }
}

}  // namespace

// The settings are copied whole, light maps included, so whatever is drawn inside may change
// pipeline.settings freely.
NestedDrawing::NestedDrawing(RenderPipeline& pipeline)
    : mPipeline(pipeline), mSettings(pipeline.settings), mState(pipeline.Context().Save()) {}

NestedDrawing::~NestedDrawing() {
    mPipeline.settings = mSettings;
    mPipeline.Context().Restore(mState);
}

/// The targets of one base camera and its overlays, and the way of their picture to the screen.
class RenderPipeline::Stack {
public:
    Stack(RenderPipeline& pipeline, const Camera& base, const std::vector<Ref<Camera>>& cameras)
        : mContext(pipeline.mContext), mFullSize(base.PixelSize()) {
        // Without a target texture the picture goes to the screen.
        mDestination = base.targetTexture ? base.targetTexture : pipeline.mDevice.Screen();
        const glm::vec2 whole(mDestination->Width(), mDestination->Height());
        // The viewport's corner is a fraction of the destination: 0.5 on a width of 1000 starts at
        // pixel 500. The size comes from PixelSize, so it agrees with mFullSize.
        mRect = {base.viewport.x * whole.x, base.viewport.y * whole.y, float(mFullSize.x), float(mFullSize.y)};

        // One camera with post effects is enough, since the whole stack draws into the same colour
        // target.
        const bool post =
            std::any_of(cameras.begin(), cameras.end(), [](Ref<Camera> camera) { return HasPostEffects(*camera); });
        const glm::ivec2 size = TargetSize(base, pipeline.renderScale);
        // True for any difference, so also when a scale above 1 makes the targets larger than the
        // final picture.
        mIsSmall = size != mFullSize;

        // Bright colours beyond 1 matter only to post effects.
        TextureFormat format = TextureFormat::Rgba8;
        if (post && base.allowHdr && pipeline.mDevice.HasFloatTargets()) format = TextureFormat::Rgb11Float;
        // Drawing straight into the destination saves a texture and a copy. It needs a picture
        // that covers the whole destination in the same size and format, and no post effects,
        // which read one texture while writing another.
        if (!post && !mIsSmall && size == glm::ivec2(whole) && mDestination->Format() == format) {
            targets.color = mDestination;
            targets.depth = mDestination->Depth();
        } else {
            targets.color = Take(size, format, "Color");
            // A camera that does not clear the colour draws over its part of the destination.
            const glm::vec2 scale = glm::vec2(size) / glm::vec2(mFullSize);
            // Relies on the order of Camera::Clear, as Clear() does: modes from Depth on keep the
            // colour. The whole destination is drawn shifted and scaled, so that this camera's
            // part lands on the target. For the right half of 1000 x 500 at half scale, the target
            // is 250 x 250 and the rectangle is (-250, 0, 500, 250).
            if (base.clear >= Camera::Clear::Depth)
                mContext.Blit(mDestination, targets.color,
                              {-mRect.x * scale.x, -mRect.y * scale.y, whole.x * scale.x, whole.y * scale.y});
        }
        // Must be decided before the next line fills in a depth. Only a temporary depth may be
        // dropped, and only if no camera of the frame clears nothing.
        targets.dropsDepth = !targets.depth && !pipeline.mKeepsDepth;
        if (!targets.depth) targets.depth = Take(size, TextureFormat::Depth24Stencil8, "Depth");
    }

    ~Stack() {
        for (const auto& texture : mTaken) RenderTexture::ReleaseTemporary(texture);
    }

    /// Called before each camera with what it wants.
    void Prepare(const Camera& camera, bool isLast) {
        // A camera that failed before Advance leaves its targets here. Without this reset the next
        // Advance would take up a picture that was never finished.
        targets.afterPost = targets.color2D = targets.depth2D = nullptr;
        const CameraPipelineData* data = DataOf(camera);
        const auto type = data ? data->m_ResolutionType : CameraResolutionType::Default;
        const bool post = HasPostEffects(camera);
        const bool wantsFullSize =
            type == CameraResolutionType::Full || (type == CameraResolutionType::All && !post && isLast);
        // The picture so far is enlarged once, and later cameras go on at full size. The new depth
        // holds nothing yet, which suits an overlay because Clear() gives it a fresh depth anyway.
        if (mIsSmall && wantsFullSize && IsOverlay(camera)) {
            const auto large = Take(mFullSize, targets.color->Format(), "Color2D");
            mContext.Blit(targets.color, large);
            targets.color = large;
            targets.depth = Take(mFullSize, TextureFormat::Depth24Stencil8, "Depth2D");
            mIsSmall = false;
        }
        if (!post) return;
        // The scene is drawn small, while the picture after the post effects goes into a target of
        // full size with a depth of its own.
        if (mIsSmall && type == CameraResolutionType::All) {
            targets.color2D = TakeFinal("Color2D");
            targets.depth2D = Take(mFullSize, TextureFormat::Depth24Stencil8, "Depth2D");
            // Set only for clearing the new depth; DrawCamera sets the camera's real target
            // afterwards.
            mContext.SetTarget(targets.color2D, targets.depth2D);
            mContext.Clear(std::nullopt, true);
        } else {
            // A small picture stays small after its effects, so that later cameras of the stack
            // still draw at the reduced size. Present enlarges it in the end.
            targets.afterPost =
                mIsSmall ? Take({targets.color->Width(), targets.color->Height()}, TextureFormat::Rgba8, "AfterPost")
                         : TakeFinal("AfterPost");
        }
    }

    /// Called after each camera: the next one goes on where the post effects left the picture.
    void Advance() {
        // Without post effects neither target is set, and the next camera draws over the same
        // colour.
        if (targets.color2D) {
            targets.color = std::exchange(targets.color2D, nullptr);
            targets.depth = std::exchange(targets.depth2D, nullptr);
            mIsSmall = false;
        } else if (targets.afterPost) {
            targets.color = std::exchange(targets.afterPost, nullptr);
        }
    }

    void Present() {
        // The picture may already be in the destination, from the start or through TakeFinal, and
        // must not be copied onto itself.
        if (targets.color != mDestination) mContext.Blit(targets.color, mDestination, mRect);
    }

    CameraTargets targets;

private:
    /// The destination itself where the picture fills it, which saves a copy.
    std::shared_ptr<Texture> TakeFinal(const char* name) {
        const bool fills = mRect == Rect{0, 0, float(mDestination->Width()), float(mDestination->Height())};
        // Not while the camera still draws into the destination: the effects would then read and
        // write one texture. The destination isn't noted in mTaken, so the destructor doesn't
        // release it.
        if (fills && targets.color != mDestination && mDestination->Format() == TextureFormat::Rgba8)
            return mDestination;
        return Take(mFullSize, TextureFormat::Rgba8, name);
    }
    // Notes each texture in mTaken; the destructor gives them back, even when drawing ends early
    // or throws.
    std::shared_ptr<RenderTexture> Take(glm::ivec2 size, TextureFormat format, const char* name) {
        return mTaken.emplace_back(RenderTexture::GetTemporary(size.x, size.y, 0, format, name));
    }

    RenderContext& mContext;
    // The base camera's size in the destination, before any scale.
    glm::ivec2 mFullSize;
    std::shared_ptr<RenderTexture> mDestination;
    Rect mRect;
    // Whether targets.color still has another size than mFullSize.
    bool mIsSmall = false;
    std::vector<std::shared_ptr<RenderTexture>> mTaken;
};

RenderPipeline::RenderPipeline(RenderDevice& device) : mBefore(current), mDevice(device), mContext(device) {
    current = this;
}
RenderPipeline::~RenderPipeline() {
    current = mBefore;
}

RenderPipeline* RenderPipeline::Find() {
    return current;
}

RenderPipeline& RenderPipeline::Current() {
    if (!current) throw std::logic_error("There is no render pipeline.");
    return *current;
}

void RenderPipeline::RenderFrame() {
    mTrace.clear();
    mDevice.BeginFrame();
    // Time starts again each hour, so that a float keeps its fine steps: 3725 seconds become 125.
    mContext.BeginFrame(static_cast<float>(std::fmod(Time().game, 3600.0)));

    Cameras cameras;
    Camera::All().ForEach([&](Camera& camera) { cameras.push_back(camera); });
    // Cameras of equal depth keep the order in which they were collected.
    std::stable_sort(cameras.begin(), cameras.end(), [](Ref<Camera> a, Ref<Camera> b) { return a->depth < b->depth; });
    onBeginFrame(cameras);
    // Asked only after onBeginFrame, whose listeners may change or destroy cameras. The Stack
    // constructor reads the answer.
    mKeepsDepth = std::ranges::any_of(
        cameras, [](Ref<Camera> camera) { return camera && camera->clear == Camera::Clear::Nothing; });
    bool fillsScreen = false;
    for (const Ref<Camera> camera : cameras) {
        if (!camera || !camera->IsRunning() || IsOverlay(*camera)) continue;
        fillsScreen |= !camera->targetTexture;
        DrawStack(*camera);
    }
    // Otherwise the screen would keep the last picture.
    if (!fillsScreen) {
        mContext.SetTarget(mDevice.Screen());
        mContext.Clear(Color{0, 0, 0, 1}, true);
    }
    // Listeners may still draw here, and what they see counts for this frame because TellInvisible
    // comes after them. Temporaries age last, when the stacks have returned theirs.
    onEndFrame(cameras);
    TellInvisible();
    RenderTexture::AgeTemporaries();
}

void RenderPipeline::DrawStack(Camera& base) {
    const std::vector<Ref<Camera>> cameras = StackOf(base);
    Stack stack(*this, base, cameras);
    for (std::size_t i = 0; i < cameras.size(); ++i) {
        // Listeners of earlier cameras may have destroyed or stopped this one since StackOf
        // collected it.
        if (!cameras[i] || !cameras[i]->IsRunning()) continue;
        Camera& camera = *cameras[i];
        onBeginCamera(camera);
        // A listener may have destroyed it.
        if (cameras[i]) DrawNext(camera, stack, i + 1 == cameras.size());
        onEndCamera(camera);
        // The others have nothing to draw over: the last frame stays.
        if (!cameras.front()) return;
    }
    stack.Present();
}

void RenderPipeline::DrawNext(Camera& camera, Stack& stack, bool isLast) {
    stack.Prepare(camera, isLast);
    const auto renderer = DataOf(camera) ? DataOf(camera)->m_OverrideRenderer : nullptr;
    // An error costs this camera only. Advance is then skipped too, so the next camera draws over
    // the picture as it stood before the effects.
    Guard("camera " + camera.GetNode().Name(), [&] {
        if (!DrawCamera(camera, renderer ? *renderer : mDefaultRenderer, stack.targets, false)) return;
        stack.Advance();
        onPicture(camera, stack.targets.color);
    });
}

void RenderPipeline::RenderSingle(Camera& camera) {
    // Declared before the stack, and so destroyed after it: the old state returns when the
    // temporary targets are already released. There is no Guard here, so an error reaches the
    // caller, yet the state is still restored.
    const NestedDrawing nested(*this);
    Stack stack(*this, camera, {camera});
    stack.Prepare(camera, true);
    if (!DrawCamera(camera, mDefaultRenderer, stack.targets, true)) return;
    stack.Advance();
    stack.Present();
}

bool RenderPipeline::DrawCamera(Camera& camera, ForwardRenderer& renderer, CameraTargets& targets, bool isSingle) {
    // Watches the camera, since the callbacks in Cull and TellVisible may destroy it.
    const Ref<Camera> living = camera;
    const std::vector<Renderer*> visible = Cull(camera);
    TellVisible(visible, camera);
    if (!living) return false;

    // A callback may have stopped a renderer, so it is asked again. Each is guarded by itself, and
    // one that fails doesn't hold up the rest.
    for (Renderer* seen : visible)
        if (seen->IsRunning()) Guarded(*seen, [&] { seen->GetReady(); });
    CameraPipelineData* data = DataOf(camera);
    for (Renderer* seen : visible) {
        ShowLightMap(*seen, settings.lightMaps);
        if (data && data->m_CustomShadowData.draw) ShowSceneShadow(*seen);
    }
    VolumeStack& volumes = VolumeStack::Current();
    // The shared stack may still stand at another camera, since HasPostEffects returns before its
    // update when a camera has no data or no post processing.
    volumes.Update(camera.GetNode().Position(), data ? data->volumeLayerMask : 1);
    // Prepare has set one of the two targets exactly when this camera has post effects, so they
    // serve as the flag.
    RenderingData rendering{camera, data, visible, volumes, targets.afterPost || targets.color2D, isSingle, targets};

    static const PropertyId ambientLight = "_AmbientLight";
    GlobalProperties().SetColor(ambientLight, settings.ambientLight);
    Light::TellShaders();
    // From here on the order matters only up to RunPasses, which saves this state as the start of
    // each pass.
    mContext.SetTarget(targets.color, targets.depth);
    // The third switch counts down from four bones: boneCount 4 gives 0, 2 gives 2 and 1 gives 3.
    mContext.SetSwitches({settings.fog, settings.pixelLightCount, 4 - settings.boneCount, 0});
    mContext.SetCamera(camera.WorldToCamera(), camera.Projection());
    mContext.TakeBones(visible);
    RunPasses(renderer, rendering);
    return true;
}

void RenderPipeline::TellVisible(const std::vector<Renderer*>& visible, Camera& camera) {
    World& world = World::Current();
    const Node* told = nullptr;
    for (const Renderer* seen : visible) {
        // Several renderers of one node stand side by side, and it hears once.
        if (!seen->IsRunning() || told == &seen->GetNode()) continue;
        told = &seen->GetNode();
        world.TellWillRender(*told, camera);
    }
}

void RenderPipeline::Clear(const Camera& camera) {
    // An overlay keeps the picture and starts with a fresh depth, whatever its own mode says.
    const bool clearsColor = !IsOverlay(camera) && camera.clear <= Camera::Clear::Color;
    mContext.Clear(clearsColor ? std::optional(camera.background) : std::nullopt,
                   IsOverlay(camera) || camera.clear != Camera::Clear::Nothing);
}

std::vector<Renderer*> RenderPipeline::Cull(Camera& camera) {
    const auto planes = FrustumPlanes(camera.Projection() * camera.WorldToCamera());
    std::vector<Renderer*> visible;
    // Room for the most renderers seen so far, so that the list seldom grows while it is filled.
    visible.reserve(mMostVisible);
    Renderer::All().ForEach([&, layers = camera.cullingMask](Renderer& renderer) {
        // One bit for each layer: a mask of 5 shows the layers 0 and 2. A renderer whose bounds
        // throw is left out of the picture.
        if (layers >> renderer.GetNode().Layer() & 1)
            Guarded(renderer, [&] {
                if (MayTouch(planes, renderer.WorldBounds())) visible.push_back(&renderer);
            });
    });
    mMostVisible = std::max(mMostVisible, visible.size());
    // Nodes are told only after the walk over all renderers, so their callbacks don't run in the
    // middle of it.
    for (Renderer* renderer : visible) {
        // Several cameras may see a renderer in one frame; the frame number lets only the first of
        // them add it to mSeen.
        if (std::exchange(renderer->mSeenFrame, mFrame) != mFrame) mSeen.push_back(renderer);
        if (!std::exchange(renderer->mVisible, true)) World::Current().TellVisible(renderer->GetNode(), true);
    }
    return visible;
}

// A renderer seen in frame 7 but by no camera in frame 8 still has mSeenFrame 7 at the end of
// frame 8, and its node is told then. The counter moves on last, because the comparison needs the
// number of the frame that ends.
void RenderPipeline::TellInvisible() {
    for (const Ref<Renderer> renderer : mSeenBefore) {
        if (!renderer || renderer->mSeenFrame == mFrame) continue;
        renderer->mVisible = false;
        World::Current().TellVisible(renderer->GetNode(), false);
    }
    mSeenBefore = std::exchange(mSeen, {});
    ++mFrame;
}

void RenderPipeline::RunPasses(ForwardRenderer& renderer, RenderingData& data) {
    const std::vector<RenderPass*> passes = renderer.TakePasses(data);
    // Every pass begins with this state, whatever the one before it left behind.
    const RenderContext::State start = mContext.Save();
    bool isCleared = false;
    // A single camera counts as captured from the start, which keeps onCapture silent for it.
    bool isCaptured = data.isSingle;
    bool handsOn = false;
    for (RenderPass* pass : passes) {
        if (!isCaptured && pass->event >= RenderEvent::Post) {
            isCaptured = true;
            onCapture(data.camera, data.targets.color);
        }
        RenderContext::State wanted = start;
        // Only the view and projection of the previous pass are carried over; target and the other
        // state still go back to the start.
        if (handsOn) {
            wanted.view = mContext.View();
            wanted.projection = mContext.Projection();
        }
        if (mContext.Save() != wanted) mContext.Restore(wanted);
        std::string target;
        mContext.BeginPass(pass->Name());
        const bool isFine = Guard("pass " + pass->Name(), [&] {
            pass->Configure(mContext, data);
            // Read after Configure, which may have chosen another target.
            const std::shared_ptr<Texture> color = mContext.Save().color;
            // Not before shadows are drawn: a phone's GPU would write the empty picture out and read it back.
            if (color == start.color && !std::exchange(isCleared, true)) Clear(data.camera);
            // Earlier passes must keep the depth for those after them. The last one may let it go
            // unless it reads it itself.
            if (pass == passes.back() && data.targets.dropsDepth && !pass->ReadsDepth(data)) mContext.DiscardDepth();
            if (const auto* drawn = dynamic_cast<const RenderTexture*>(color.get())) target = drawn->Name();
            pass->Execute(mContext, data);
        });
        // Holds for the next pass only, and a pass that failed hands nothing on.
        handsOn = isFine && pass->handsOnCamera;
        // Outside of the Guard, so that EndPass follows BeginPass even after an error.
        mTrace.push_back({data.camera.GetNode().Name(), pass->Name(), pass->event, target, mContext.EndPass()});
    }
    // The last pass may have inverted it, and later cameras don't set it.
    mContext.SetInvertedWinding(start.invertedWinding);
    // Cleanup waits until the last pass has run, and reaches failed passes too.
    for (RenderPass* pass : passes) Guard("pass " + pass->Name(), [&] { pass->Cleanup(); });
}

std::string RenderPipeline::TraceText() const {
    std::string text;
    for (const TraceRow& row : mTrace)
        text += row.camera + ": " + row.pass + " " + std::to_string(row.event) + " -> " + row.target + " (" +
                std::to_string(row.drawn) + ")\n";
    return text;
}

}  // namespace engine
