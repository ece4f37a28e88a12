/*
 * Runs the four hook-up functions in a fixed order: interface, scenes, loading and script API.
 */
#include "client/app/Connections.h"

#include "client/loading/SceneOver.h"
#include "client/scenes/SceneTypes.h"
#include "client/scriptapi/EngineFunction.h"
#include "client/ui/UiStart.h"

namespace client {

void ConnectParts() {
    ConnectUi();
    ConnectScenes();
    ConnectLoading();
    ConnectScriptApi();
}

}  // namespace client
