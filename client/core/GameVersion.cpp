#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "client/core/Define.h"
#include "client/core/GameSetting.h"
#include "client/core/GameUtils.h"
#include "client/core/Logger.h"
#include "client/core/TTF.h"
#include "engine/base/Files.h"
#include "engine/base/Numbers.h"
#include "engine/base/Replacement.h"
#include "engine/base/Text.h"

namespace client::Define {
namespace {

/// The fields of a version file. Its one line holds language, platform, channel, big version, small version.
struct GameVersion {
    std::filesystem::path file;
    std::string text;
    std::vector<std::string> fields;
    std::array<std::int64_t, 3> numbers;
};

/// Nothing, after an error line, when it is damaged.
std::optional<GameVersion> ParseVersion(const std::filesystem::path& file, const std::string& content) {
    // Editors like to add the end of the line.
    const std::string text = content.substr(0, content.find_first_of("\r\n"));
    GameVersion version{file, text, engine::Split(text, ','), {}};
    if (version.fields.size() != 5) {
        Logger::Error("Game.ver, version info format error, versionInfo:{0}", text);
        return std::nullopt;
    }
    const auto parts = engine::Split(version.fields[3], '.');
    for (std::size_t i = 0; i < version.numbers.size(); ++i) {
        const auto number = i < parts.size() ? engine::ParseInteger(parts[i]) : std::nullopt;
        if (!number) {
            Logger::Error("发生异常no version number: {0}", version.fields[3]);
            return std::nullopt;
        }
        version.numbers[i] = *number;
    }
    return version;
}

/// Compares each part by itself: 1.3.0 is not as new as 1.2.5.
bool IsAsNew(const GameVersion& version, const GameVersion& other) {
    return std::ranges::equal(version.numbers, other.numbers, std::greater_equal<>());
}

void WipeUpdates(const std::filesystem::path& folder) {
    auto files = TTF::GetFiles(folder, "*");
    // The version goes first: without it the next start drops what is left if this one is cut off.
    std::ranges::partition(files, [](const auto& file) { return file.filename() == GameVerFileName; });
    for (const auto& file : files) {
        Logger::Info("delete: {0}", file.string());
        std::error_code error;
        if (!std::filesystem::remove(file, error)) Logger::Error("cannot delete {0}", file.string());
    }
}

/// The version left by the last update, if it is as new as the package.
std::optional<GameVersion> ReadUpdated(const std::filesystem::path& outside,
                                       const std::optional<GameVersion>& packaged) {
    const auto text = engine::ReadFile(outside);
    const auto updated = text ? ParseVersion(outside, engine::DecodeText(*text)) : std::nullopt;
    return updated && (!packaged || IsAsNew(*updated, *packaged)) ? updated : std::nullopt;
}

/// The version of the updates or, when there are none as new as the package, that of the package. Files of older
/// updates are deleted then.
std::optional<GameVersion> ReadVersionInfo() {
    const auto inside = engine::AppFolders().packaged / GameVerFileName;
    const auto outside = AutoUpdateDownLoadPath() / GameVerFileName;
    const auto packaged = ParseVersion(inside, GameUtils::GetFileStr(inside));
    if (const auto text = engine::ReadFile(outside))
        Logger::Error("outVersionPath:{0},inVersionPath:{1},outVersion{2}", outside.string(), inside.string(), *text);
    if (const auto updated = ReadUpdated(outside, packaged)) return updated;
    if (!packaged) {
        Logger::Error("Can't find versionConfig \r\n{0}\r\n{1}", outside.string(), inside.string());
        return std::nullopt;
    }
    WipeUpdates(AutoUpdateDownLoadPath());
    // Left there, so that the next start keeps what is downloaded until then.
    TTF::CopyLuaDatabase(GameVerFileName);
    return packaged;
}

std::string ReadSvnVersionInfo() {
    const auto outside = AutoUpdateDownLoadPath() / svnFileName;
    const auto inside = engine::AppFolders().packaged / svnFileName;
    std::string text = engine::ReadFile(outside).value_or("");
    if (text.empty()) text = GameUtils::GetFileStr(inside);
    if (text.empty()) Logger::Error("Can't find svnConfig \r\n{0}\r\n{1}", outside.string(), inside.string());
    Logger::Info("Read svn Info = {0}", text);
    return text;
}

}  // namespace

void UndoUnfinishedUpdate() {
    const auto folder = AutoUpdateDownLoadPath();
    if (engine::Replacement::Undo(folder)) return;
    // Without the version all updates are dropped: better than files of two versions.
    std::error_code error;
    std::filesystem::remove(folder / GameVerFileName, error);
    // What still waits to come back would fail every later update.
    if (!error) engine::Replacement::Keep(folder);
}

void InitGameVersion() {
    const auto version = ReadVersionInfo();
    // Only now: the updates that brought another revision may just have been deleted.
    const std::string revision = ReadSvnVersionInfo();
    if (!version) {
        Logger::Error("Get Version Error!!!");
        return;
    }
    Logger::Info("ReadVersionInfo = {0} {1}", version->text, version->file.string());
    const auto& fields = version->fields;
    GameSetting::Channel = fields[2];
    SetGameVersion(fields[0], fields[1], fields[2], fields[3], fields[4], revision);
}

bool HasUpdates() {
    const auto inside = engine::AppFolders().packaged / GameVerFileName;
    const auto text = engine::ReadFile(inside);
    const auto packaged = text ? ParseVersion(inside, engine::DecodeText(*text)) : std::nullopt;
    return ReadUpdated(AutoUpdateDownLoadPath() / GameVerFileName, packaged).has_value();
}

void DropUpdates() {
    WipeUpdates(AutoUpdateDownLoadPath());
    InitGameVersion();
}

}  // namespace client::Define
