/*
 * Keeps tuned flights as small JSON files, one per name, by default in a folder below the
 * application's. Read and Write both find the file through FileOf, which throws for a name it
 * cannot place there. The marks in the name decide which fields are written, while reading takes
 * whatever is present.
 */
#include "client/tracks/TrackRecord.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"

namespace client {
namespace {

std::filesystem::path FileOf(const std::string& name, const std::filesystem::path& folder = TrackRecord::Folder) {
    // Folder begins with a slash; joined as it is, an absolute path would replace the application
    // folder, so relative_path drops its root.
    const auto file = engine::PathBelow(engine::AppFolders().application / folder.relative_path(), name + ".txt");
    if (!file) throw std::invalid_argument("\"" + name + "\" cannot be the name of a flight");
    return *file;
}

}  // namespace

TrackRecord TrackRecord::Read(const std::string& name) {
    const auto file = FileOf(name);
    const auto text = engine::ReadFile(file);
    const auto json = text ? engine::ParseJson(*text, file.string()) : nullptr;
    if (!json) throw std::runtime_error("There is no flight " + name);
    return {.speed = json->value("speed", 0.0f),
            .flyDis = json->value("flyDis", 0.0f),
            .radius = json->value("radius", 0.0f),
            .speedRotate = json->value("speedRotate", 0.0f),
            .bezierTrackName = json->value("bezierTrackName", ""),
            .angleRange = json->value("angleRange", 0.0f),
            .num = json->value("num", 0)};
}

bool TrackRecord::Write(const std::string& name, const std::string& folder) const {
    const std::filesystem::path file = FileOf(name, folder);
    engine::Json json = {{"speed", speed}};
    // Values of a kind that the name does not mark are dropped, and come back at their defaults.
    if (Is(name, Rotate)) json.update({{"flyDis", flyDis}, {"radius", radius}, {"speedRotate", speedRotate}});
    if (Is(name, Bezier)) json.update({{"bezierTrackName", bezierTrackName}, {"angleRange", angleRange}, {"num", num}});
    if (engine::WriteFile(file, json.dump() + "\n")) return true;
    engine::LogError(file.string() + " cannot be written");
    return false;
}

}  // namespace client
