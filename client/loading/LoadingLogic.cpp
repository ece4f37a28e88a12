/*
 * Runs the loading screen in two modes that share one `Content` node and one picture ticket. Each
 * public show method fills its widgets first and then calls `ShowLoading`, which picks the mode
 * and starts the time that `HideLoading` logs.
 */
#include "client/loading/LoadingLogic.h"

#include "client/core/Logger.h"
#include "client/story/TimelineMgr.h"
#include "client/tables/TableHelper.h"
#include "client/ui/UIRootLua.h"
#include "engine/base/Log.h"
#include "engine/render/Texture.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

void LoadingLogic::OnCreate() {
    Instance = this;
    KeepFromFirstFight(InitFightResList);
    HideLoading();
    // The handler goes through `Instance` and not `this`, so it serves the current screen and does
    // nothing when there is none.
    UIRootLua::onLoadingOver.Add(&Instance, [] {
        if (Instance) Instance->HideLoading();
    });
}

void LoadingLogic::ShowLoading(bool isCharacterMode) {
    progressBar->SetActive(false);
    loadingTexture->SetActive(true);
    normalMode->SetActive(!isCharacterMode);
    characterMode->SetActive(isCharacterMode);
    DtLoadingShow = engine::Time().Real();
    Content->SetActive(true);
}

void LoadingLogic::ShowLoadingNormalMode(const std::string& picName, int dicId) {
    // `picName` and `dicId` are captured by reference, so the callback must run within this call.
    // If the picture is missing, the tip stays as it was, but the screen is still shown.
    mPicture = LoadTicket::Now(picName, [&](const std::shared_ptr<engine::Asset>& asset) {
        if (!asset) return engine::LogError("bundle:" + picName + " load Failed");
        if (const auto picture = std::dynamic_pointer_cast<engine::Texture>(asset)) loadingTex->SetMainTexture(picture);
        if (const auto tip = TTF::getLocalText(dicId))
            loadingTip->SetText(*tip);
        else
            engine::LogError("loading 配置字典ID Dictionary表没有 " + std::to_string(dicId));
    });
    const auto windows = UIRootLua::Instance;
    if (windows && windows->UiCamera) windows->UiCamera->SetActive(true);
    ShowLoading(false);
}

void LoadingLogic::ShowLoadingCharacterMode(bool switchCharacter, const Character& character) {
    switchGroup->SetActive(switchCharacter);
    Character shown = character;
    // The depth is fixed at 1 whatever the caller passes, on a copy because `character` is const.
    shown.position.z = 1;
    ShowCharacter(shown);
    ShowLoading(true);
}

void LoadingLogic::HideLoading() {
    const auto cutScenes = TimelineMgr::Instance;
    if (TimelineMgr::IsPlaying() && cutScenes->timelineUI) cutScenes->timelineUI->SetActive(true);
    Content->SetActive(false);
    // The widgets let go of their pictures before the ticket does, so none is left showing a
    // released one.
    for (const auto texture : {loadingTex, roleTexture_1, roleTexture_2}) texture->SetMainTexture(nullptr);
    mPicture = {};
    Logger::Warn("loading 时间 --- {0}", engine::Time().Real() - DtLoadingShow);
}

}  // namespace client
