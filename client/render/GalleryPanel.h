#pragma once

#include <memory>

#include "engine/object/Component.h"

namespace engine {
class Camera;
class Material;
class RenderFeature;
}  // namespace engine

namespace client {

class CameraStackData;

/// Shows what the camera stack can do, one thing after the other, and brings a stack for that.
class GalleryPanel : public engine::Component {
public:
    std::shared_ptr<CameraStackData> stack;
    engine::Ref<engine::Camera> viewer;
    /// Each child is one exhibit. Some names switch on more than their node: see the table in GalleryPanel.cpp.
    engine::Ref<engine::Node> exhibits;
    // Of the view that shows how often each pixel is drawn.
    std::shared_ptr<engine::Material> opaqueMaterial, transparentMaterial;

protected:
    void OnStart() override;
    void OnGui() override;

private:
    struct Extra;
    static const Extra Extras[];

    void Show(engine::Ref<engine::Node> exhibit);
    void ShowOverdraw(bool isOn);

    engine::Ref<engine::Node> mShown;
    std::shared_ptr<engine::RenderFeature> mOverdraw;

    BOOST_DESCRIBE_CLASS(GalleryPanel, (Component), (stack, viewer, exhibits, opaqueMaterial, transparentMaterial), (),
                         ())
};

}  // namespace client
