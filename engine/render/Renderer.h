#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"
#include "engine/object/Roster.h"
#include "engine/render/Material.h"

namespace engine {

class BonePalette;
class Mesh;

/// The part that sprite masks leave visible.
enum class MaskInteraction { None, VisibleInsideMask, VisibleOutsideMask };
BOOST_DESCRIBE_ENUM(MaskInteraction, None, VisibleInsideMask, VisibleOutsideMask)

/// How a renderer throws shadows: not at all, by the faces that show, by both sides of them, or without being seen
/// itself.
enum class ShadowCasting { Off, On, TwoSided, ShadowsOnly };
BOOST_DESCRIBE_ENUM(ShadowCasting, Off, On, TwoSided, ShadowsOnly)

// Templates set these. They have no effect: the engine has neither probes nor motion vectors.
enum class LightProbes { Off, Blended };
enum class ReflectionProbes { Off, Nearest, Blended };
enum class MotionVectors { OfCamera, OfObject, None };
BOOST_DESCRIBE_ENUM(LightProbes, Off, Blended)
BOOST_DESCRIBE_ENUM(ReflectionProbes, Off, Nearest, Blended)
BOOST_DESCRIBE_ENUM(MotionVectors, OfCamera, OfObject, None)

/// Something that cameras draw: a mesh with one material for each of its parts. Queues, masks and materials are read
/// when a pass draws, so that `OnWillRender` of any component of the node may still change them.
class Renderer : public Component {
public:
    /// Decides among transparent renderers before the queue does.
    int sortingOrder = 0;
    /// Passes draw only what shares a bit with them.
    std::uint32_t renderingLayerMask = 1;
    MaskInteraction maskInteraction = MaskInteraction::None;
    bool receivesShadows = true;
    ShadowCasting shadowCasting = ShadowCasting::On;
    int lightMapIndex = -1;
    glm::vec4 lightMapScaleOffset{1, 1, 0, 0};
    LightProbes lightProbes = LightProbes::Blended;
    ReflectionProbes reflectionProbes = ReflectionProbes::Blended;
    MotionVectors motionVectors = MotionVectors::OfObject;
    /// Probes are looked for here, instead of around its own node.
    Ref<Node> probeAnchor;

    int MaterialCount() const { return static_cast<int>(materials.size()); }
    /// Changes reach all that share it. Null in an empty slot.
    std::shared_ptr<Material> SharedMaterial(int slot = 0) const;
    /// Returns the material without sharing it, for the drawing code.
    const Material* SlotMaterial(int slot) const { return materials[static_cast<std::size_t>(slot)].get(); }
    void SetSharedMaterial(std::shared_ptr<Material> material, int slot = 0);
    void SetSharedMaterials(std::vector<std::shared_ptr<Material>> shared) { materials = std::move(shared); }
    /// A copy for this renderer alone, made at the first call.
    std::shared_ptr<Material> OwnMaterial(int slot = 0);

    /// Values that come before those of the materials.
    PropertySet& Block() { return mBlock; }
    const PropertySet& Block() const { return mBlock; }

    /// Empty ones are never seen.
    virtual const Bounds& WorldBounds() const = 0;
    /// Null while there is nothing to draw.
    virtual const Mesh* ShownMesh() const = 0;
    virtual VertexForm Vertices() const { return VertexForm::Plain; }
    /// Where its bones stand in the palette of the frame; -1 for one that is not skinned.
    virtual int FirstBone(BonePalette&) const { return -1; }
    /// From the mesh to the world.
    virtual const glm::mat4& MeshToWorld() const;

    /// Replaces the stencil state of the pass when it is enabled, as it is for masks and what they cut.
    virtual StencilState OwnStencil() const;

    /// Called before each camera that draws it: what changes all the time gets its shape here, since most of it is out
    /// of sight.
    virtual void GetReady() {}

    /// Some camera saw it in the last frame.
    bool IsVisible() const { return mVisible; }
    static Roster<Renderer>& All();

protected:
    // Overrides call these.
    void OnEnable() override;
    void OnDisable() override;

    std::vector<std::shared_ptr<Material>> materials;

private:
    friend class Roster<Renderer>;
    friend class RenderPipeline;

    PropertySet mBlock;
    /// The copies that OwnMaterial made, to tell them from shared materials.
    std::vector<std::weak_ptr<Material>> mOwned;
    int mRosterPlace = -1;
    bool mVisible = false;
    unsigned mSeenFrame = 0;

    BOOST_DESCRIBE_CLASS(Renderer, (Component),
                         (sortingOrder, renderingLayerMask, maskInteraction, receivesShadows, shadowCasting,
                          lightMapIndex, lightMapScaleOffset, lightProbes, reflectionProbes, motionVectors,
                          probeAnchor),
                         (materials), ())
};

/// Draws one mesh at its node. Renderers that build their own shape, such as the draw calls of widgets, derive from
/// Renderer instead.
class MeshRenderer : public Renderer {
public:
    std::shared_ptr<Mesh> mesh;

    const Bounds& WorldBounds() const override;
    const Mesh* ShownMesh() const override { return mesh.get(); }

private:
    mutable Bounds mBounds;
    mutable std::uint32_t mBoundsPose = 0;
    mutable unsigned mBoundsMesh = 0;

    BOOST_DESCRIBE_CLASS(MeshRenderer, (Renderer), (mesh), (), ())
};

}  // namespace engine
