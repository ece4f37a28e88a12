#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <set>
#include <string>
#include <string_view>

namespace engine {

using Json = nlohmann::ordered_json;

/// Allows comments. Null, after one log line, for text that is no JSON or is nested too deeply.
std::shared_ptr<const Json> ParseJson(std::string_view text, const std::string& file);

/// All string values; the names of fields are not among them.
std::set<std::string> TextsIn(const Json& json);

}  // namespace engine
