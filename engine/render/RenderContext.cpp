/*
 * Draws renderers, single meshes and full-screen pictures through the device. Target, viewport,
 * scissor and camera live in mState, which the blits save and restore. DrawRenderers gathers items
 * with Collect, sorts them and draws them; every draw passes through Use, which picks the program,
 * applies the state and sends the values. Version numbers tell what a program already holds.
 * BeginFrame empties the bones, and BeginPass resets the count that EndPass returns.
 */
#include "engine/render/RenderContext.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/base/Numbers.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/object/World.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

/// Block, material, global, default: the first that has a value. Arrays with gaps read zeros.
const PropertyValue* FindValue(PropertyId id, const PropertySet* block, const Material& material) {
    if (block)
        if (const PropertyValue* value = block->FindOwn(id)) return value;
    // FindOwn and not Find, which could go on to the material's defaults before the globals had
    // their turn.
    if (const PropertyValue* value = material.FindOwn(id)) return value;
    if (const PropertyValue* value = GlobalProperties().FindOwn(id)) return value;
    return material.GetShader() ? material.GetShader()->Defaults().FindOwn(id) : nullptr;
}

// A float fills all four numbers: 0.5 becomes (0.5, 0.5, 0.5, 0.5). A missing value reads as
// zeros, except for names that end in _ST, where zeros would shrink the texture to a single point.
void SendUniform(ShaderProgram::Uniform& uniform, const PropertyValue* value) {
    if (const auto* matrix = value ? std::get_if<glm::mat4>(value) : nullptr) return uniform.value.Send(*matrix);
    glm::vec4 numbers(0);
    if (const auto* vector = value ? std::get_if<glm::vec4>(value) : nullptr)
        numbers = *vector;
    else if (const auto* number = value ? std::get_if<float>(value) : nullptr)
        numbers = glm::vec4(*number);
    else if (uniform.id.Name().ends_with("_ST"))
        numbers = {1, 1, 0, 0};
    uniform.value.Send(numbers);
}

BlendFactor FactorFrom(const std::optional<PropertyId>& property, const Material& material, BlendFactor usual) {
    if (!property) return usual;
    const int number = ToInt32(material.GetFloat(*property));
    return number >= 0 && number <= int(BlendFactor::OneMinusSrcAlpha) ? BlendFactor(number) : usual;
}

RenderState StateOf(const ShaderPass& pass, const Material& material) {
    RenderState state = pass.state;
    if (pass.sourceProperty) state.source = state.sourceAlpha = FactorFrom(pass.sourceProperty, material, state.source);
    if (pass.targetProperty) state.target = state.targetAlpha = FactorFrom(pass.targetProperty, material, state.target);
    return state;
}

}  // namespace

const std::string RenderContext::ShadowTag = "ShadowCaster";

RenderContext::RenderContext(RenderDevice& device)
    : mDevice(device),
      mError(std::make_unique<Material>(Shader::BuiltIn("Error"))),
      mCopy(std::make_unique<Material>(Shader::BuiltIn("Copy"))) {
    // One triangle that reaches beyond the screen covers it without a seam. Its texture
    // coordinates run to 2 at the far corners, so they are exactly 1 where the position is 1: (1 +
    // 1) / 2.
    MeshData triangle;
    triangle.positions = {{-1, -1, 0}, {-1, 3, 0}, {3, -1, 0}};
    triangle.uvs = {{0, 0}, {0, 2}, {2, 0}};
    triangle.indices = {0, 1, 2};
    mFullScreen = std::make_unique<Mesh>(std::move(triangle));
}

RenderContext::~RenderContext() = default;

void RenderContext::SetTarget(std::shared_ptr<Texture> color, std::shared_ptr<Texture> depth) {
    // A depth texture given as colour takes the place of the depth. A colour target that comes
    // without a depth brings its own.
    if (color && color->IsDepth()) depth = std::exchange(color, nullptr);
    if (!depth && color)
        if (const auto* target = dynamic_cast<RenderTexture*>(color.get())) depth = target->Depth();
    const Texture* sized = color ? color.get() : depth.get();
    mState.color = std::move(color);
    mState.depth = std::move(depth);
    // Viewport and scissor start anew with each target, so SetViewport and SetScissor have to come
    // afterwards.
    mState.viewport = sized ? Rect{0, 0, float(sized->Width()), float(sized->Height())} : Rect{};
    mState.scissor.reset();
    ApplyTarget();
}

void RenderContext::SetViewport(const Rect& pixels) {
    mState.viewport = pixels;
    ApplyTarget();
}

void RenderContext::SetScissor(std::optional<Rect> pixels) {
    mState.scissor = pixels;
    ApplyTarget();
}

void RenderContext::ApplyTarget() {
    // Programs get the size of the viewport together with the camera, so a new target counts as a
    // new camera.
    ++mCameraVersion;
    if (!mDevice.Draws() || (!mState.color && !mState.depth)) return;
    mDevice.BindTarget(mState.color.get(), mState.depth.get());
    // glClear ignores the viewport but obeys the scissor. Where no scissor is set, the viewport
    // therefore serves as one: clearing a view of 400 x 600 in a target of 800 x 600 must not wipe
    // the other half.
    const Texture& sized = mState.color ? *mState.color : *mState.depth;
    const Rect whole{0, 0, float(sized.Width()), float(sized.Height())},
        inside = mState.scissor.value_or(mState.viewport);
    // Phones clear a whole target at no cost.
    mDevice.SetArea(mState.viewport, inside == whole ? std::nullopt : std::optional(inside));
}

void RenderContext::Clear(std::optional<Color> color, bool depth) {
    if (!mDevice.Draws()) return;
    // Clearing obeys the masks of the last draw.
    mDevice.Apply(RenderState());
    GLbitfield what = 0;
    if (color) {
        glClearColor(color->r, color->g, color->b, color->a);
        what |= GL_COLOR_BUFFER_BIT;
    }
    if (depth) what |= GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT;
    if (what) glClear(what);
}

// Spares the driver from keeping depth and stencil in memory. Their contents are undefined
// afterwards, so this belongs behind the last draw that tests or samples them.
void RenderContext::DiscardDepth() {
    constexpr GLenum unread[] = {GL_DEPTH_ATTACHMENT, GL_STENCIL_ATTACHMENT};
    if (mDevice.Draws() && mState.depth) glInvalidateFramebuffer(GL_FRAMEBUFFER, 2, unread);
}

void RenderContext::SetCamera(const glm::mat4& view, const glm::mat4& projection) {
    mState.view = view;
    mState.projection = projection;
    ++mCameraVersion;
}

void RenderContext::Restore(const State& state) {
    mState = state;
    ApplyTarget();
}

void RenderContext::BeginFrame(float seconds) {
    mTime = seconds;
    mBones.Clear();
}

void RenderContext::TakeBones(const std::vector<Renderer*>& renderers) {
    if (!mDevice.Draws()) return;
    for (const Renderer* renderer : renderers) renderer->FirstBone(mBones);
}

void RenderContext::Collect(Renderer& renderer, std::span<const std::string> tags, const DrawFilter& filter,
                            const Material* override) {
    // A callback may have taken it out since it was seen.
    if (!renderer.IsRunning() || !(renderer.renderingLayerMask & filter.renderingLayerMask) ||
        !(std::uint32_t(1) << renderer.GetNode().Layer() & filter.layerMask) || !renderer.ShownMesh())
        return;
    const glm::vec4 center(renderer.WorldBounds().Center(), 1);
    // The third row of the view matrix gives the depth in view space, which is negative in front
    // of the camera; the sign turns it into a distance. A centre at z = -7 gets 7.
    const float distance =
        -glm::dot(glm::vec4(mState.view[0][2], mState.view[1][2], mState.view[2][2], mState.view[3][2]), center);
    const int firstBone = mDevice.Draws() ? renderer.FirstBone(mBones) : -1;
    for (int slot = 0; slot < renderer.MaterialCount(); ++slot) {
        const Material* own = renderer.SlotMaterial(slot);
        // The queue comes from the renderer's own material even with an override, so the filter
        // and the sorting treat the renderer as they would without one.
        const int queue = own ? own->Queue() : mError->Queue();
        if (queue < filter.firstQueue || queue > filter.lastQueue) continue;
        const Material* material = override ? override : own;
        // Materials without a shader show the error colour wherever plain surfaces are drawn.
        if (!material || !material->GetShader()) material = mError.get();
        const auto& passes = material->GetShader()->Passes();
        for (const std::string& tag : tags) {
            if (renderer.shadowCasting == ShadowCasting::ShadowsOnly && tag != ShadowTag) continue;
            for (std::size_t pass = 0; pass < passes.size(); ++pass)
                if (passes[pass].tag == tag && material->IsPassEnabled(tag))
                    mItems.push_back(
                        {&renderer, material, slot, int(pass), firstBone, renderer.sortingOrder, queue, distance});
        }
    }
}

int RenderContext::DrawRenderers(const std::vector<Renderer*>& renderers, std::span<const std::string> tags,
                                 DrawOrder order, const DrawFilter& filter, const StencilState* stencil,
                                 const Material* overrideMaterial) {
    mItems.clear();
    for (Renderer* renderer : renderers)
        Guarded(*renderer, [&] { Collect(*renderer, tags, filter, overrideMaterial); });
    // Opaque surfaces go from near to far, so that hidden pixels can fail the depth test before
    // they are shaded. The others go by sorting order and queue, then from far to near, as
    // blending needs what lies behind first. The swapped distances do that: of 3 and 8, 8 is drawn
    // first. The stable sort keeps the given order among equals.
    if (order == DrawOrder::Opaque)
        std::stable_sort(mItems.begin(), mItems.end(), [](const Item& a, const Item& b) {
            return std::tie(a.queue, a.distance) < std::tie(b.queue, b.distance);
        });
    else
        std::stable_sort(mItems.begin(), mItems.end(), [](const Item& a, const Item& b) {
            return std::tie(a.sortingOrder, a.queue, b.distance) < std::tie(b.sortingOrder, b.queue, a.distance);
        });
    const bool isShadow = std::ranges::count(tags, ShadowTag) > 0;
    int drawn = 0;
    const Renderer* last = nullptr;
    for (const Item& item : mItems) {
        // A run of items of one renderer counts once: A, A, B, A gives 3. This counts even when
        // the device does not draw.
        if (std::exchange(last, item.renderer) != item.renderer) ++drawn;
        if (!mDevice.Draws()) continue;
        Guarded(*item.renderer, [&] {
            const PropertySet* block = item.renderer->Block().IsEmpty() ? nullptr : &item.renderer->Block();
            const bool hasTwoSides = item.renderer->shadowCasting == ShadowCasting::TwoSided;
            const StencilState own = item.renderer->OwnStencil();
            const Place place{item.renderer->MeshToWorld(), item.renderer->Vertices(), item.firstBone};
            // The renderer's own stencil goes before the one for the whole call, and TwoSided
            // matters only while shadows are drawn.
            if (Use(item.material, item.pass, block, place, own.enabled ? &own : stencil, hasTwoSides && isShadow))
                item.renderer->ShownMesh()->Draw(item.slot);
        });
    }
    mDrawn += drawn;
    return drawn;
}

void RenderContext::DrawMesh(const Mesh& mesh, const glm::mat4& world, const Material& material, int part, int pass,
                             const PropertySet* block) {
    if (mDevice.Draws() && Use(&material, pass, block, {world}, nullptr)) mesh.Draw(part);
}

void RenderContext::DrawFullScreen(const Material& material, int pass, const PropertySet* block) {
    const State before = mState;
    // The triangle is already in the space of the screen, so neither the camera nor a mirrored
    // winding may touch it. Both come back afterwards.
    mState.invertedWinding = false;
    SetCamera(glm::mat4(1), glm::mat4(1));
    DrawMesh(*mFullScreen, glm::mat4(1), material, 0, pass, block);
    mState.invertedWinding = before.invertedWinding;
    SetCamera(before.view, before.projection);
}

void RenderContext::Fill(std::shared_ptr<Texture> source, const Material& material, int pass) {
    static const PropertyId mainTexture = "_MainTex";
    // The block goes before the material, so the source wins over a _MainTex set there, and the
    // material itself stays unchanged.
    PropertySet block;
    block.SetTexture(mainTexture, std::move(source));
    DrawFullScreen(material, pass, &block);
}

void RenderContext::Blit(std::shared_ptr<Texture> source, std::shared_ptr<Texture> target, const Material* material,
                         int pass) {
    const State before = mState;
    SetTarget(std::move(target));
    Fill(std::move(source), material ? *material : *mCopy, pass);
    Restore(before);
}

void RenderContext::Blit(std::shared_ptr<Texture> source, std::shared_ptr<Texture> target, const Rect& part) {
    const State before = mState;
    SetTarget(std::move(target));
    SetViewport(part);
    Fill(std::move(source), *mCopy, 0);
    Restore(before);
}

// Handles one pass per call, so the caller can spread the work and stop at false. It really draws,
// because drivers may put off part of the compiling until the first draw; the empty scissor keeps
// pixels from being written.
bool RenderContext::WarmUpNext(const Material& material, VertexForm form) {
    const std::optional<int> pass = material.ColdPass(form);
    if (!pass) return false;
    const State before = mState;
    const auto target = RenderTexture::GetTemporary(4, 4, 24);
    SetTarget(target);
    SetScissor(Rect());
    if (Use(&material, *pass, nullptr, {glm::mat4(1), form}, nullptr)) mFullScreen->Draw(0);
    RenderTexture::ReleaseTemporary(target);
    Restore(before);
    return true;
}

void RenderContext::BeginPass(const std::string& name) {
    mDrawn = 0;
    mDevice.BeginGroup(name);
}

int RenderContext::EndPass() {
    mDevice.EndGroup();
    return mDrawn;
}

/// Gets everything ready for drawing a mesh; false when not even the error colour can be drawn.
bool RenderContext::Use(const Material* material, int pass, const PropertySet* block, const Place& place,
                        const StencilState* stencil, bool bothSides) {
    const bool isKnown = material->GetShader() && pass >= 0 && pass < int(material->GetShader()->Passes().size());
    ShaderProgram* program =
        isKnown ? material->GetShader()->Program(pass, material->ActiveKeywords(), place.form) : nullptr;
    // Reached with a missing shader, an unknown pass or a program that could not be had: the error
    // colour is drawn instead.
    if (!program) {
        material = mError.get();
        pass = 0;
        program = material->GetShader()->Program(pass, 0, place.form);
        if (!program) return false;
    }
    RenderState state = StateOf(material->GetShader()->Passes()[std::size_t(pass)], *material);
    // These come after StateOf, since they belong to this draw and override what the pass asks
    // for.
    state.invertedWinding = mState.invertedWinding;
    if (bothSides) state.cull = Cull::Off;
    if (stencil && stencil->enabled) state.stencil = *stencil;
    mDevice.Apply(state);
    mDevice.UseProgram(program->object.Name());
    if (program->cameraVersion != mCameraVersion) SendCamera(*program);
    SendValues(*program, *material, block);
    program->world.Send(place.world);
    if (program->boneUnit < 0) return true;
    program->firstBone.Send(glm::vec4(float(place.firstBone)));
    mDevice.BindTexture(program->boneUnit, mBones.Upload()->DriverName());
    return true;
}

void RenderContext::SendCamera(ShaderProgram& program) {
    program.cameraVersion = mCameraVersion;
    program.view.Send(mState.view);
    program.projection.Send(mState.projection);
    program.viewProjection.Send(mState.projection * mState.view);
    // The fourth column of the inverted view is the camera's place in the world.
    program.cameraPosition.Send(glm::inverse(mState.view)[3]);
    const Rect& view = mState.viewport;
    program.screen.Send({view.width, view.height, 1 / view.width, 1 / view.height});
    // Time and switches have no version of their own here: a program gets them only when the
    // camera version has moved since its last use.
    program.time.Send({mTime, std::sin(mTime), std::cos(mTime), 0});
    program.switches.Send(mSwitches);
}

void RenderContext::SendValues(ShaderProgram& program, const Material& material, const PropertySet* block) {
    // Uniforms stay in a program between draws, so they are sent again only when one of the three
    // versions differs from the last use. No block counts as version 0.
    const unsigned versions[] = {block ? block->Version() : 0, material.Version(), GlobalProperties().Version()};
    if (!std::equal(std::begin(versions), std::end(versions), program.valueVersions)) {
        std::copy(std::begin(versions), std::end(versions), program.valueVersions);
        for (ShaderProgram::Uniform& uniform : program.uniforms)
            SendUniform(uniform, FindValue(uniform.id, block, material));
    }
    // Other programs use the same units, so textures are looked at each time.
    for (const ShaderProgram::Sampler& sampler : program.samplers) {
        const PropertyValue* value = FindValue(sampler.id, block, material);
        const auto* texture = value ? std::get_if<std::shared_ptr<Texture>>(value) : nullptr;
        static const TextureSlot undeclared{""};
        const TextureSlot& slot = sampler.slot ? *sampler.slot : undeclared;
        // A cube sampler cannot read a flat texture, nor the other way round. A missing, null or
        // unfit texture gives way to a plain one; otherwise the unit would still show what another
        // program bound.
        const bool fits = texture && *texture && (*texture)->IsCube() == sampler.isCube;
        const Texture& shown = fits ? **texture : *mDevice.Plain(sampler.isCube ? "cube" : slot.plain);
        mDevice.BindTexture(sampler.unit, shown.DriverName(slot.wrap), sampler.isCube);
    }
}

}  // namespace engine
