#pragma once

#include <memory>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class Material;
class RenderTexture;
class Texture;
}  // namespace engine

namespace client {

/// Puts the painting where it will lie on the card when the cards have turned, and a blurred copy of that part on a
/// mask before it. For that the canvas and the card go to their last places for a moment.
class TimelineController : public engine::Component {
public:
    // Where both end, in their parents. Of the places only x and y count.

    glm::vec3 CanvasFinalPositon{0}, CanvasFinalScale{1};
    glm::vec3 CardFinalPositon{0}, CardFinalScale{1};
    engine::Ref<engine::Node> CardTrans, CanvasTrans, MaskTrans;
    /// Copies a part, `_BaseMap_ST`, of `_BaseMap`.
    std::shared_ptr<engine::Material> blitMat;
    /// Blurs along `offsets`.
    std::shared_ptr<engine::Material> blurMat;

    /// Does nothing without a painting on the canvas.
    void SetTimelineData();
    void ClearTimelineData();

    /// The scale and offset of a texture that lies on such a part of a square around the middle.
    static glm::vec4 CenterToST(glm::vec2 center, glm::vec2 size);

protected:
    void OnDisable() override { ClearTimelineData(); }

private:
    void BlurInto(const std::shared_ptr<engine::Texture>& painting, glm::vec4 part);

    std::shared_ptr<engine::RenderTexture> LowRT;

    BOOST_DESCRIBE_CLASS(TimelineController, (Component),
                         (CanvasFinalPositon, CanvasFinalScale, CardFinalPositon, CardFinalScale, CardTrans,
                          CanvasTrans, MaskTrans, blitMat, blurMat),
                         (), ())
};

}  // namespace client
