/*
 * Brings the client from its first scene to the updater's window. OnStart or the platform's
 * agreement calls startup, which replaces any earlier attempt with a new StartRoutine. The routine
 * waits for the bundles, loads the tables and the window's template, and hands its results to
 * AutoUpdateLogic. Failures go through Recover, which tries again without updates if it can and
 * otherwise leaves a message and the quit button.
 */
#include "client/update/GameStart.h"

#include <utility>

#include "client/core/Define.h"
#include "client/core/Game.h"
#include "client/core/Logger.h"
#include "client/platform/PlatformListener.h"
#include "client/resources/LoadTicket.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/vessa/Assets.h"
#include "client/tables/Table.h"
#include "client/ui/UIRootLua.h"
#include "client/update/AutoUpdateLogic.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetTweener.h"

namespace client {

void GameStart::OnCreate() {
    Game::Instance->closeDownload();
    Instance = this;
    SetStartEnable(true);
    PlatformListener::onAgreement.Add(this, [this](bool isAgreed) { OnAgreement(isAgreed); });
}

void GameStart::OnDestroy() {
    PlatformListener::onAgreement.Remove(this);
}

void GameStart::OnStart() {
    Define::InitGameVersion();
    MBundleManager::Instace->LoadInitialize();
    // There the client starts once the player has accepted the platform's agreement.
    const bool isAwaited = !Define::channel.empty() && Define::channel == Define::AgreementChannel;
    // Reading the flag also clears it, so an agreement noted earlier counts for one start only.
    const bool isAgreed = std::exchange(sIsAgreed, false);
    // OnAgreement may already have begun the start before this runs.
    if (mHasBegun || (isAwaited && !isAgreed)) return;
    mHasBegun = true;
    startup(true, 0);
}

/// The platform may tell it again, and also where nobody waits for it. Whoever has declined may still agree.
void GameStart::OnAgreement(bool isAgreed) {
    if (mHasBegun) return;
    // A refusal starts the updater too, with success false, but leaves mHasBegun unset. A later
    // agreement therefore gets through and starts it again with success.
    mHasBegun = isAgreed;
    startup(isAgreed, isAgreed ? 1 : 0);
}

void GameStart::startup(bool success, int wait) {
    isGoingOn = true;
    // The old window and the old routine go first, so that two attempts never run side by side.
    // StartRoutine itself comes here as well, directly or through Recover, and must return right
    // afterwards.
    engine::Destroy(mUpdater);
    mStart.Stop();
    mStart = engine::Start(this, StartRoutine(success, wait));
}

void GameStart::SetStartEnable(bool shown) {
    if (!Instance || !Instance->startTip) return;
    Instance->startTip->GetNode().SetActive(shown);
    if (Instance->tween) Instance->tween->ResetPlay();
}

void GameStart::SetStartTip(const std::string& text) {
    if (Instance && Instance->startTip) Instance->startTip->SetText(text);
}

void GameStart::PlaceWindow(engine::Node& window) {
    // The parent is set first because the local position and scale are relative to it.
    window.SetParent(UIRoot);
    window.SetLocalPosition(glm::vec3(0));
    window.SetLocalScale(glm::vec3(1));
    UIRootLua::ResolutionFix(window);
    UIRootLua::InitDictionaryLable(window);
}

engine::Routine GameStart::StartRoutine(bool success, int wait) {
    // Polled once per frame. A recorded failure ends the routine, since IsInitOver might then
    // never come.
    while (!MBundleManager::Instace->IsInitOver) {
        if (const std::string& failure = MBundleManager::Instace->InitFailure; !failure.empty()) {
            Show("The bundles cannot be read: " + failure);
            co_return;
        }
        co_await engine::NextFrame();
    }
    // One second after an agreement, none in the other cases.
    co_await engine::RealSeconds(wait);
    Table::InitForLoading();
    // Without its texts the updater would ask the player in empty boxes.
    if (vessa::Assets::HasDamagedUpdates() && MBundleManager::Instace->StartWithoutUpdates()) {
        // A fresh start leads back to the wait for the bundles above. If the manager declines to
        // start without updates, the routine simply goes on.
        startup(success, 0);
        co_return;
    }
    bool hasArrived = false;
    std::shared_ptr<engine::Asset> asset;
    // The references stay valid while the routine is suspended, because its locals live in the
    // coroutine's frame. The flag is separate from the asset, as a failed load arrives as null and
    // would otherwise be awaited forever.
    const auto arrive = [&](const std::shared_ptr<engine::Asset>& loaded) {
        hasArrived = true;
        asset = loaded;
    };
    LoadTicket load("UI2/AutoUpdate", arrive);
    const auto isThere = [&] { return hasArrived; };
    co_await engine::Until(isThere);
    const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
    if (!source) {
        Recover("The updater's window is missing; bundle:UI2/AutoUpdate", success);
        co_return;
    }
    mUpdater = engine::Instantiate(source->Root());
    PlaceWindow(*mUpdater);
    if (const auto updater = mUpdater->Get<AutoUpdateLogic>()) {
        // The ticket moves into the window, which keeps it until OnDestroy; left here, it would
        // end with this routine.
        updater->load = std::move(load);
        updater->sdkSuccess = success;
    }
}

void GameStart::Recover(const std::string& line, bool success) {
    SetStartEnable(true);
    // The message is shown only when no start without updates is possible.
    if (MBundleManager::Instace->StartWithoutUpdates()) return startup(success, 0);
    Show(line);
}

void GameStart::Show(const std::string& failure) {
    // From here the start no longer counts as running, until another call of startup.
    isGoingOn = false;
    Logger::Error("{0}", failure);
    SetStartTip(failure);
    if (quitButton) quitButton->SetActive(true);
}

}  // namespace client
