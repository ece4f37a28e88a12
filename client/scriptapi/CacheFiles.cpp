/*
 * Reads, writes, counts and deletes files for scripts, each path first passing through Resolve,
 * which throws before the disk is changed. FilesIn lists a folder for CountScripts and
 * DeleteFiles, without descending into subfolders.
 */
#include "client/scriptapi/CacheFiles.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>
#include <vector>

#include "engine/base/Files.h"
#include "engine/base/Text.h"

namespace client::CacheFiles {
namespace {

namespace fs = std::filesystem;

fs::path Resolve(const std::string& path, const fs::path& folder = engine::AppFolders().cache) {
    fs::path relative;
    bool climbs = false;
    for (const std::string& piece : engine::Split(path, '/')) {
        // Empty pieces are dropped, so a leading or doubled slash has no effect:
        // "/Notes//Today.lua" means "Notes/Today.lua".
        if (!piece.empty()) relative /= piece;
        // Any ".." is refused, even in "Notes/../Today.lua", which would stay inside.
        climbs |= piece == "..";
    }
    const auto full = climbs ? std::nullopt : engine::PathBelow(folder, relative);
    if (!full) throw std::invalid_argument("The path leads out of its folder: " + path);
    return *full;
}

std::vector<fs::path> FilesIn(const std::string& folder) {
    std::vector<fs::path> files;
    const fs::path full = Resolve(folder);
    if (!fs::is_directory(full)) return files;
    for (const fs::directory_entry& entry : fs::directory_iterator(full))
        if (!entry.is_directory()) files.push_back(entry.path());
    return files;
}

}  // namespace

void Write(const std::string& path, const std::string& text, bool append) {
    const fs::path file = Resolve(path);
    if (!append) {
        // In one step: where there is no room for the new text the old one stays.
        if (!engine::WriteFile(file, text)) throw std::runtime_error("The file cannot be written: " + path);
        return;
    }
    fs::create_directories(file.parent_path());
    engine::OutputFile output(file, engine::OutputFile::Content::Kept);
    // The length before writing is where the file is cut off again if the write fails.
    const auto length = static_cast<std::uintmax_t>(output.Length());
    try {
        output.Write(text);
    } catch (...) {
        // Without the half that had room a script can simply try again.
        std::error_code ignored;
        // The error code keeps a failed cut from throwing in place of the first exception.
        fs::resize_file(file, length, ignored);
        throw;
    }
}

std::optional<std::string> Read(const std::string& path) {
    const fs::path file = Resolve(path);
    // A missing file or a folder gives nothing, while a file that is there but cannot be read
    // throws.
    if (!fs::is_regular_file(file)) return std::nullopt;
    auto bytes = engine::ReadFile(file);
    if (!bytes) throw std::runtime_error("The file cannot be read: " + path);
    return engine::DecodeText(std::move(*bytes));
}

int CountScripts(const std::string& folder) {
    const auto files = FilesIn(folder);
    // The ending is compared exactly, so "A.LUA" does not count.
    return static_cast<int>(std::ranges::count(files, ".lua", &fs::path::extension));
}

void DeleteFiles(const std::string& folder) {
    // The list is complete before the first file goes, so no folder is changed while it is walked.
    for (const fs::path& file : FilesIn(folder)) fs::remove(file);
}

bool Exists(const fs::path& folder, const std::string& path) {
    return !folder.empty() && fs::is_regular_file(Resolve(path, folder));
}

}  // namespace client::CacheFiles
