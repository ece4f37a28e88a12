#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace client::vessa {

/// Where the loader's files and its servers are.
class Utility {
public:
    /// The loader's own update folder and the bundle with the platform manifest are both named so.
    static constexpr std::string_view AssetBundles = "AssetBundles";
    static constexpr std::string_view AssetsManifestAsset = "Assets/Res/VessaConfig/Manifest.asset";
    /// The bundle that holds it.
    static constexpr std::string_view ManifestBundle = "manifest.bundle";

    /// The folder of the packaged bundles.
    static inline std::string dataPath;
    /// Taken from the loader manifest when empty.
    static inline std::string downloadURL;
    static inline std::function<std::string()> getPlatformDelegate;

    /// Ends with a separator.
    static std::string updatePath();
    static std::string GetPlatform();
    /// The name of a system where bundles are kept for each. Empty for those that have none.
    static std::string_view GetPlatformForAssetBundles(std::string_view system);
    static std::string GetRelativePath4Update(const std::string& path) { return updatePath() + path; }
    static std::string GetDownloadURL(const std::string& fileName);
    static std::string GetWebUrlFromDataPath(const std::string& fileName);
    static std::string GetWebUrlFromStreamingAssets(const std::string& fileName);
    /// Empty, after one log line, when the file cannot be read.
    static std::string GetMD5HashFromFile(const std::string& fileName);

    static bool IsUrl(std::string_view path);
    /// Whether there is such a file: a folder, which an archive may have made there, does not count.
    static bool Exists(const std::string& path);
};

}  // namespace client::vessa
