#include "client/render/TarvoScene.h"

#include "client/core/EventSystem.h"
#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "client/render/VolumeComponents.h"

namespace client {

void TarvoScene::OnEnable() {
    EventSystem& events = EventSystem::Instance();
    events.RegEventExt(EventID::Event_SceneLoadOver, this, [this](std::uint64_t) { OnInitShadow(); });
    events.RegEventExt(EventID::Event_SceneLoadOverUnload, this, [this](std::uint64_t) { ResetShadow(); });
    events.RegEventExt(EventID::Event_QualityShadowUpdate, this, [this](std::uint64_t) { ResetShadow(); });
}

void TarvoScene::OnDisable() {
    for (const EventID id :
         {EventID::Event_SceneLoadOver, EventID::Event_SceneLoadOverUnload, EventID::Event_QualityShadowUpdate})
        EventSystem::Instance().RemoveEventExt(id, this);
}

void TarvoScene::ResetShadow() {
    OnInitShadow();
    onShadowReset();
}

void TarvoScene::ResetDynamicShadow() {
    if (!Game::Instance || !Game::Instance->volume || !Game::Instance->volume->sharedProfile) return;
    if (const auto light = Game::Instance->volume->sharedProfile->Find<RoleLight>())
        light->ShadowRotation.Override(GameSetting::GetDynamicCamRotate());
}

}  // namespace client
