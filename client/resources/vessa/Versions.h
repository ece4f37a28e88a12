#pragma once

#include <map>
#include <string>

namespace client::vessa {

/// The downloaded version of each file, by the path where it is kept.
class Versions {
public:
    static void Load();
    static void Save();
    static void Clear() { data.clear(); }
    /// Empty for an unknown file.
    static std::string Get(const std::string& key);
    static void Set(const std::string& key, const std::string& value) { data[key] = value; }

private:
    static inline std::map<std::string, std::string> data;
};

}  // namespace client::vessa
