/*
 * Works out where the loader's files are, on disk and on the server, by placing a platform name
 * between a base folder or address and the file name. GetPlatform supplies that name to
 * updatePath, GetDownloadURL and GetWebUrlFromDataPath, so all three follow the delegate when one
 * is set. The remaining functions hash a file and test paths and addresses.
 */
#include "client/resources/vessa/Utility.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <utility>

#include "engine/base/Digest.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/platform/Device.h"

namespace client::vessa {

std::string Utility::GetPlatform() {
    if (getPlatformDelegate) return getPlatformDelegate();
    const std::string& system = engine::ThisDevice().system;
    const std::string_view name = GetPlatformForAssetBundles(system);
    // A system missing from the table is its own folder name: "Linux" stays "Linux", while "Mac OS
    // X" becomes "OSX".
    return name.empty() ? system : std::string(name);
}

std::string_view Utility::GetPlatformForAssetBundles(std::string_view system) {
    constexpr std::pair<std::string_view, std::string_view> names[] = {
        {"Mac OS X", "OSX"}, {"Windows", "Windows"}, {"iOS", "iOS"}, {"Android", "Android"}, {"Emscripten", "WebGL"}};
    for (const auto& [known, name] : names)
        if (known == system) return name;
    return {};
}

std::string Utility::updatePath() {
    return (engine::AppFolders().persistent / AssetBundles / GetPlatform()).string() + "/";
}

std::string Utility::GetDownloadURL(const std::string& fileName) {
    return (std::filesystem::path(downloadURL) / GetPlatform() / fileName).string();
}

std::string Utility::GetWebUrlFromDataPath(const std::string& fileName) {
    return (std::filesystem::path(dataPath) / AssetBundles / GetPlatform() / fileName).string();
}

std::string Utility::GetWebUrlFromStreamingAssets(const std::string& fileName) {
    const std::string updated = updatePath() + fileName;
    // An updated file hides the packaged one of the same name. The fallback path has no platform
    // folder in it.
    return Exists(updated) ? updated : (engine::AppFolders().packaged / fileName).string();
}

std::string Utility::GetMD5HashFromFile(const std::string& fileName) {
    const auto digest = engine::Md5OfFile(fileName);
    if (!digest) engine::LogError("GetMD5HashFromFile(" + fileName + ") The file cannot be read.");
    return digest.value_or("");
}

bool Utility::IsUrl(std::string_view path) {
    constexpr std::array<std::string_view, 5> schemes{"http://", "https://", "file://", "ftp://", "jar:file://"};
    return std::any_of(schemes.begin(), schemes.end(),
                       [&](std::string_view scheme) { return path.starts_with(scheme); });
}

bool Utility::Exists(const std::string& path) {
    // With an error code the check does not throw: a path that cannot be examined counts as
    // absent.
    std::error_code ignored;
    return std::filesystem::is_regular_file(path, ignored);
}

}  // namespace client::vessa
