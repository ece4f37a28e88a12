/*
 * Parses JSON into a shared, read-only tree and collects the strings in one. ParseJson turns each
 * parse failure into a log line that names `file`, and a null pointer.
 */
#include "engine/base/Json.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "engine/base/Log.h"

namespace engine {
namespace {

/// Nested values are read by recursion: a damaged file must not use up the stack.
constexpr int DeepestLevel = 500;

void AddTexts(const Json& json, std::set<std::string>& texts) {
    if (json.is_string()) texts.insert(json.get<std::string>());
    // Walking an object yields its values, so field names stay out. The depth of this recursion is
    // that of the tree.
    if (json.is_structured())
        for (const Json& value : json) AddTexts(value, texts);
}

}  // namespace

std::shared_ptr<const Json> ParseJson(std::string_view text, const std::string& file) {
    const auto checkLevel = [](int level, Json::parse_event_t, Json&) {
        // Thrown from inside the parser, this ends the parse at the first level beyond the limit
        // and reaches the handler below.
        if (level > DeepestLevel) throw std::runtime_error("its parts stand too deep in each other");
        return true;
    };
    try {
        return std::make_shared<const Json>(
            Json::parse(text, checkLevel, /*allow_exceptions=*/true, /*ignore_comments=*/true));
    } catch (const std::exception& exception) {
        LogError(file + ": " + exception.what());
        return nullptr;
    }
}

std::set<std::string> TextsIn(const Json& json) {
    std::set<std::string> texts;
    AddTexts(json, texts);
    return texts;
}

}  // namespace engine
