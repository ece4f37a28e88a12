#pragma once

#include <deque>
#include <memory>
#include <string>

#include "client/core/TimeDispatcher.h"
#include "client/resources/LoadTicket.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class Material;
class MeshRenderer;
class RenderTexture;
class Texture;
class WidgetTexture;
}  // namespace engine

namespace client {

/// The canvas on which the player paints with a finger, seen through DrawCamera. A second after the last stroke the
/// painting is done: it is kept, and the cut-scene that waited for it goes on.
class Draw : public engine::Component {
public:
    /// The side of a stamp, in pixels.
    float r = 100;
    /// Stamps for each piece of a stroke.
    int freameCount = 2;
    /// How far the curve of a piece follows those beside it.
    float K = 0.33f;
    /// The least way between two stamps, in pixels.
    float drawLerpDamp = 0.02f;
    /// The faster the finger, the weaker the stamp: from this speed on, in pixels a frame.
    float minspeed = 0.02f;
    /// For the brush's shader.
    glm::vec4 Setting{0.011f, 0.022f, 0.226f, 8.4f};
    /// White without one.
    std::shared_ptr<engine::Texture> brush;
    /// Null: the renderer of the same node.
    engine::Ref<engine::MeshRenderer> canvasRender;
    /// What strokes are painted with, and what the canvas is cleared with: names below "Material".
    std::string materailPath = "Draw.mat", materailPath1 = "DrawClear.mat";

    // Templates name these, but nothing needs them.

    engine::Ref<engine::WidgetTexture> image;
    engine::Color color;
    float BloomScale = 1;

protected:
    void OnCreate() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    void InitDraw();
    bool IsCanDraw() const;
    /// In pixels from the top left of the painting; empty outside of the round canvas.
    std::optional<glm::vec2> PaintPoint(glm::vec2 screenPoint) const;

    void Follow(glm::vec2 sample);
    void EndStroke();
    /// Draws the piece of the stroke from the sample `start` to the next one; `end` gives its direction there.
    void DrawBezier4(std::size_t start, std::size_t end);
    void Stamp(glm::vec2 place, float speed);
    void ChangeMeshMaterialTexture(const std::shared_ptr<engine::Texture>& texture);
    void WaitForEnd();
    void NotifyShowCallButton();

    std::shared_ptr<engine::Material> DrawMat, initMat;
    LoadTicket mBrushLoad, mClearLoad;
    std::shared_ptr<engine::RenderTexture> rt;

    bool drag = false;
    /// The last samples of the stroke, three at most between two frames.
    std::deque<glm::vec2> dragPos;
    glm::vec2 prePos{0};
    /// Speed of the finger, in pixels a frame.
    float PreSpeed = 0, CurrentSpeed = 0;

    /// Something was drawn since the finger last went up, and since the last wait for the end.
    bool nowIsTouch = false, lastIsTouch = false;
    bool isFirstTouch = false;
    bool isHaveShowCallButton = false;
    TimeDispatcher::Handle trigger;

    BOOST_DESCRIBE_CLASS(Draw, (Component),
                         (r, freameCount, K, drawLerpDamp, minspeed, Setting, brush, canvasRender, materailPath,
                          materailPath1, image, color, BloomScale),
                         (), ())
};

/// Shows the painting in a window.
class DrawShare : public engine::Component {
public:
    engine::Ref<engine::WidgetTexture> targetTexture;

protected:
    void OnEnable() override;

private:
    BOOST_DESCRIBE_CLASS(DrawShare, (Component), (targetTexture), (), ())
};

}  // namespace client
