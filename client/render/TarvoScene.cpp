/*
 * Listens for loaded scenes and changed shadow quality while enabled, and then sets the
 * characters' shadows up again. Each event first turns the shadow light and hands the blob shadows
 * their parent node; all but the plain load event then also fire onShadowReset. CreateBlobShadow
 * stands apart from this and serves callers that want a single shadow.
 */
#include "client/render/TarvoScene.h"

#include "client/core/EventSystem.h"
#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/render/BlobShadow.h"
#include "client/render/VolumeComponents.h"
#include "engine/object/Node.h"

namespace client {

void TarvoScene::OnCreate() {
    if (Game::Instance) SceneRoot = GetNode();
}

void TarvoScene::OnEnable() {
    EventSystem& events = EventSystem::Instance();
    // The handlers hold this object, so an event added here must also go into the list in
    // OnDisable.
    events.RegEventExt(EventID::Event_SceneLoadOver, this, [this](std::uint64_t) { OnInitShadow(); });
    events.RegEventExt(EventID::Event_SceneLoadOverUnload, this, [this](std::uint64_t) { ResetShadow(); });
    events.RegEventExt(EventID::Event_QualityShadowUpdate, this, [this](std::uint64_t) { ResetShadow(); });
}

void TarvoScene::OnDisable() {
    for (const EventID id :
         {EventID::Event_SceneLoadOver, EventID::Event_SceneLoadOverUnload, EventID::Event_QualityShadowUpdate})
        EventSystem::Instance().RemoveEventExt(id, this);
}

void TarvoScene::OnDestroy() {
    BlobShadow::Clear();
}

void TarvoScene::OnInitShadow() {
    ResetDynamicShadow();
    if (Game::Instance) BlobShadow::ResetParentNode(Game::Instance->ShadowRoot);
}

engine::Ref<BlobShadow> TarvoScene::CreateBlobShadow(engine::Ref<engine::Node> shadowRoot, float size) {
    if (!shadowRoot) {
        Logger::Warn("CreateBlobShadow Faild shadowRoot is null");
        return nullptr;
    }
    auto shadow = shadowRoot->Get<BlobShadow>();
    // Only an enabled shadow counts as present; a disabled one is used again below.
    if (shadow && shadow->Enabled()) {
        Logger::Warn("CreateBlobShadow Faild shadowRoot.GetComponent<BlobShadow>()  is not  null");
        return nullptr;
    }
    if (!shadow) shadow = shadowRoot->Add<BlobShadow>();
    // The size changes while the shadow is off, so that enabling it, new or reused, starts with
    // the new size.
    shadow->SetEnabled(false);
    shadow->size = size;
    shadow->SetEnabled(true);
    return shadow;
}

void TarvoScene::ResetShadow() {
    // Runs before the signal, so listeners find the light and the parent node already set.
    OnInitShadow();
    onShadowReset();
}

void TarvoScene::ResetDynamicShadow() {
    if (!Game::Instance || !Game::Instance->volume || !Game::Instance->volume->sharedProfile) return;
    if (const auto light = Game::Instance->volume->sharedProfile->Find<RoleLight>())
        light->ShadowRotation.Override(GameSetting::GetDynamicCamRotate());
}

}  // namespace client
