/*
 * Gathers the quads of several widgets into one mesh and draws them with a private copy of their
 * material. Begin empties the list, Add fills it, and Update then writes the mesh and makes the
 * copy if either is due. Just before a camera renders, OnWillRender puts the clip regions and the
 * warp into that copy. Vertices stay in the space of the panel, whose world matrix places them, so
 * a panel can move without a new mesh. Update needs a living panel.
 */
#include "engine/widget/WidgetDrawCall.h"

#include "engine/object/World.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderingLayers.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetPanel.h"

namespace engine {
namespace {

const PropertyId MainTexture("_MainTex");
const PropertyId ClipTexture("_ClipTex");
const PropertyId defaultPos1ShaderPorperty("_PanelDefaultPos1");
const PropertyId defaultPos2ShaderPorperty("_PanelDefaultPos2");
const PropertyId offsetPos1ShaderPorperty("_PanelOffsetPos1");
const PropertyId offsetPos2ShaderPorperty("_PanelOffsetPos2");

/// Regions of panels inside of each other that a draw call is clipped to.
constexpr int MostClips = 3;
const PropertyId ClipRanges[MostClips] = {"_ClipRange0", "_ClipRange1", "_ClipRange2"};
const PropertyId ClipArgs[MostClips] = {"_ClipArgs0", "_ClipArgs1", "_ClipArgs2"};
/// Whether the first one is the panel's own, which is warped with what it shows.
const PropertyId ClipsOwn("_ClipsOwn");
/// How steeply an edge without softness ends.
constexpr float Sharpest = 1000;

// The common parent of the draw calls that Make creates. It is made on first use and kept through
// scene loads, and with it the nodes below.
Ref<Node> Holder() {
    constexpr const char* name = "WidgetDrawCalls";
    static Ref<Node> holder;
    if (!holder) {
        holder = NewNode(name);
        World::Current().KeepThroughLoads(*holder);
    }
    return holder;
}

/// Tells the shader one of the regions. `toPanel` leads from the clipped vertices to the space of the region's panel;
/// in the shader the region is -1 to 1.
void SetRegion(Material& material, int index, const WidgetPanel& panel, const glm::mat4& toPanel) {
    const glm::vec4 range = panel.DrawCallClipRange();
    // Scale and turn are both read from the x axis, so the matrix is taken to scale x and y alike.
    const glm::vec2 half(range.z, range.w), softness = panel.ClipSoftness(), axis(toPanel[0]);
    if (half.x > 0 && half.y > 0) {
        const float scale = glm::length(axis);
        const glm::vec2 turn = scale > 0 ? axis / scale : glm::vec2(1, 0);
        // The size is divided by the softness: half a width of 200 with a softness of 20 gives 10,
        // a fade over the last tenth.
        const auto sharpness = [](float size, float soft) { return soft > 0 ? size / soft : Sharpest; };
        // Offset and scale that take a vertex to the region's -1 to 1. With a centre of 100, a
        // half width of 200 and no shift or scaling, they are -0.5 and 0.005, so x 300 lands on 1,
        // the right edge.
        material.SetVector(ClipRanges[index],
                           glm::vec4((glm::vec2(toPanel[3]) - glm::vec2(range)) / half, scale / half));
        material.SetVector(ClipArgs[index],
                           {sharpness(half.x, softness.x), sharpness(half.y, softness.y), turn.y, turn.x});
    } else {
        // Places everything outside.
        material.SetVector(ClipRanges[index], {2, 2, 0, 0});
        material.SetVector(ClipArgs[index], {Sharpest, Sharpest, 0, 1});
    }
}

}  // namespace

Ref<WidgetDrawCall> WidgetDrawCall::Make(WidgetPanel& panel) {
    const Ref<WidgetDrawCall> made = NewNode(panel.GetNode().Name(), Holder())->Add<WidgetDrawCall>();
    made->mPanel = panel;
    made->shadowCasting = ShadowCasting::Off;
    made->receivesShadows = false;
    made->mMesh = std::make_shared<Mesh>();
    return made;
}

void WidgetDrawCall::Begin(std::shared_ptr<Material> material, std::shared_ptr<Texture> texture) {
    // Compared before the members are overwritten. Dropping the copy makes the next Update build
    // one from the new material and texture.
    if (!Takes(material, texture)) SetSharedMaterials({});
    mBase = std::move(material);
    mTexture = std::move(texture);
    mWidgets.clear();
    mChanged = true;
}

void WidgetDrawCall::Update() {
    GetNode().SetLayer(mPanel->GetNode().Layer());
    if (std::exchange(mChanged, false)) WriteMesh();
    // The warp is a keyword of the material, so switching it on or off needs a new copy.
    if (!SharedMaterial() || mIsWarped != mPanel->enableBlendPoint) MakeMaterial();
}

void WidgetDrawCall::WriteMesh() {
    MeshData& data = mMesh->Edit();
    data.Clear();
    for (const Ref<Widget>& reference : mWidgets) {
        Widget* widget = reference.Get();
        // A widget may have ended since it was added; it is left out and the others close up.
        if (!widget) continue;
        const WidgetGeometry& geometry = widget->Geometry();
        data.positions.insert(data.positions.end(), geometry.transformed.begin(), geometry.transformed.end());
        data.uvs.insert(data.uvs.end(), geometry.uvs.begin(), geometry.uvs.end());
        data.colors.insert(data.colors.end(), geometry.colors.begin(), geometry.colors.end());
        if (!mPanel->generateNormals) continue;
        // Only the vertices just added get this widget's normal: with 8 there before and 4 new
        // ones, resize fills the last 4.
        data.normals.resize(data.positions.size(), geometry.normal);
        data.tangents.resize(data.positions.size(), geometry.tangent);
    }
    data.IndexQuads();
}

void WidgetDrawCall::MakeMaterial() {
    mIsWarped = mPanel->enableBlendPoint;
    if (!mBase) return;
    // A copy, because queue, keywords and clip regions belong to this draw call, while other draw
    // calls may share the base material.
    auto material = std::make_shared<Material>(*mBase);
    if (mTexture) material->SetTexture(MainTexture, mTexture);
    material->SetKeyword("_UIBLEND", mIsWarped);
    material->SetQueue(mRenderQueue);
    SetSharedMaterial(std::move(material));
}

void WidgetDrawCall::SetRenderQueue(int queue) {
    // Kept as well as passed on, so that a copy made later starts with the same queue.
    mRenderQueue = queue;
    if (const auto material = SharedMaterial()) material->SetQueue(queue);
}

void WidgetDrawCall::SetRenderingLayer(int layer) {
    if (layer == mRenderingLayer) return;
    mRenderingLayer = layer;
    renderingLayerMask = SetAdditionalRenderlayerMask(renderingLayerMask, layer);
}

const glm::mat4& WidgetDrawCall::MeshToWorld() const {
    return mPanel->GetNode().WorldMatrix();
}

const Bounds& WidgetDrawCall::WorldBounds() const {
    // Draw calls that were added by hand belong to no panel.
    if (!mMesh) return mBounds;
    mBounds = mMesh->LocalBounds();
    if (mBounds.IsEmpty()) return mBounds;
    mBounds = mBounds.Transformed(MeshToWorld());
    if (mIsWarped) {
        // A bent rectangle stays between its bent corners.
        const WarpCorners& corners = mPanel->Corners();
        // The corners are read from a fixed copy, since Add enlarges mBounds while the loops run.
        const Bounds plain = mBounds;
        for (const float x : {plain.min.x, plain.max.x})
            for (const float y : {plain.min.y, plain.max.y}) mBounds.Add(corners.Bend({x, y, plain.min.z}));
    }
    return mBounds;
}

void WidgetDrawCall::OnWillRender(Camera&) {
    const auto material = DrawnMaterial();
    if (!material) return;
    // Without a copy of its own, DrawnMaterial is the widgets' material, which must not get the
    // regions of one draw call.
    if (SharedMaterial()) {
        const bool isClipped = SetClipping(*material);
        if (mIsWarped) SetWarp(*material, isClipped);
    }
    // The index is checked against the size on each turn, so a callback that changes mWidgets
    // leaves no stale iterator behind.
    for (std::size_t i = 0; i < mWidgets.size(); ++i)
        if (Widget* widget = mWidgets[i].Get(); widget && !widget->onRender.IsEmpty())
            widget->onRender(material, mRenderingLayer);
}

bool WidgetDrawCall::SetClipping(Material& material) const {
    // Warped vertices are clipped by the regions above where they are shown, in the world.
    const auto toSpaceOf = [&](const WidgetPanel& panel) {
        // The vertices are in this panel's space already, so nothing is to be converted.
        if (&panel == mPanel.Get()) return glm::mat4(1);
        return mIsWarped ? panel.WorldToLocal() : panel.WorldToLocal() * MeshToWorld();
    };
    int count = 0;
    // Goes from the own panel outwards. Panels without clipping take no slot, and once three
    // regions are found, those further out are ignored.
    for (Ref<WidgetPanel> panel = mPanel; panel && count < MostClips;) {
        if (panel->HasClipping()) SetRegion(material, count++, *panel, toSpaceOf(*panel));
        const Ref<Node> above = panel->GetNode().Parent();
        panel = above ? above->GetAbove<WidgetPanel>() : nullptr;
    }
    const bool hasMask = mPanel && mPanel->GetClipping() == WidgetPanel::Clipping::TextureMask;
    if (hasMask) material.SetTexture(ClipTexture, mPanel->clipTexture);
    material.SetKeyword("_CLIP", count > 0);
    material.SetKeyword("_TEXTURE_CLIP", hasMask);
    if (mIsWarped) material.SetFloat(ClipsOwn, mPanel->HasClipping());
    // Zero scale and offset put every vertex at 0, the middle of the region, so unused slots cut
    // nothing off. With one region, slots 1 and 2 are filled this way.
    for (int i = count; count > 0 && i < MostClips; ++i) {
        material.SetVector(ClipRanges[i], glm::vec4(0));
        material.SetVector(ClipArgs[i], {Sharpest, Sharpest, 0, 1});
    }
    return count > 0;
}

void WidgetDrawCall::SetWarp(Material& material, bool isClipped) const {
    const WarpCorners& corners = mPanel->Corners();
    material.SetVector(defaultPos1ShaderPorperty, {corners.DefaultLeftTop, corners.DefaultLeftBottom});
    material.SetVector(defaultPos2ShaderPorperty, {corners.DefaultRightTop, corners.DefaultRightBottom});
    material.SetVector(offsetPos1ShaderPorperty, {corners.OffsetLeftTop, corners.OffsetLeftBottom});
    material.SetVector(offsetPos2ShaderPorperty, {corners.OffsetRightTop, corners.OffsetRightBottom});
    // When something clips, slot 0 holds a clip region that must stay. Otherwise it is free and
    // tells the panel's region, which is why this runs after SetClipping.
    if (isClipped) return;
    const glm::vec4 region = mPanel->FinalClipRegion();
    // A region without width or height would divide by zero below.
    if (region.z == 0 || region.w == 0) return;
    material.SetVector(ClipRanges[0], {-region.x / region.z, -region.y / region.w, 1 / region.z, 1 / region.w});
    material.SetVector(ClipArgs[0], {Sharpest, Sharpest, 0, 0});
}

}  // namespace engine
