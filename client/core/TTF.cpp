/*
 * Joins and converts texts, searches the scene, copies and reads files and streams, and rates how
 * much the device can draw. The functions keep no state between calls: folders come from
 * engine::AppFolders() and Define, device data from engine::ThisDevice(). They report failure in
 * different ways, which callers have to know: file services log it or answer with nothing, 0 or a
 * shorter list, while DelectDir and the copy into an array throw.
 */
#include "client/core/TTF.h"

#include <fnmatch.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

#include "client/core/Define.h"
#include "client/core/Logger.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/Node.h"
#include "engine/platform/Device.h"

namespace client::TTF {
namespace {

/// In megapixels a second, by what else is known of the device.
int EstimatedFillRate(const engine::Device& device) {
    // Shader level 20 with 4 processors and 512 of graphics memory gives 2000 * 2 * 2 = 8000. The
    // lowest possible result is 1000 / 2 = 500.
    int rate = device.shaderLevel < 10 ? 1000 : device.shaderLevel < 20 ? 1300 : device.shaderLevel < 30 ? 2000 : 3000;
    if (device.processors >= 6)
        rate *= 3;
    else if (device.processors >= 3)
        rate *= 2;
    if (device.graphicsMemory >= 512)
        rate *= 2;
    else if (device.graphicsMemory <= 100)
        rate /= 2;
    return rate;
}

}  // namespace

std::string combineString(std::initializer_list<engine::FormatArgument> texts) {
    std::string joined;
    for (const auto& text : texts) joined += text.Text();
    return joined;
}

std::string PathFormat(std::string path) {
    std::ranges::replace(path, '\\', '/');
    return path;
}

std::string AutoUrlHead(const std::string& url) {
    const bool hasProtocol = url.find("http://") != url.npos || url.find("https://") != url.npos;
    return hasProtocol ? url : "http://" + url;
}

// Searches depth first: the whole tree below the first child comes before the second child, so a
// deep match there wins over a shallow one further on. An empty name finds nothing.
engine::Ref<engine::Node> FindChildTransform(const engine::Node& node, std::string_view name) {
    if (name.empty()) return nullptr;
    if (const auto found = node.FindPath(name)) return found;
    for (const auto& child : node.Children())
        if (const auto found = FindChildTransform(*child, name)) return found;
    return nullptr;
}

void CopyLuaDatabase(std::string_view name) {
    const auto target = Define::AutoUpdateDownLoadPath() / name;
    // An existing target is kept whatever it contains, so a changed packaged file does not replace
    // it.
    if (std::filesystem::exists(target)) return;
    const auto source = engine::AppFolders().packaged / name;
    const auto bytes = engine::ReadFile(source);
    if (bytes && engine::WriteFile(target, *bytes)) {
        engine::LogError("andorid luadatabase File Copy Ok" + source.string());
        return;
    }
    engine::LogError(bytes ? "cannot write " + target.string() : "cannot read " + source.string());
    engine::LogError("andorid luadatabase File Copy Error" + source.string());
}

std::optional<std::string> GetStringFromPackage(std::string_view path) {
    static constexpr std::string_view root = "assets/";
    // From "x/assets/a/b.txt" the entry is "assets/a/b.txt" and the place inside the packaged
    // folder "a/b.txt". A path without the root is used whole for both.
    const auto begin = path.find(root);
    const auto entry = begin == path.npos ? path : path.substr(begin);
    const auto inside = begin == path.npos ? path : entry.substr(root.size());
    const auto file = engine::PathBelow(engine::AppFolders().packaged, inside);
    const auto text = file ? engine::ReadFile(*file) : std::nullopt;
    if (!text) {
        Logger::Error("GetStringFromPackage error , filepath:{0}", entry);
        return std::nullopt;
    }
    // Trimming comes before the test, so a file with nothing left after it counts as empty.
    const auto trimmed = engine::Trimmed(*text);
    if (!trimmed.empty()) return std::string(trimmed);
    Logger::Error("parse int from file error , path:{0}", path);
    return std::nullopt;
}

double GetFileSize(const std::filesystem::path& file) {
    std::error_code error;
    const auto bytes = std::filesystem::file_size(file, error);
    // 1025 bytes give 2. An empty file gives 0 just as an error does, so the result cannot tell
    // them apart.
    return error ? 0 : std::ceil(static_cast<double>(bytes) / 1024);
}

void DelectDir(const std::filesystem::path& folder) {
    for (const auto& entry : std::filesystem::directory_iterator(folder)) std::filesystem::remove_all(entry.path());
}

std::vector<std::filesystem::path> GetFiles(const std::filesystem::path& folder, const std::string& pattern) {
    std::vector<std::filesystem::path> files, folders;
    std::error_code ignored;
    // With an error code, a folder that cannot be opened yields an empty loop instead of an
    // exception.
    for (const auto& entry : std::filesystem::directory_iterator(folder, ignored)) {
        if (entry.is_directory(ignored))
            folders.push_back(entry.path());
        else if (fnmatch(pattern.c_str(), entry.path().filename().c_str(), 0) == 0)
            files.push_back(entry.path());
    }
    // Subfolders are searched after the loop, so files of a folder come before those of the
    // folders below it.
    for (const auto& below : folders) std::ranges::copy(GetFiles(below, pattern), std::back_inserter(files));
    return files;
}

void MemStreamCopy(std::istream& input, std::ostream& output) {
    // The last read usually comes up short and fails, but gcount() still holds what it got. For
    // 40000 bytes the pieces are 32768 and 7232; the next read gets 0 and ends the loop.
    std::array<char, 32768> piece;
    while (input.read(piece.data(), piece.size()) || input.gcount() > 0) output.write(piece.data(), input.gcount());
}

void MemStreamCopy(std::istream& input, std::span<char> data) {
    input.read(data.data(), static_cast<std::streamsize>(data.size()));
    // A stream shorter than the array has already failed here: it passes without an exception and
    // leaves the rest of the array as it was. After an exact fit, peek() meets the end. With one
    // byte more the array is full before the exception is thrown.
    if (input && input.peek() != std::istream::traits_type::eof())
        throw std::length_error("The stream is longer than the array.");
}

// The tolerance is absolute. From 128 upwards neighbouring floats lie further apart than it, so
// only identical values pass there. NaN equals nothing.
bool IsFloatAEqualB(float a, float b) {
    return std::fabs(a - b) < 0.00001f;
}

// Leaves out y: (0, 5, 0) and (3, 9, 4) are 5 apart.
float Vector3PlaneDistance(glm::vec3 first, glm::vec3 second) {
    return std::hypot(first.x - second.x, first.z - second.z);
}

int CalcQualityLevel() {
    const engine::Device& device = engine::ThisDevice();
    // A negative fill rate means that it is unknown.
    const int fill = device.fillRate < 0 ? EstimatedFillRate(device) : device.fillRate;
    const double need = (static_cast<double>(device.screenWidth) * device.screenHeight + 120000) * 0.00003;
    static constexpr std::array<int, 3> thresholds{0, 30, 60};
    // The level is the index of the first threshold whose demand reaches the fill rate, or 3 when
    // none does. At 1920x1080 need is about 65.8, so the demands are 0, 1974 and 3948: a rate of
    // 3000 gives level 2, one of 8000 level 3. Level 0 takes a reported rate of 0, as estimates
    // are higher.
    const auto enough = std::ranges::find_if(thresholds, [&](int threshold) { return threshold * need >= fill; });
    const int level = static_cast<int>(enough - thresholds.begin());
    Logger::Debug("-------------------------shaderLevel {0},cpus {1}, vram {2}", device.shaderLevel, device.processors,
                  device.graphicsMemory);
    Logger::Debug("-------------------------{0}x{1} need {2} has {3} = {4} level", device.screenWidth,
                  device.screenHeight, need, fill, level);
    return level;
}

}  // namespace client::TTF
