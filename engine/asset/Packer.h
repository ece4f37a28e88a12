#pragma once

#include <filesystem>
#include <string>

namespace engine {

/// Turns the content tree below `content` ("Assets/Res/…") into bundles in the folder `out`: one for each folder that
/// holds files, one for each scene, the platform manifest "AssetBundles" and the loader manifest "manifest.bundle".
/// What has not changed since the last time is left as it is. False, after log lines, when two files of one bundle have
/// the same name or something cannot be written.
bool Pack(const std::filesystem::path& content, const std::filesystem::path& out);

/// The bundle that holds a scene, by its name below the resource folder without the ending.
std::string BundleOfScene(const std::string& scene);

}  // namespace engine
