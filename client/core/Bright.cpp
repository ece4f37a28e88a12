/*
 * Dims the screen after a time without input and restores it when the player releases a touch on a
 * covering layer. OnStart notes the brightness and sets a deadline, OnFrame moves the deadline on
 * while there is input, and Dim runs once it has passed. Dim lowers brightness and quality and
 * loads the layer, whose trigger leads to OnTouchOrMouseRelease, which undoes both. mState ties
 * these steps together: it is Low only between dimming and release.
 */
#include "client/core/Bright.h"

#include <algorithm>
#include <cmath>

#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "engine/input/Input.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Device.h"
#include "engine/widget/WidgetEventListener.h"
#include "engine/widget/WidgetHooks.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetRoot.h"

namespace client {
namespace {

/// Above every window.
constexpr int TopDepth = 1'000'000;

float Brightness() {
    // Without a hook for it, the brightness counts as 1.
    return Game::Links.screenBrightness ? Game::Links.screenBrightness() : 1;
}

void SetBrightness(float value) {
    if (Game::Links.setScreenBrightness) Game::Links.setScreenBrightness(value);
}

void Unload(const char* path) {
    if (const auto& unload = engine::WidgetHooks::Current().unload) unload(path);
}

engine::Ref<engine::WidgetRoot> WindowRoot() {
    const auto node = Game::Links.windowRoot();
    return node ? node->Get<engine::WidgetRoot>() : nullptr;
}

}  // namespace

void bright::OnStart() {
    mSysValue = Brightness();
    ResetTimer();
}

void bright::ResetTimer() {
    // The interval is in seconds and is converted to ticks, so 60 gives 60 * TicksPerSecond.
    mLowLightTime =
        engine::DateTime::Now() +
        static_cast<std::int64_t>(mLowLightTimeInterval * static_cast<float>(engine::DateTime::TicksPerSecond));
}

void bright::OnFrame() {
    const auto& input = engine::Input::Current();
    if (!input.Touches().empty() || input.AnyHeld()) ResetTimer();
    // An empty deadline is not due. Dim empties it, so dimming is tried once for each idle spell
    // until input sets a new one.
    const bool isDue = mLowLightTime && engine::DateTime::Now() > *mLowLightTime;
    if (isDue && GameSetting::Instance && GameSetting::Instance->PowerSaveEnable) Dim();
}

bool bright::CanDim() const {
    // A screen that is already within 0.001 of the low value is left alone.
    return std::fabs(mSysValue - mLowValue) > 0.001f;
}

void bright::Dim() {
    mLowLightTime.reset();
    // Takes over a brightness that was raised since the last reading: with 0.5 stored and 0.8 now,
    // 0.8 is what the release restores.
    mSysValue = std::max(mSysValue, Brightness());
    if (mState != BrightnessState::Normal || !CanDim()) return;
    SetBrightness(mLowValue);
    mState = BrightnessState::Low;
    // Both choices must be noted before they are switched off below, because the release sets them
    // back from these fields.
    mOrignalPostEffect = GameSetting::EnablePostEffect();
    mOrignalHdr = GameSetting::EnableHDR();
    GameSetting::SetEnablePostEffect(false);
    GameSetting::SetEnableHDR(false);
    LoadBlockingLayer();
    // The player's own choice stays in the settings.
    GameSetting::Sink.Tell(Quality::TargetFrameRate, 30);
}

void bright::OnTouchOrMouseRelease() {
    if (mState == BrightnessState::Low) {
        SetBrightness(mSysValue);
        mState = BrightnessState::Normal;
        GameSetting::SetEnablePostEffect(mOrignalPostEffect);
        GameSetting::SetEnableHDR(mOrignalHdr);
        // Dim told the sink 30 without changing the setting, so setting the stored rate again
        // brings the player's choice back.
        GameSetting::SetFrameRate(GameSetting::FrameRate());
    }
    if (!BlockingLayer) return;
    engine::Destroy(BlockingLayer);
    Unload(LayerPath);
}

void bright::LoadBlockingLayer() {
    const auto& load = engine::WidgetHooks::Current().load;
    if (BlockingLayer || !load || !WindowRoot()) return;
    // The layer may arrive later than this call, so the callback holds a reference to the
    // component and tests it before use.
    const engine::Ref<bright> self = this;
    load(LayerPath, [self](const std::shared_ptr<engine::Asset>& layer) {
        if (self) self->ShowBlockingLayer(layer);
    });
}

void bright::ShowBlockingLayer(const std::shared_ptr<engine::Asset>& layer) {
    const auto source = std::dynamic_pointer_cast<engine::Template>(layer);
    const auto root = WindowRoot();
    if (!source) return;
    // The brightness may have been restored while the layer was loading. Showing it then would
    // block a normal screen, so the asset is released instead.
    if (!root || mState != BrightnessState::Low) return Unload(LayerPath);
    BlockingLayer = engine::Instantiate(source->Root(), root->GetNode());
    BlockingLayer->SetLocalPosition({0, 0, 0});
    BlockingLayer->SetLocalScale({1, 1, 1});
    // Drawn above the other windows, so that it covers them while the screen is dim.
    if (const auto panel = BlockingLayer->Get<engine::WidgetPanel>()) panel->SetDepth(TopDepth);

    const engine::Ref<bright> self = this;
    if (const auto trigger = BlockingLayer->GetBelow<engine::WidgetEventTrigger>(engine::Search::All))
        trigger->onRelease.push_back(std::function<void()>([self] { self->OnTouchOrMouseRelease(); }));
    if (const auto box = BlockingLayer->GetBelow<engine::BoxCollider>(engine::Search::All)) {
        const engine::Device& device = engine::ThisDevice();
        const auto height = static_cast<float>(root->ActiveHeight());
        // The root has a fixed height and the width follows the shape of the screen: a height of
        // 720 on 1920 by 1080 gives 1280. The lower limit of 1 avoids a division by zero.
        const auto width =
            height * static_cast<float>(device.screenWidth) / static_cast<float>(std::max(device.screenHeight, 1));
        box->center = {0, 0, 0};
        box->isTrigger = true;
        box->size = {width, height, 0};
    }
    if (const auto mask = BlockingLayer->FindPath("Mask")) mask->SetActive(false);
}

}  // namespace client
