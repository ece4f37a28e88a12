/*
 * Works out how the painted canvas and the card overlap at the end of the timeline, and gives the
 * result to the materials. SetTimelineData moves both nodes to their last places, measures them
 * there, has BlurInto fill LowRT with a soft copy, and sets textures and offsets on the card and
 * the mask. The nodes return when it ends, but the settings and LowRT stay until
 * ClearTimelineData.
 */
#include "client/summon/TimelineController.h"

#include "client/summon/CallKnightLogic.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/render/RenderContext.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"

namespace client {

using engine::Node;

namespace {

/// Holds a node at another place for as long as this lives.
class Moved {
public:
    // Keeps the node's own z, so only x and y of `place` matter. The destructor puts the old place
    // and scale back on every way out of the scope, which is why copying is barred.
    Moved(Node& node, glm::vec3 place, glm::vec3 scale)
        : mNode(node), mPlace(node.LocalPosition()), mScale(node.LocalScale()) {
        node.SetLocalPosition({place.x, place.y, mPlace.z});
        node.SetLocalScale(scale);
    }
    ~Moved() {
        mNode.SetLocalPosition(mPlace);
        mNode.SetLocalScale(mScale);
    }
    Moved(const Moved&) = delete;
    Moved& operator=(const Moved&) = delete;

private:
    Node& mNode;
    glm::vec3 mPlace, mScale;
};

engine::Ref<engine::MeshRenderer> RendererOf(const engine::Ref<Node>& node) {
    return node ? node->Get<engine::MeshRenderer>() : nullptr;
}

void LogVector(const char* label, glm::vec4 vector) {
    engine::LogInfo(std::string("draw====== ") + label +
                    engine::Format("({0:N5},{1:N5},{2:N5},{3:N5})", {vector.x, vector.y, vector.z, vector.w}));
}

}  // namespace

// Maps the part onto 0 to 1. With center 0.25 and size 0.5 the scale is 2 and the offset -1: the
// part's left edge, at 0.5 of the square, lands on 0 and its right edge, at 1, on 1. No side of
// `size` may be 0.
glm::vec4 TimelineController::CenterToST(glm::vec2 center, glm::vec2 size) {
    return {1.0f / size, 0.5f - center / size - 0.5f / size};
}

void TimelineController::SetTimelineData() {
    const auto canvas = RendererOf(CanvasTrans), card = RendererOf(CardTrans), mask = RendererOf(MaskTrans);
    const auto canvasMaterial = canvas ? canvas->SharedMaterial() : nullptr;
    const auto painting = canvasMaterial ? canvasMaterial->GetTexture("_MainTex") : nullptr;
    // RendererOf gives null for a missing node, so passing this line also means that all three
    // nodes exist.
    if (!painting || !card || !card->SharedMaterial() || !mask || !blitMat || !blurMat) return;
    // Everything measured below depends on these two moves, so both must live to the end of the
    // method.
    const Moved movedCanvas(*CanvasTrans, CanvasFinalPositon, CanvasFinalScale);
    const Moved movedCard(*CardTrans, CardFinalPositon, CardFinalScale);

    // The canvas as the card sees it…
    const glm::vec2 cardScale(CardTrans->Scale()), canvasScale(CanvasTrans->Scale());
    const glm::vec2 center(CardTrans->ToLocal(CanvasTrans->Position()));
    // The canvas's extent in units of the card: for unturned nodes of world scale 2 and 4 it is
    // 0.5.
    const glm::vec2 size(CardTrans->ToLocal(CardTrans->Position() + CanvasTrans->Scale()));
    // … and the same part as the canvas sees it.
    const glm::vec3 middle = CardTrans->ToWorld({center, 0});
    const glm::vec2 worldSize = cardScale * size;
    const glm::vec2 boxCenter(CanvasTrans->ToLocal(middle)), boxSize = worldSize / canvasScale;
    const glm::vec4 st = CenterToST(boxCenter, boxSize), drawSetting = CenterToST(center, size);
    // The inverse of `st`: a scale of 2 with offset -1 becomes a scale of 0.5 with offset 0.5.
    const glm::vec4 canvasSetting(1 / st.x, 1 / st.y, -st.z / st.x, -st.w / st.y);
    LogVector("center:", {center, 0, 0});
    LogVector("size:", {size, 0, 0});
    LogVector("boxCanvaCenter:", {boxCenter, 0, 0});
    LogVector("boxCanvaSize:", {boxSize, 0, 0});
    LogVector("st_canvasTex 1:", st);
    LogVector("st_canvasTex 2:", canvasSetting);

    BlurInto(painting, canvasSetting);
    if (CallKnightLogic::Instance) CallKnightLogic::Instance->SetCallBackPaint(painting, drawSetting, canvasSetting);
    card->Block().SetVector("_DrawMap_ST", drawSetting);
    card->Block().SetVector("_CavansSetting", canvasSetting);
    card->Block().SetTexture("_DrawMap", painting);

    // The mask takes a world size through its local scale, so the parent's scale is divided out: 2
    // under a parent of 4 gives 0.5. It keeps its own depth.
    const glm::vec2 parentScale(MaskTrans->Parent() ? MaskTrans->Parent()->Scale() : glm::vec3(1));
    MaskTrans->SetPosition({middle.x, middle.y, MaskTrans->Position().z});
    MaskTrans->SetLocalScale({worldSize / parentScale, 1});
    mask->Block().SetTexture("_BaseMap", LowRT);
}

void TimelineController::BlurInto(const std::shared_ptr<engine::Texture>& painting, glm::vec4 part) {
    // One step is a pass along x into `other` and one along y back, so the result ends in LowRT.
    // The offsets are 1/256 and then 2/256, one and two pixels of this texture.
    constexpr int Size = 256, Steps = 2;
    if (!LowRT) {
        LowRT = std::make_shared<engine::RenderTexture>(Size, Size);
        LowRT->SetFilter(engine::TextureFilter::Trilinear);
    }
    engine::RenderContext& context = engine::RenderPipeline::Current().Context();
    blitMat->SetVector("_BaseMap_ST", part);
    blitMat->SetTexture("_BaseMap", painting);
    context.Blit(painting, LowRT, blitMat.get());
    const auto other = engine::RenderTexture::GetTemporary(Size, Size);
    for (int step = 1; step <= Steps; ++step) {
        const float distance = static_cast<float>(step) / Size;
        blurMat->SetVector("offsets", {distance, 0, 0, 0});
        context.Blit(LowRT, other, blurMat.get());
        blurMat->SetVector("offsets", {0, distance, 0, 0});
        context.Blit(other, LowRT, blurMat.get());
    }
    engine::RenderTexture::ReleaseTemporary(other);
}

void TimelineController::ClearTimelineData() {
    // Drops the values set on the two renderers before LowRT goes, so the mask no longer refers to
    // it; the next BlurInto makes a new one.
    for (const auto& renderer : {RendererOf(CardTrans), RendererOf(MaskTrans)})
        if (renderer) renderer->Block().Clear();
    LowRT.reset();
}

}  // namespace client
