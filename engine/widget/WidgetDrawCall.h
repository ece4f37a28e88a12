#pragma once

#include <memory>
#include <vector>

#include "engine/render/Renderer.h"

namespace engine {

class Widget;
class WidgetPanel;

/// Neighbouring widgets of one panel that are drawn together. It stands on a node of its own, outside of the windows.
class WidgetDrawCall : public Renderer {
public:
    /// Makes one on a new node that survives scene loads.
    static Ref<WidgetDrawCall> Make(WidgetPanel& panel);

    /// Empties it for other widgets. The drawn copy of the material stays when material and texture are the same.
    void Begin(std::shared_ptr<Material> material, std::shared_ptr<Texture> texture);
    bool Takes(const std::shared_ptr<Material>& material, const std::shared_ptr<Texture>& texture) const {
        return material == mBase && texture == mTexture;
    }
    void Add(Widget& widget) { mWidgets.push_back(&widget); }
    const std::vector<Ref<Widget>>& Widgets() const { return mWidgets; }
    /// Called when the vertices of a widget have changed: the next Update writes the mesh anew.
    void MarkAsChanged() { mChanged = true; }
    /// Once a frame: writes the shape when it has changed, and follows the panel's layer and warp.
    void Update();

    int RenderQueue() const { return mRenderQueue; }
    void SetRenderQueue(int queue);
    int RenderingLayer() const { return mRenderingLayer; }
    void SetRenderingLayer(int layer);
    /// The copy that it draws with; the widgets' own material when it has none.
    std::shared_ptr<Material> DrawnMaterial() const { return SharedMaterial() ? SharedMaterial() : mBase; }

    const Bounds& WorldBounds() const override;
    const Mesh* ShownMesh() const override { return mMesh.get(); }
    const glm::mat4& MeshToWorld() const override;

    /// Queue numbers that are left free before it and after it, and whether the next one has another rendering layer.
    int SkippedRenderQueue = 0;
    int reserveRenderQueue = 0;
    bool layerOffset = false;

protected:
    void OnWillRender(Camera& camera) override;

private:
    void WriteMesh();
    void MakeMaterial();
    /// Sets the regions that clip it; false when there are none.
    bool SetClipping(Material& material) const;
    void SetWarp(Material& material, bool isClipped) const;

    Ref<WidgetPanel> mPanel;
    std::vector<Ref<Widget>> mWidgets;
    std::shared_ptr<Material> mBase;
    std::shared_ptr<Texture> mTexture;
    std::shared_ptr<Mesh> mMesh;
    bool mChanged = true;
    /// Whether the material was made for the warp.
    bool mIsWarped = false;
    int mRenderQueue = 3000;
    int mRenderingLayer = 0;
    mutable Bounds mBounds;

    BOOST_DESCRIBE_CLASS(WidgetDrawCall, (Renderer), (SkippedRenderQueue, reserveRenderQueue, layerOffset), (),
                         (mPanel, mRenderQueue, mRenderingLayer))
};

}  // namespace engine
