/*
 * Turns the last drawn frame into a texture for the share window and a JPEG in the shared storage.
 * CaptureScreenShotSave starts a routine that waits for the frame, keeps the texture, asks for the
 * storage permission and then writes the file. ScreenShotShare reads the texture through the
 * shared Instance, so a picture must be taken before its window is enabled.
 */
#include "client/platform/ScreenShotSave.h"

#include <stdexcept>

#include "client/lua/LuaCall.h"
#include "client/platform/UsePermission.h"
#include "engine/base/DateTime.h"
#include "engine/base/Files.h"
#include "engine/base/Format.h"
#include "engine/platform/Plugin.h"
#include "engine/render/Display.h"
#include "engine/render/Picture.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/Texture.h"
#include "engine/widget/WidgetTexture.h"

namespace client {
namespace {

constexpr int JpegQuality = 30;

/// The player's shared storage; empty where the application's own folder lies elsewhere.
std::string StorageRoot() {
    const std::string folder = engine::AppFolders().persistent.string();
    // "/storage/emulated/0/Android/data/app/files" gives "/storage/emulated/0/", with the slash
    // that Capture relies on when it appends the folder.
    const auto end = folder.find("Android");
    return end == std::string::npos ? std::string() : folder.substr(0, end);
}

}  // namespace

std::string ScreenShotSave::GetCurTime() {
    const engine::DateTime now = engine::DateTime::Now();
    const auto parts = now.Split();
    // Capture uses this as a file name, hence the hyphens in the time. The last field is the rest
    // of the current second in units of 1000 ticks.
    return engine::Format("{0:D4}-{1:D2}-{2:D2} {3:D2}-{4:D2}-{5:D2}-{6:D4}",
                          {parts.year, parts.month, parts.day, parts.hour, parts.minute, parts.second,
                           now.Ticks() % engine::DateTime::TicksPerSecond / 1000});
}

void ScreenShotSave::CaptureScreenShotSave() {
    engine::Start(this, Capture());
}

engine::Routine ScreenShotSave::Capture() {
    co_await engine::EndOfFrame();
    const engine::Picture picture = engine::Display::LastFrame();
    const std::string bytes = engine::WriteJpeg(picture, JpegQuality);
    // Kept before the storage is looked at, so the share window has its picture even when nothing
    // can be saved.
    targetTexture = std::make_shared<engine::Texture>(picture);
    const std::string root = StorageRoot();
    if (root.empty()) co_return;

    const std::string file = root + "Pictures/Screenshots/" + GetCurTime() + ".jpg";
    const auto save = [this, file, bytes](bool) { SaveScreenShot(file, bytes); };
    const auto deny = [] { LuaCall::Do(LuaFunc::NotifyShotDenied); };
    co_await AndroidHelper::usePermission("android.permission.WRITE_EXTERNAL_STORAGE", save, deny);
}

void ScreenShotSave::SaveScreenShot(const std::filesystem::path& file, const std::string& bytes) {
    // Throwing here keeps the media scan and the script notice for files that were really written.
    if (!engine::WriteFile(file, bytes)) throw std::runtime_error("The picture of the screen cannot be written");
    engine::Plugin::Current().ScanMedia(file.string());
    LuaCall::Do(LuaFunc::NotifyShotSaveOver, file.string());
}

void ScreenShotShare::OnEnable() {
    if (!ScreenShotSave::Instance || !ScreenShotSave::Instance->GetShotTexture()) return;
    const glm::vec2 screen = engine::ScreenSize();
    // The height stays and the width follows the screen: 2000 by 1000 with a height of 300 gives
    // 600.
    targetTexture->SetWidth(static_cast<int>(screen.x / screen.y * static_cast<float>(targetTexture->Height())));
    targetTexture->SetMainTexture(ScreenShotSave::Instance->GetShotTexture());
}

}  // namespace client
