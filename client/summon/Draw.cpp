/*
 * Turns the path of the first finger over a round canvas into a painting. Each frame OnFrame maps
 * the touch to a pixel, Follow gathers samples, DrawBezier4 lays a curve between two of them, and
 * Stamp prints the brush along it into rt. Drawing runs one sample behind the finger, and
 * EndStroke adds the piece still owed. The flags nowIsTouch and lastIsTouch tell WaitForEnd of a
 * drawn piece, and it starts the timer that closes the painting once. Stamps need both materials,
 * as the load of the clearing one also creates rt.
 */
#include "client/summon/Draw.h"

#include <algorithm>

#include "client/camera/ModelCamera.h"
#include "client/lua/LuaCall.h"
#include "client/story/CutScene.h"
#include "client/story/TimelineMgr.h"
#include "client/summon/CallKnightLogic.h"
#include "engine/base/Log.h"
#include "engine/input/Input.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/RenderContext.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/widget/WidgetTexture.h"

namespace client {
namespace {

constexpr std::chrono::milliseconds RestBeforeEnd{1000};

std::shared_ptr<engine::Texture> Plain(engine::ByteColor color) {
    return std::make_shared<engine::Texture>(engine::Picture(1, 1, color));
}

// The pointer `line` is copied, not its text, so it must outlive the load, as string literals do.
// An asset that is null or no material is logged, and `loaded` does not run.
LoadTicket LoadMaterial(const std::string& name, const char* line,
                        std::function<void(const std::shared_ptr<engine::Material>&)> loaded) {
    return LoadTicket("Material/" + name, [=](const std::shared_ptr<engine::Asset>& asset) {
        const auto material = std::dynamic_pointer_cast<engine::Material>(asset);
        if (!material) return engine::LogError(std::string(line) + "Material/" + name);
        loaded(material);
    });
}

}  // namespace

void Draw::OnCreate() {
    if (!canvasRender) canvasRender = GetNode().Get<engine::MeshRenderer>();
    if (!brush) brush = Plain({255, 255, 255});
    mBrushLoad = LoadMaterial(materailPath, "Draw Materail is null ; bundle:", [this](const auto& material) {
        DrawMat = material;
        DrawMat->SetTexture("_MainTex", brush);
    });
    // The canvas starts black; a drawn piece later puts rt into this same material.
    if (const auto material = canvasRender ? canvasRender->SharedMaterial() : nullptr)
        material->SetTexture("_MainTex", Plain({0, 0, 0}));
    mClearLoad = LoadMaterial(materailPath1, "Draw Clear Materail is null ; bundle:", [this](const auto& material) {
        initMat = material;
        InitDraw();
    });
}

void Draw::OnDisable() {
    // A canvas that shows again waits anew, and the finger may come down elsewhere.
    TimeInstance::instance().UnregisterTimedEvent(std::exchange(trigger, nullptr));
    drag = false;
    dragPos.clear();
    PreSpeed = 0;
}

void Draw::InitDraw() {
    const glm::ivec2 screen = engine::ScreenSize();
    rt = std::make_shared<engine::RenderTexture>(screen.x, screen.y);
    rt->SetFilter(engine::TextureFilter::Trilinear);
    rt->SetWrap(engine::TextureWrap::Clamp);
    engine::RenderPipeline::Current().Context().Blit(Plain({0, 0, 0}), rt, initMat.get());
}

bool Draw::IsCanDraw() const {
    return CallKnightLogic::Instance && CallKnightLogic::Instance->IsCanDraw;
}

// The finger.

void Draw::OnFrame() {
    if (!IsCanDraw()) return;
    const auto& touches = engine::Input::Current().Touches();
    using engine::TouchPhase;
    // Only the first touch counts. The flag falls before EndStroke, whose last piece may raise it
    // again; the wait for the end then starts a frame later.
    if (touches.empty() || touches[0].phase == TouchPhase::Ended) {
        nowIsTouch = drag = false;
        EndStroke();
    } else if (!DrawCamera::Instance || !DrawCamera::Instance->mainCamera) {
        return;
    } else if (touches[0].phase == TouchPhase::Began || touches[0].phase == TouchPhase::Moved) {
        if (const auto sample = PaintPoint(touches[0].position)) {
            Follow(*sample);
        } else {
            // Leaving the circle ends the stroke, so coming back starts a new one instead of
            // joining the two points. nowIsTouch stays as it is: after a drawn piece the wait
            // begins only when the finger lifts.
            drag = false;
            EndStroke();
        }
    } else if (drag) {
        PreSpeed = CurrentSpeed;
    } else {
        EndStroke();
    }
    WaitForEnd();
}

std::optional<glm::vec2> Draw::PaintPoint(glm::vec2 screenPoint) const {
    const engine::Camera& camera = *DrawCamera::Instance->mainCamera;
    // ScreenToWorld needs a distance from the camera; that of the canvas puts the point at the
    // depth of the painting.
    const float depth = camera.GetNode().ToLocal(GetNode().Position()).z;
    const glm::vec2 point(GetNode().ToLocal(camera.ScreenToWorld({screenPoint, depth})));
    // The canvas is one unit wide in its own space, so this is its inscribed circle. Written as a
    // negation, the test also turns away a point that is not a number.
    if (!(glm::length(point) <= 0.5f)) return std::nullopt;
    // The window may have changed its size since.
    const glm::vec2 size = rt ? glm::vec2(rt->Width(), rt->Height()) : glm::vec2(engine::ScreenSize());
    // The local y grows upwards, that of the painting downwards: (0.25, 0.25) on 1000 by 500
    // pixels becomes (750, 125).
    return glm::vec2(point.x + 0.5f, 0.5f - point.y) * size;
}

void Draw::Follow(glm::vec2 sample) {
    const float distance = glm::distance(prePos, sample);
    if (!drag || distance > 4 * drawLerpDamp) {
        if (drag) CurrentSpeed = distance;
        prePos = sample;
        dragPos.push_back(sample);
        // For samples A, B, C and D, the piece A to B is drawn when C comes and B to C when D
        // comes. Dropping the oldest sample then leaves three, so the next piece again lies at 1
        // and 2.
        if (drag && dragPos.size() == 3) DrawBezier4(0, 1);
        if (drag && dragPos.size() == 4) {
            DrawBezier4(1, 2);
            dragPos.pop_front();
        }
        drag = true;
    }
    // Set after drawing, since DrawBezier4 blends from the speed before this sample to the new
    // one.
    PreSpeed = CurrentSpeed;
}

void Draw::EndStroke() {
    // One or two samples have drawn nothing yet, so a mere tap leaves no mark and starts no wait.
    if (dragPos.size() == 3) DrawBezier4(1, 2);
    dragPos.clear();
    PreSpeed = 0;
}

// Strokes.

void Draw::DrawBezier4(std::size_t start, std::size_t end) {
    const glm::vec2 from = dragPos[start], to = dragPos[start + 1];
    const float reach = glm::distance(from, to) * K;
    // The curve leaves along the line from the oldest sample to `to`, which takes in the bend
    // before it. Both callers pass `end` as start + 1, so it arrives along the straight line
    // between the two samples.
    const glm::vec2 leave = from + reach * engine::Normalized(to - dragPos[0]);
    const glm::vec2 arrive = to - reach * engine::Normalized(dragPos[end] - from);
    lastIsTouch = nowIsTouch = true;
    // Scripts may hide the canvas, which forgets the samples.
    if (!std::exchange(isFirstTouch, true)) LuaCall::Do(LuaFunc::NotifyCallScreenTouch);

    glm::vec2 last = to;
    for (int i = 0; i < freameCount; ++i) {
        // With a count of 2, t is 0 and 1 and the stamps fall on the samples themselves; 3 adds
        // the middle. The maximum keeps a count of 1 from dividing by zero.
        const float t = static_cast<float>(i) / static_cast<float>(std::max(freameCount - 1, 1)), u = 1 - t;
        const float speed = engine::Lerp(PreSpeed, CurrentSpeed, t);
        const glm::vec2 point = u * u * u * from + 3 * u * u * t * leave + 3 * u * t * t * arrive + t * t * t * to;
        // Stamp divides by the speed, so 0 must not reach it.
        if (speed == 0 || glm::distance(point, last) < drawLerpDamp) continue;
        Stamp(point, speed);
        last = point;
    }
    if (rt) ChangeMeshMaterialTexture(rt);
}

void Draw::Stamp(glm::vec2 place, float speed) {
    if (!rt || !DrawMat) return;
    // With minspeed 0.02, a speed of 10 gives 0.002, and speeds up to 0.02 give 1.
    DrawMat->SetFloat("_Speed", engine::Clamp01(minspeed / speed));
    DrawMat->SetVector("_Setting", Setting);
    engine::RenderContext& context = engine::RenderPipeline::Current().Context();
    const engine::RenderContext::State before = context.Save();
    context.SetTarget(rt);
    // Textures count from the bottom.
    context.SetViewport({place.x - r / 2, static_cast<float>(rt->Height()) - place.y - r / 2, r, r});
    context.DrawFullScreen(*DrawMat);
    context.Restore(before);
}

void Draw::ChangeMeshMaterialTexture(const std::shared_ptr<engine::Texture>& texture) {
    if (const auto material = canvasRender ? canvasRender->SharedMaterial() : nullptr)
        material->SetTexture("_MainTex", texture);
    if (CallKnightLogic::Instance) CallKnightLogic::Instance->SetTickBackPaint(texture);
}

// The end.

void Draw::WaitForEnd() {
    if (isHaveShowCallButton) return;
    // Drawing again cancels a running wait. The later pieces of the stroke raise lastIsTouch anew,
    // and with it the next wait.
    if (nowIsTouch && trigger) {
        TimeInstance::instance().UnregisterTimedEvent(std::exchange(trigger, nullptr));
        lastIsTouch = false;
    }
    if (!trigger && lastIsTouch && !nowIsTouch)
        trigger = TimeInstance::instance().RegisterTimedEvent(RestBeforeEnd, [this] { NotifyShowCallButton(); });
}

void Draw::NotifyShowCallButton() {
    // Not cleared again in this class, so the end is told once for each canvas. Painting is barred
    // and the picture saved before the scripts hear of it.
    isHaveShowCallButton = true;
    if (CallKnightLogic::Instance) {
        CallKnightLogic::Instance->IsCanDraw = false;
        CallKnightLogic::Instance->SaveTickBackPaint();
    }
    LuaCall::Do(LuaFunc::NotifyCallDrawEnd);
    if (const auto scene = TimelineMgr::Shown()) scene->Resume();
}

void DrawShare::OnEnable() {
    if (CallKnightLogic::Instance && targetTexture)
        targetTexture->SetMainTexture(CallKnightLogic::Instance->GetDrawTexture());
}

}  // namespace client
