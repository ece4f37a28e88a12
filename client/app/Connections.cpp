#include "client/app/Connections.h"

#include "client/loading/SceneOver.h"
#include "client/platform/PlatformListener.h"
#include "client/scenes/SceneTypes.h"
#include "client/scriptapi/EngineFunction.h"
#include "client/ui/UiStart.h"
#include "client/update/CdnBases.h"
#include "client/update/GameStart.h"

namespace client {
namespace {

void ConnectUpdater() {
    PlatformListener::SetUpdateCDNPath = CdnBases::SetUpdateCDNPath;
    PlatformListener::startup = [](bool isAgreed) {
        if (GameStart::Instance) GameStart::Instance->startup(isAgreed, isAgreed);
    };
}

}  // namespace

void ConnectParts() {
    ConnectUpdater();
    ConnectUi();
    ConnectScenes();
    ConnectLoading();
    ConnectScriptApi();
}

}  // namespace client
