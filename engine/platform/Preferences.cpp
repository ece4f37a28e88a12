#include "engine/platform/Preferences.h"

#include <nlohmann/json.hpp>
#include <optional>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

/// Whether a map begins there, as in all that Save writes. The library reads lists by recursion, and a damaged file
/// that nests them very deeply would end the stack.
bool IsMap(const std::string& bytes) {
    const int first = bytes.empty() ? 0 : static_cast<unsigned char>(bytes.front());
    return (first & 0xF0) == 0x80 || first == 0xDE || first == 0xDF;
}

}  // namespace

Preferences& Preferences::Current() {
    static std::optional<Preferences> preferences;
    const std::filesystem::path file = AppFolders().persistent / "preferences";
    if (!preferences || preferences->mFile != file) preferences.emplace(file);
    return *preferences;
}

void Preferences::SaveIn(Loop& loop) {
    loop.Add(Phase::Present, [] {
        // What a full disk has refused waits for the next change.
        if (Preferences& preferences = Current(); preferences.mState == State::Changed) preferences.Save();
    });
}

Preferences::Preferences(std::filesystem::path file) : mFile(std::move(file)), mAside(mFile) {
    mAside += ".damaged";
    Load();
    TakeBack();
}

void Preferences::Load() {
    std::error_code error;
    const auto bytes = ReadFile(mFile, error);
    // Nobody waits for what worn-out storage has lost.
    const bool isLost = error == std::errc::io_error;
    mIsUnread = !bytes && !isLost && (std::filesystem::exists(mFile, error) || error);
    if (mIsUnread) LogError("The preferences cannot be read from " + mFile.string());
    try {
        if (isLost) throw std::runtime_error("The storage has lost them.");
        if (bytes) Read(*bytes);
    } catch (const std::exception& exception) {
        // Kept for whoever can still read something out of it; the next save must not write over it.
        LogError("Unreadable preferences are set aside: " + std::string(exception.what()));
        std::filesystem::rename(mFile, mAside, error);
    }
}

void Preferences::TakeBack() {
    const auto bytes = ReadFile(mAside);
    if (!bytes) return;
    try {
        Read(*bytes);
    } catch (const std::exception&) {
        return;
    }
    mState = State::Changed;
    std::error_code ignored;
    if (Save()) std::filesystem::remove(mAside, ignored);
}

// The file is one MessagePack map: unlike JSON text it takes strings that are not UTF-8.
void Preferences::Read(const std::string& bytes) {
    if (!IsMap(bytes)) throw std::runtime_error("They are no map.");
    const auto all = nlohmann::json::from_msgpack(bytes);
    // Whatever was set before they could be read is newer.
    for (const auto& [key, value] : all.items()) {
        if (value.is_number_integer()) mValues.emplace(key, value.get<std::int32_t>());
        if (value.is_number_float()) mValues.emplace(key, value.get<float>());
        if (value.is_string()) mValues.emplace(key, value.get<std::string>());
    }
}

void Preferences::Set(std::string_view key, Value value) {
    const auto found = mValues.find(key);
    if (found != mValues.end() && found->second == value) return;
    mValues.insert_or_assign(std::string(key), std::move(value));
    mState = State::Changed;
}

void Preferences::Delete(std::string_view key) {
    const auto found = mValues.find(key);
    if (found == mValues.end()) return;
    mValues.erase(found);
    mState = State::Changed;
}

bool Preferences::Save() {
    if (mState == State::Saved) return true;
    if (mIsUnread) Load();
    auto all = nlohmann::json::object();
    for (const auto& [key, value] : mValues) std::visit([&](const auto& plain) { all[key] = plain; }, value);
    const auto bytes = nlohmann::json::to_msgpack(all);
    const bool isSaved = !mIsUnread && WriteFile(mFile, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    if (!isSaved) LogError("The preferences cannot be saved to " + mFile.string());
    mState = isSaved ? State::Saved : State::CannotBeSaved;
    return isSaved;
}

}  // namespace engine
