/*
 * Holds the one open cut-scene and passes fixed steps, taps and requests for animators on to it.
 * Opening turns the music off and remembers whether it was wanted; ResetSound turns it on again,
 * but only once the cut-scene is gone. Calls such as OnFixed and Open work on a copy of the shared
 * pointer, so a cut-scene that is closed in the middle of one lives until it returns.
 */
#include "client/story/TimelineMgr.h"

#include "client/camera/CameraManager.h"
#include "client/sound/AsrManager.h"
#include "client/sound/SoundManager.h"
#include "client/story/CutScene.h"
#include "client/widgets/TypewriterEffectEx.h"
#include "engine/animate/Animator.h"
#include "engine/object/World.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

std::shared_ptr<CutScene> TimelineMgr::Shown() {
    return Instance ? Instance->mShown : nullptr;
}

void TimelineMgr::OnCreate() {
    // The manager of a game that was left for the start-up scene.
    if (Instance) {
        // Close comes before ResetSound, which does nothing while a cut-scene is shown.
        Instance->Close();
        Instance->ResetSound();
        engine::DestroyNow(Instance->GetNode());
    }
    Instance = this;
    Current = this;
    engine::World::Current().KeepThroughLoads(GetNode());
    if (blackMask) {
        blackMask->SetColor({0, 0, 0, 0});
        blackMask->GetNode().SetActive(true);
    }
}

void TimelineMgr::OnDestroy() {
    if (Current == this) Current = nullptr;
}

void TimelineMgr::OnFixed() {
    if (const auto scene = mShown) scene->OnFixed(engine::Time().delta);
}

void TimelineMgr::Open(const std::string& name, int type) {
    if (mShown) return;
    SetSound();
    CameraManager::TimelineCameraName = name;
    // Stored before Load, so whatever runs during loading already finds it through Shown.
    const auto scene = mShown = std::make_shared<CutScene>(*this, name, type);
    scene->Load();
}

void TimelineMgr::Close() {
    const auto scene = mShown;
    // The cut-scene stays shown if its Close returns false.
    if (scene && scene->Close()) mShown.reset();
}

void TimelineMgr::OnTimelineStatePlayerInput() {
    if (const auto scene = mShown) scene->OnTimelineStatePlayerInput();
}

engine::Ref<engine::Animator> TimelineMgr::GetAnimParent(int actor) {
    return mShown ? mShown->GetAnimParent(actor) : nullptr;
}

void TimelineMgr::SetSound() {
    const auto sounds = SoundManager::Instance;
    if (!sounds) return;
    // A wish left from an earlier cut-scene goes before the present switch, which this method
    // itself has turned off since.
    const bool isWanted = std::exchange(enableBGM, std::nullopt).value_or(SoundManager::EnableBGM());
    sounds->StopBGM(0);
    sounds->SetEnableBGM(false);
    enableBGM = isWanted;
}

void TimelineMgr::ResetSound() {
    const auto sounds = SoundManager::Instance;
    if (mShown || !sounds) return;
    // Taking the value out makes a second call without another SetSound do nothing.
    const bool isWanted = std::exchange(enableBGM, std::nullopt).value_or(false);
    if (!isWanted || SoundManager::EnableBGM()) return;
    sounds->SetEnableBGM(true);
    AsrManager::SetGameVolume(1);
}

}  // namespace client
