#pragma once

#include <filesystem>
#include <optional>
#include <string>

/// Text files that scripts keep in the application's cache folder, by paths such as "Notes/Today.lua". A path that
/// leads out of that folder is refused with an exception, and nothing is touched.
namespace client::CacheFiles {

/// Makes the folders on the way.
void Write(const std::string& path, const std::string& text, bool append);
/// Nothing when there is no such file.
std::optional<std::string> Read(const std::string& path);
/// How many scripts stand directly in a folder.
int CountScripts(const std::string& folder);
/// Deletes all files that stand directly in a folder.
void DeleteFiles(const std::string& folder);

/// Whether a file is there in another folder, under the same rule. False for an empty folder path.
bool Exists(const std::filesystem::path& folder, const std::string& path);

}  // namespace client::CacheFiles
