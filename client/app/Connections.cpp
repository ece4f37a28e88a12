#include "client/app/Connections.h"

#include "client/loading/SceneOver.h"
#include "client/lua/LuaManager.h"
#include "client/platform/PlatformListener.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/UpdateLinks.h"
#include "client/scenes/SceneTypes.h"
#include "client/scriptapi/EngineFunction.h"
#include "client/tables/Table.h"
#include "client/ui/UiStart.h"
#include "client/update/CdnBases.h"
#include "client/update/GameStart.h"
#include "engine/asset/AssetKinds.h"
#include "engine/object/Node.h"

namespace client {
namespace {

/// Texts are read once and copied: their bundle need not stay.
std::shared_ptr<engine::TextAsset> LoadText(const std::string& path) {
    std::shared_ptr<engine::TextAsset> text;
    if (!MBundleManager::Instace) return text;
    MBundleManager::Instace->LoadSync(path, [&text](const std::shared_ptr<engine::Asset>& asset) {
        text = std::dynamic_pointer_cast<engine::TextAsset>(asset);
    });
    MBundleManager::Instace->Unload(path);
    return text;
}

void ConnectTexts() {
    Table::Source = LoadText;
    LuaManager::LoadAsset = [](const std::string& name) -> std::optional<std::string> {
        const auto text = LoadText(name);
        if (!text) return std::nullopt;
        return text->Bytes();
    };
}

void ConnectUpdater() {
    PlatformListener::SetUpdateCDNPath = CdnBases::SetUpdateCDNPath;
    PlatformListener::startup = [](bool isAgreed) {
        if (GameStart::Instance) GameStart::Instance->startup(isAgreed, isAgreed);
    };
    UpdateLinks& links = UpdateLinks::Current();
    links.SetStartTip = [](const std::string& text) {
        if (GameStart::Instance) GameStart::Instance->SetStartTip(text);
    };
    links.SetStartEnable = [](bool shown) {
        if (GameStart::Instance) GameStart::Instance->SetStartEnable(shown);
    };
    links.PlaceWindow = [](engine::Ref<engine::Node> window) {
        if (GameStart::Instance) GameStart::Instance->PlaceWindow(*window);
    };
}

}  // namespace

void ConnectParts() {
    ConnectTexts();
    ConnectUpdater();
    ConnectUi();
    ConnectScenes();
    ConnectLoading();
    ConnectScriptApi();
}

}  // namespace client
