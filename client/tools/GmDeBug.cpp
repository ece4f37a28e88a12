/*
 * Carries out the developers' operations: switches for windows, cameras and render settings, and
 * dumps of what the assets take in memory. Most switches flip a state that is kept in static
 * members or in the game's settings, so a second call undoes the first, whichever button made it.
 * The memory dumps share one path: a list of assets of one class is turned into text by Dump and
 * appended to a file by OutputFileAppend.
 */
#include "client/tools/GmDeBug.h"

#include <filesystem>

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
#include "engine/animate/AnimationClip.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/DateTime.h"
#include "engine/base/Files.h"
#include "engine/gui/FramePanel.h"
#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/RenderPipeline.h"
#include "engine/render/Texture.h"

namespace client {

namespace {

constexpr int ScalerLevels = 6;

std::string Now() {
    const auto now = engine::DateTime::Now().Split();
    return engine::Format("{0:D4}-{1:D2}-{2:D2} {3:D2}:{4:D2}:{5:D2}",
                          {now.year, now.month, now.day, now.hour, now.minute, now.second});
}

}  // namespace

void GmDeBug::HideUI() {
    if (!UIRootLua::Instance) return;
    engine::Node& windows = UIRootLua::Instance->GetNode();
    windows.SetActive(!windows.Active());
}

// Both calls are toggles, so each is made only when its part is hidden; otherwise it would hide
// it.
void GmDeBug::ShowEverything() {
    if (UIRootLua::Instance && !UIRootLua::Instance->GetNode().Active()) HideUI();
    if (!DisplayAll) Batterysavetest();
}

void GmDeBug::FPSUnlimit() {
    GameSetting::SetFrameRate(60);
}

void GmDeBug::ClearCache() {
    if (MBundleManager::Instace) MBundleManager::Instace->UnloadUnusedAssets();
    // Asks Lua for a full collection, and is skipped while there is no script state.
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

// The first call saves each camera's mask and sets it to 0, the second puts the masks back.
// DisplayAll tells which of the two is due.
void GmDeBug::Batterysavetest() {
    if (DisplayAll) {
        // Masks from an earlier round must not be restored over newer ones.
        CullingMaskList.clear();
        engine::Camera::All().ForEach([](engine::Camera& camera) {
            CullingMaskList.push_back({camera, std::exchange(camera.cullingMask, 0)});
        });
    } else {
        // A camera may have gone since its mask was saved. Cameras that came later are not in the
        // list and keep their own mask.
        for (const auto& [camera, mask] : CullingMaskList)
            if (camera) camera->cullingMask = mask;
    }
    DisplayAll = !DisplayAll;
}

void GmDeBug::OpenUrl() {
    // Also keeps the remainder below from dividing by zero.
    if (Define::TestAddresses.empty()) return;
    // Goes round: with 3 addresses the calls open 0, 1, 2 and then 0 again.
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
    // Taken once, before the first scaling. Later calls reckon from this size, or each step would
    // shrink a picture that is already small.
    if (mOriginWidth == 0) {
        // The player may have chosen a smaller one.
        const glm::vec2 shown = glm::round(screen * engine::RenderPipeline::Current().renderScale);
        mOriginWidth = static_cast<int>(shown.x);
        mOriginHeight = static_cast<int>(shown.y);
    }
    // Runs through 1 to 5 and back to 0, which gives the original size. Level n keeps n/(n+1) of
    // it: 1080 becomes 540 at level 1 and 720 at level 2.
    const int level = HardwareScalerLevel = (HardwareScalerLevel + 1) % ScalerLevels;
    // Rounded up.
    const auto scaled = [=](int pixels) { return level == 0 ? pixels : (pixels * level + level) / (level + 1); };
    scaleWidth = scaled(mOriginWidth);
    scaleHeight = scaled(mOriginHeight);
    // The setting is a share of the screen, not of the original picture. If the player had 864 of
    // 1080 lines, level 1 gives 432 and thus 0.4, not 0.5.
    GameSetting::onChange(Setting::RenderScale, static_cast<float>(scaleHeight) / screen.y);
    Logger::Debug(level == 0 ? "HandwareScaler disable!" : "HandwareScaler enable!");
}

// The panel sits on the overlay's node, so nothing happens before the overlay has been made.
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

void GmDeBug::GetRuntimeMemoryAll() {
    GetTextureMemory();
    GetAudioClipMemory();
    GetMeshMemory();
    GetAnimationClipMemory();
}

void GmDeBug::GetTextureMemory() {
    GetRuntimeMemory<engine::Texture>("RuntimeTextureMemory.txt");
}

void GmDeBug::GetAudioClipMemory() {
    GetRuntimeMemory<engine::AudioClip>("RuntimeAudioMemory.txt");
}

void GmDeBug::GetMeshMemory() {
    GetRuntimeMemory<engine::Mesh>("RuntimeMeshMemory.txt");
}

void GmDeBug::GetAnimationClipMemory() {
    GetRuntimeMemory<engine::AnimationClip>("RuntimeAnimationMemory.txt");
}

// Writes a heading with the time, a line for each asset and the total. Sizes are bytes divided by
// 1024 * 1024, so 3145728 bytes count as 3. The sum adds the unrounded values, not the shortened
// ones that are printed.
void GmDeBug::Dump(const std::string& kind, const std::vector<UsedMemory>& used, const std::string& fileName) {
    constexpr double megabyte = 1024 * 1024;
    std::string text = kind + " - " + Now() + "\n";
    double sum = 0;
    for (const auto& [name, bytes] : used) {
        const double size = static_cast<double>(bytes) / megabyte;
        text += engine::Format("\t{0} object ({1}) using: {2}MB\n", {kind, name, static_cast<float>(size)});
        sum += size;
    }
    text += engine::Format("\t{0} total using memory: {1}MB\n", {kind, sum});
    OutputFileAppend(engine::AppFolders().persistent / "Debug", fileName, text);
}

void GmDeBug::OutputFileAppend(const std::string& folder, const std::string& fileName, const std::string& content) {
    constexpr const char* byteOrderMark = "\uFEFF";
    const std::filesystem::path path(folder);
    // Leaves folders that exist as they are, and throws if one cannot be made.
    std::filesystem::create_directories(path);
    {
        // The block closes the file before the log reports it as done.
        engine::OutputFile file(path / fileName, engine::OutputFile::Content::Kept);
        // Earlier dumps are kept, so the mark is written only into an empty file and stands once,
        // at its start.
        file.Write((file.Length() == 0 ? byteOrderMark : "") + content);
        file.Flush();
    }
    engine::LogInfo(fileName + " update complite");
}

}  // namespace client
