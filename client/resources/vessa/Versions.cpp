/*
 * Keeps a table of versions in memory and, as key=value lines, in download.txt in the update
 * folder. Load replaces the table with the file's content and Save writes the whole table back, so
 * changes made by Set or Clear outlast the run only after a Save.
 */
#include "client/resources/vessa/Versions.h"

#include "client/core/Logger.h"
#include "client/resources/vessa/Utility.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"

namespace client::vessa {
namespace {

std::string VersionFile() {
    return Utility::GetRelativePath4Update("download.txt");
}

}  // namespace

void Versions::Load() {
    data.clear();
    // A missing file reads as empty text and leaves an empty table.
    for (const std::string& line : engine::Split(engine::ReadFile(VersionFile()).value_or(""), '\n')) {
        const auto parts = engine::Split(line, '=');
        if (parts.size() < 2) continue;
        // The first value of a repeated key stays, and reading ends there.
        if (!data.emplace(parts[0], parts[1]).second)
            return Logger::Error("{0} names twice {1}", VersionFile(), parts[0]);
    }
}

void Versions::Save() {
    std::string text;
    for (const auto& [key, value] : data) text += key + "=" + value + "\n";
    if (!engine::WriteFile(VersionFile(), text)) Logger::Error("{0} cannot be written", VersionFile());
}

std::string Versions::Get(const std::string& key) {
    const auto found = data.find(key);
    return found == data.end() ? std::string() : found->second;
}

}  // namespace client::vessa
