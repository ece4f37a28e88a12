#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace engine {

class Loop;

/// The small settings that the application keeps between runs, by key. A value reads back as the kind that was stored;
/// asked for as another kind it counts as missing. Texts may hold any bytes.
class Preferences {
public:
    /// The application's preferences, in its persistent folder.
    static Preferences& Current();
    /// Saves them at the end of each frame in which they have changed.
    static void SaveIn(Loop& loop);
    explicit Preferences(std::filesystem::path file);

    std::int32_t Int(std::string_view key, std::int32_t missing = 0) const { return Get(key, missing); }
    float Float(std::string_view key, float missing = 0) const { return Get(key, missing); }
    std::string Text(std::string_view key, std::string missing = {}) const { return Get(key, std::move(missing)); }
    bool Has(std::string_view key) const { return mValues.contains(key); }

    void SetInt(std::string_view key, std::int32_t value) { Set(key, value); }
    void SetFloat(std::string_view key, float value) { Set(key, value); }
    void SetText(std::string_view key, std::string value) { Set(key, std::move(value)); }
    void Delete(std::string_view key);

    /// Writes what has changed. When that fails or the program dies on the way, the old file stays whole.
    bool Save();

private:
    using Value = std::variant<std::int32_t, float, std::string>;

    template <class T>
    T Get(std::string_view key, T missing) const {
        const auto found = mValues.find(key);
        const T* value = found == mValues.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : std::move(missing);
    }
    void Set(std::string_view key, Value value);
    void Load();
    /// Storage that fails once may later give back what was set aside then.
    void TakeBack();
    void Read(const std::string& bytes);

    enum class State { Saved, Changed, CannotBeSaved };

    std::filesystem::path mFile, mAside;
    std::map<std::string, Value, std::less<>> mValues;
    State mState = State::Saved;
    /// The file is there and could not be read: until it can, nothing is written over it.
    bool mIsUnread = false;
};

}  // namespace engine
