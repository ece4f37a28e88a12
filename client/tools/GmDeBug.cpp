#include "client/tools/GmDeBug.h"

#include "client/core/Define.h"
#include "client/core/Game.h"
#include "client/core/GameSetting.h"
#include "client/core/TTF.h"
#include "client/inspector/RuntimeHierarchy.h"
#include "client/lua/LuaManager.h"
#include "client/net/NetManager.h"
#include "client/platform/PlatformListener.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/vessa/Asset.h"
#include "client/tools/DebugHelper.h"
#include "client/ui/UIRootLua.h"
#include "engine/gui/FramePanel.h"
#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/RenderPipeline.h"

namespace client {

namespace {

constexpr int ScalerLevels = 6;

}  // namespace

void GmDeBug::HideUI() {
    if (!UIRootLua::Instance) return;
    engine::Node& windows = UIRootLua::Instance->GetNode();
    windows.SetActive(!windows.Active());
}

void GmDeBug::FPSUnlimit() {
    GameSetting::SetFrameRate(60);
}

void GmDeBug::ClearCache() {
    if (MBundleManager::Instace) MBundleManager::Instace->UnloadUnusedAssets();
    if (LuaState* scripts = LuaManager::State()) lua_gc(scripts->Current(), LUA_GCCOLLECT, 0);
}

void GmDeBug::Disconnect() {
    if (NetManager::client) NetManager::client->disconnectActive();
    Logger::Warn("Disconnected by a tester");
}

void GmDeBug::LOWMEMORY() {
    PlatformListener::OnLowMemory();
}

void GmDeBug::StaticCombine() {
    Game::Instance->IsStaticCombine = !Game::Instance->IsStaticCombine;
}

void GmDeBug::Batterysavetest() {
    if (DisplayAll) {
        CullingMaskList.clear();
        engine::Camera::All().ForEach([](engine::Camera& camera) {
            CullingMaskList.push_back({camera, std::exchange(camera.cullingMask, 0)});
        });
    } else {
        for (const auto& [camera, mask] : CullingMaskList)
            if (camera) camera->cullingMask = mask;
    }
    DisplayAll = !DisplayAll;
}

void GmDeBug::OpenUrl() {
    if (Define::TestAddresses.empty()) return;
    const auto index = static_cast<std::size_t>(urlIndex++) % Define::TestAddresses.size();
    engine::OpenAddress(TTF::AutoUrlHead(Define::TestAddresses[index]));
}

void GmDeBug::HDR() {
    GameSetting::SetEnableHDR(!GameSetting::EnableHDR());
}

void GmDeBug::EnablePostEffect() {
    GameSetting::SetEnablePostEffect(!GameSetting::EnablePostEffect());
}

void GmDeBug::HardwareScaler() {
    const glm::vec2 screen = engine::ScreenSize();
    if (mOriginWidth == 0) {
        // The player may have chosen a smaller one.
        const glm::vec2 shown = glm::round(screen * engine::RenderPipeline::Current().renderScale);
        mOriginWidth = static_cast<int>(shown.x);
        mOriginHeight = static_cast<int>(shown.y);
    }
    const int level = HardwareScalerLevel = (HardwareScalerLevel + 1) % ScalerLevels;
    // Rounded up.
    const auto scaled = [=](int pixels) { return level == 0 ? pixels : (pixels * level + level) / (level + 1); };
    scaleWidth = scaled(mOriginWidth);
    scaleHeight = scaled(mOriginHeight);
    GameSetting::onChange(Quality::RenderScale, static_cast<float>(scaleHeight) / screen.y);
    Logger::Debug(level == 0 ? "HandwareScaler disable!" : "HandwareScaler enable!");
}

void GmDeBug::ShowToolPanel() {
    if (!DebugHelper::helperInstance) return;
    const auto panel = DebugHelper::helperInstance->Get<engine::FramePanel>();
    panel->SetEnabled(!panel->Enabled());
}

void GmDeBug::ShowHierarchy() {
    if (RuntimeHierarchy::Instance) RuntimeHierarchy::Instance->ShowWindows();
}

void GmDeBug::ShowAssetDic() {
    for (const auto& [path, asset] : MBundleManager::Instace->AssetDic)
        engine::LogError("AssetDickey:" + path + ",AssetDicValue:" + asset->name);
}

}  // namespace client
