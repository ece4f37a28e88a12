/*
 * Copies the screen into a texture and plays it as a turning page on the node's mesh. SetFlip
 * takes the copy and starts the clock; OnFrame then drives the material until the time is over and
 * drops the copy.
 */
#include "client/widgets/Flip.h"

#include "client/ui/UIRootLua.h"
#include "engine/input/Input.h"
#include "engine/object/Node.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/run/Clock.h"

namespace client {
namespace {

constexpr float SecondsOfPage = 1.5f;
const engine::PropertyId Param("_Param"), MainTex("_MainTex");

}  // namespace

void Flip::OnCreate() {
    mr = GetNode().Get<engine::MeshRenderer>();
    // The quad covers the screen, so it stays hidden until a page turns.
    if (mr) mr->SetEnabled(false);
}

void Flip::Fix() {
    if (!UIRootLua::Instance) return;
    const glm::vec2 size = UIRootLua::Instance->ScreenSize();
    GetNode().SetLocalScale({size, 357});
}

void Flip::SetFlip() {
    auto* pipeline = engine::RenderPipeline::Find();
    if (!pipeline || !mr) return;
    const auto& screen = engine::RenderDevice::Current().Screen();
    rt = std::make_shared<engine::RenderTexture>(screen->Width(), screen->Height());
    pipeline->Context().Blit(screen, rt);
    mr->OwnMaterial()->SetTexture(MainTex, rt);
    mr->SetEnabled(true);
    currentTime = 0;
}

void Flip::OnFrame() {
    // `rt` is set only after SetFlip has found `mr`, so it also tells that there is a renderer.
    // After 0.75 of the 1.5 seconds the parameter is 0.5.
    if (rt && currentTime < SecondsOfPage) {
        currentTime += engine::Time().delta;
        mr->OwnMaterial()->SetFloat(Param, currentTime / SecondsOfPage);
    } else if (rt) {
        mr->SetEnabled(false);
        mr->OwnMaterial()->SetTexture(MainTex, nullptr);
        rt = nullptr;
    }
    if (engine::Input::Current().IsPressed(engine::Key::Escape)) SetFlip();
}

}  // namespace client
