#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <set>
#include <string>
#include <string_view>

namespace engine {

using Json = nlohmann::ordered_json;

/// Comments are allowed. Null, after one log line, for text that is no JSON or whose parts stand too deep in each
/// other.
std::shared_ptr<const Json> ParseJson(std::string_view text, const std::string& file);

/// All texts in it but the names of the fields.
std::set<std::string> TextsIn(const Json& json);

}  // namespace engine
