#pragma once

#include <cstdint>
#include <glm/mat4x4.hpp>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/render/BonePalette.h"
#include "engine/render/Material.h"
#include "engine/render/RenderState.h"

namespace engine {

class Mesh;
class RenderDevice;
class Renderer;
class Texture;

/// Selects the visible renderers that a pass draws.
struct DrawFilter {
    int firstQueue = 0;
    int lastQueue = 5000;
    std::uint32_t layerMask = 0xFFFFFFFF;
    std::uint32_t renderingLayerMask = 0xFFFFFFFF;

    static constexpr int LastOpaqueQueue = 2500;
    static DrawFilter Opaque(std::uint32_t layers = 0xFFFFFFFF, std::uint32_t renderingLayers = 0xFFFFFFFF) {
        return {0, LastOpaqueQueue, layers, renderingLayers};
    }
    static DrawFilter Transparent(std::uint32_t layers = 0xFFFFFFFF, std::uint32_t renderingLayers = 0xFFFFFFFF) {
        return {LastOpaqueQueue + 1, 5000, layers, renderingLayers};
    }
};

enum class DrawOrder {
    Opaque,      ///< by queue, then the near ones first
    Transparent  ///< by sorting order, queue, then the far ones first
};

/// How passes draw. Under a null device it sorts and counts the same and draws nothing.
class RenderContext {
public:
    explicit RenderContext(RenderDevice& device);
    ~RenderContext();

    /// Where the next draws go; fills the whole of it. Without `depth`, the colour's own, if it has one. A depth
    /// texture may stand alone.
    void SetTarget(std::shared_ptr<Texture> color, std::shared_ptr<Texture> depth = nullptr);
    /// In pixels of the target.
    void SetViewport(const Rect& pixels);
    /// Draws stay inside of it until the next SetTarget.
    void SetScissor(std::optional<Rect> pixels);
    void Clear(std::optional<Color> color, bool depth);
    /// Tells the driver that nothing reads the present depth and stencil any more: a phone's GPU need not write them
    /// out.
    void DiscardDepth();

    void SetCamera(const glm::mat4& view, const glm::mat4& projection);
    const glm::mat4& View() const { return mState.view; }
    const glm::mat4& Projection() const { return mState.projection; }
    void SetInvertedWinding(bool inverted) { mState.invertedWinding = inverted; }
    bool HasInvertedWinding() const { return mState.invertedWinding; }

    /// The tag of the passes that fill shadow maps. Only they draw renderers with ShadowCasting::ShadowsOnly.
    static const std::string ShadowTag;
    /// Draws every pass with one of the tags, in their order. Returns how many renderers were drawn.
    int DrawRenderers(const std::vector<Renderer*>& renderers, std::span<const std::string> tags, DrawOrder order,
                      const DrawFilter& filter, const StencilState* stencil = nullptr,
                      const Material* overrideMaterial = nullptr);
    /// `pass` counts the passes of the shader.
    void DrawMesh(const Mesh& mesh, const glm::mat4& world, const Material& material, int part = 0, int pass = 0,
                  const PropertySet* block = nullptr);
    /// A triangle over the whole target, with identity matrices; its texture coordinates are those of the target.
    void DrawFullScreen(const Material& material, int pass = 0, const PropertySet* block = nullptr);
    /// Fills `target` through the material, which finds the source as `_MainTex`. Leaves the target of draws as it was.
    void Blit(std::shared_ptr<Texture> source, std::shared_ptr<Texture> target, const Material* material = nullptr,
              int pass = 0);
    /// Copies into a part of the target, in its pixels.
    void Blit(std::shared_ptr<Texture> source, std::shared_ptr<Texture> target, const Rect& part);

    /// Makes an empty draw with each pass of the material. The driver prepares much only at the first draw, which had
    /// better come while loading than in the middle of a scene.
    void WarmUp(const Material& material) {
        while (WarmUpNext(material, VertexForm::Plain)) continue;
    }
    /// The same with the next pass that was never drawn; false when there is none left.
    bool WarmUpNext(const Material& material, VertexForm form);

    /// Everything that drawing inside of another drawing has to put back.
    struct State {
        std::shared_ptr<Texture> color, depth;
        Rect viewport;
        std::optional<Rect> scissor;
        glm::mat4 view{1}, projection{1};
        bool invertedWinding = false;
        bool operator==(const State&) const = default;
    };
    const State& Save() const { return mState; }
    void Restore(const State& state);

    /// Begins a frame; shaders see the seconds as `_Time.x`.
    void BeginFrame(float seconds);
    /// Called before the first pass that draws them, so that all bones are uploaded at once.
    void TakeBones(const std::vector<Renderer*>& renderers);
    /// Sets the shaders' `_Switches`, from the next SetCamera on.
    void SetSwitches(glm::vec4 switches) { mSwitches = switches; }
    /// Marks what follows for graphics debuggers.
    void BeginPass(const std::string& name);
    /// Returns how many renderers the pass drew.
    int EndPass();

private:
    struct Item {
        Renderer* renderer;
        const Material* material;
        int slot;
        int pass;
        int firstBone;
        int sortingOrder;
        int queue;
        float distance;
    };
    void Collect(Renderer& renderer, std::span<const std::string> tags, const DrawFilter& filter,
                 const Material* override);
    /// Where the vertices are that a program gets.
    struct Place {
        const glm::mat4& world;
        VertexForm form = VertexForm::Plain;
        /// Of skinned ones.
        int firstBone = 0;
    };
    bool Use(const Material* material, int pass, const PropertySet* block, const Place& place,
             const StencilState* stencil, bool bothSides = false);
    void Fill(std::shared_ptr<Texture> source, const Material& material, int pass);
    void SendCamera(ShaderProgram& program);
    void SendValues(ShaderProgram& program, const Material& material, const PropertySet* block);
    void ApplyTarget();

    RenderDevice& mDevice;
    State mState;
    /// Changes whenever programs must be sent the camera's values anew.
    unsigned mCameraVersion = 1;
    float mTime = 0;
    glm::vec4 mSwitches{0};
    int mDrawn = 0;
    BonePalette mBones;
    std::vector<Item> mItems;
    std::unique_ptr<Material> mError, mCopy;
    std::unique_ptr<Mesh> mFullScreen;
};

}  // namespace engine
