/*
 * Dims the screen after a time without input and brings it back at a release. OnFrame moves the
 * deadline while something is touched or held; once it has passed and power saving is on, Dim
 * lowers the brightness, sets a frame rate of 30, turns post effects and HDR off, and loads a
 * layer that covers the screen. A release on that layer calls OnTouchOrMouseRelease, which
 * restores what Dim changed. mState keeps a second Dim from saving the dimmed values over the real
 * ones.
 */
#include "client/ui/Bright.h"

#include <algorithm>
#include <cmath>

#include "client/core/GameSetting.h"
#include "client/platform/PlatformHelper.h"
#include "client/ui/UIRootLua.h"
#include "engine/input/Input.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/widget/WidgetEventListener.h"
#include "engine/widget/WidgetPanel.h"

namespace client {
namespace {

/// The depth of the blocking layer, above every window.
constexpr int TopDepth = 1'000'000;

}  // namespace

void bright::OnStart() {
    mSysValue = PlatformHelper::GetScreenBrightness();
    ResetTimer();
}

void bright::ResetTimer() {
    mLowLightTime =
        engine::DateTime::Now() +
        static_cast<std::int64_t>(mLowLightTimeInterval * static_cast<float>(engine::DateTime::TicksPerSecond));
}

void bright::OnFrame() {
    const engine::InputState& input = engine::Input::Current().All();
    if (!input.Touches().empty() || input.AnyHeld()) ResetTimer();
    const bool isDue = mLowLightTime && engine::DateTime::Now() > *mLowLightTime;
    if (isDue && GameSetting::Instance && GameSetting::Instance->PowerSaveEnable) Dim();
}

bool bright::CanDim() const {
    return std::fabs(mSysValue - mLowValue) > 0.001f;
}

void bright::Dim() {
    // Without a deadline, OnFrame does not call this again until input has set a new one.
    mLowLightTime.reset();
    // While dimmed, the platform may report the low value; the larger one keeps the brightness to
    // return to, say 0.8 rather than 0.1.
    mSysValue = std::max(mSysValue, PlatformHelper::GetScreenBrightness());
    if (mState != BrightnessState::Normal || !CanDim()) return;
    PlatformHelper::SetScreenBrightness(mLowValue);
    mState = BrightnessState::Low;
    // Read before both are switched off, or the release would restore false.
    mOrignalPostEffect = GameSetting::EnablePostEffect();
    mOrignalHdr = GameSetting::EnableHDR();
    GameSetting::SetEnablePostEffect(false);
    GameSetting::SetEnableHDR(false);
    // ShowBlockingLayer relies on the root, so the layer is requested only when there is one.
    if (UIRootLua::Instance)
        mLayer = LoadTicket::Now("UI/BlockLayer.prefab", [this](const auto& layer) { ShowBlockingLayer(layer); });
    // The player's own choice stays in the settings.
    GameSetting::onChange(Setting::TargetFrameRate, 30);
}

void bright::OnTouchOrMouseRelease() {
    if (mState == BrightnessState::Low) {
        PlatformHelper::SetScreenBrightness(mSysValue);
        mState = BrightnessState::Normal;
        GameSetting::SetEnablePostEffect(mOrignalPostEffect);
        GameSetting::SetEnableHDR(mOrignalHdr);
        // The settings still hold the player's rate; setting it again replaces the 30 from Dim.
        GameSetting::SetFrameRate(GameSetting::FrameRate());
    }
    engine::Destroy(BlockingLayer);
    mLayer = {};
}

void bright::ShowBlockingLayer(const std::shared_ptr<engine::Asset>& layer) {
    const auto source = std::dynamic_pointer_cast<engine::Template>(layer);
    if (!source) return;
    const auto root = UIRootLua::Instance;
    BlockingLayer = engine::Instantiate(source->Root(), root->GetNode());
    BlockingLayer->SetLocalPosition({0, 0, 0});
    BlockingLayer->SetLocalScale({1, 1, 1});
    if (const auto panel = BlockingLayer->Get<engine::WidgetPanel>()) panel->SetDepth(TopDepth);

    const engine::Ref<bright> self = this;
    if (const auto trigger = BlockingLayer->GetBelow<engine::WidgetEventTrigger>(engine::Search::All))
        trigger->onRelease.push_back(std::function<void()>([self] { self->OnTouchOrMouseRelease(); }));
    // Spans the whole screen, so that the layer can be hit anywhere.
    if (const auto box = BlockingLayer->GetBelow<engine::BoxCollider>(engine::Search::All)) {
        box->center = {0, 0, 0};
        box->isTrigger = true;
        box->size = glm::vec3(root->ScreenSize(), 0);
    }
    if (const auto mask = BlockingLayer->FindPath("Mask")) mask->SetActive(false);
}

}  // namespace client
