#include "engine/platform/Preferences.h"

#include <nlohmann/json.hpp>
#include <optional>

#include "engine/base/Files.h"
#include "engine/base/Log.h"

namespace engine {
namespace {

/// Reads one map of plain values, as Save writes it. The library reads what is nested by recursion, and a damaged file
/// that nests very deeply would end the stack.
class FlatReader : public nlohmann::detail::json_sax_dom_parser<nlohmann::json> {
public:
    using json_sax_dom_parser::json_sax_dom_parser;
    bool start_object(std::size_t size) {
        return !std::exchange(mIsInside, true) && json_sax_dom_parser::start_object(size);
    }
    bool start_array(std::size_t) { return false; }

private:
    bool mIsInside = false;
};

}  // namespace

Preferences& Preferences::Current() {
    static std::optional<Preferences> preferences;
    const std::filesystem::path file = AppFolders().persistent / "preferences";
    if (!preferences || preferences->mFile != file) preferences.emplace(file);
    return *preferences;
}

Preferences::Preferences(std::filesystem::path file) : mFile(std::move(file)) {
    try {
        Load();
    } catch (const std::exception& error) {
        // Kept for whoever can still read something out of it; the next save must not write over it.
        LogError("Unreadable preferences are set aside: " + std::string(error.what()));
        mValues.clear();
        std::filesystem::path aside = mFile;
        aside += ".damaged";
        std::error_code ignored;
        std::filesystem::rename(mFile, aside, ignored);
    }
}

// The file is one MessagePack map: unlike JSON text it takes strings that are not UTF-8.
void Preferences::Load() {
    const auto bytes = ReadFile(mFile);
    if (!bytes) return;
    nlohmann::json all;
    FlatReader reader(all);
    if (!nlohmann::json::sax_parse(*bytes, &reader, nlohmann::json::input_format_t::msgpack))
        throw std::runtime_error("They are no flat map.");
    for (const auto& [key, value] : all.items()) {
        if (value.is_number_integer()) mValues[key] = value.get<std::int32_t>();
        if (value.is_number_float()) mValues[key] = value.get<float>();
        if (value.is_string()) mValues[key] = value.get<std::string>();
    }
}

void Preferences::Set(std::string_view key, Value value) {
    const auto found = mValues.find(key);
    if (found != mValues.end() && found->second == value) return;
    mValues.insert_or_assign(std::string(key), std::move(value));
    mChanged = true;
}

void Preferences::Delete(std::string_view key) {
    const auto found = mValues.find(key);
    if (found == mValues.end()) return;
    mValues.erase(found);
    mChanged = true;
}

bool Preferences::Save() {
    if (!mChanged) return true;
    auto all = nlohmann::json::object();
    for (const auto& [key, value] : mValues) std::visit([&](const auto& plain) { all[key] = plain; }, value);
    const auto bytes = nlohmann::json::to_msgpack(all);
    if (!WriteFile(mFile, {reinterpret_cast<const char*>(bytes.data()), bytes.size()})) {
        LogError("The preferences cannot be saved to " + mFile.string());
        return false;
    }
    mChanged = false;
    return true;
}

}  // namespace engine
