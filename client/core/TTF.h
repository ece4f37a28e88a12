#pragma once

#include <filesystem>
#include <initializer_list>
#include <istream>
#include <optional>
#include <ostream>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Format.h"
#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
}

/// Small services for texts, files and places in the scene.
namespace client::TTF {

/// Joins texts and numbers; what is missing counts as empty.
std::string combineString(std::initializer_list<engine::FormatArgument> texts);
/// Replaces every "\" by "/".
std::string PathFormat(std::string path);
/// With "http://" in front, unless the address names a protocol.
std::string AutoUrlHead(const std::string& url);

/// A child by name or "a/b" path; else the same search in each child, in order.
engine::Ref<engine::Node> FindChildTransform(const engine::Node& node, std::string_view name);

/// Copies a packaged file into the folder for updates, unless one is there. It appears whole or not at all.
void CopyLuaDatabase(std::string_view name);
/// The text of a file that came with the application, by a path with "assets/" in it; nothing, after an error line,
/// when it is missing or empty.
std::optional<std::string> GetStringFromPackage(std::string_view path);

/// In kilobytes, rounded up; 0 for a missing file.
double GetFileSize(const std::filesystem::path& file);
/// Empties a folder, which stays. Throws what the system says.
void DelectDir(const std::filesystem::path& folder);
/// Files whose name fits a pattern such as "*.log", here and in all folders below. What cannot be read is passed over.
std::vector<std::filesystem::path> GetFiles(const std::filesystem::path& folder, const std::string& pattern);

void MemStreamCopy(std::istream& input, std::ostream& output);
/// Throws std::length_error when the stream does not fit.
void MemStreamCopy(std::istream& input, std::span<char> data);

bool IsFloatAEqualB(float a, float b);
/// The horizontal distance.
float Vector3PlaneDistance(glm::vec3 first, glm::vec3 second);

/// Estimates how much the device can draw, from 0, the weakest, to 3.
int CalcQualityLevel();

}  // namespace client::TTF
