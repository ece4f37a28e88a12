#pragma once

#include <memory>
#include <string>

#include "engine/object/ValueType.h"

namespace client {

// How far members stand behind what they belong to, and how much room their names have.
inline constexpr float MemberIndent = 20, MemberNameWidth = 150;

/// Which part of a long collection is open: one at most.
struct ListData {
    int currentIndex = -1;

    bool IsFoldered(int index) const { return index != currentIndex; }
    void ToggleFolder(int index) { currentIndex = index == currentIndex ? -1 : index; }
};

/// The entry that is being made for a map.
struct DictionaryData {
    bool show = false;
    std::shared_ptr<void> key, value;
};

/// Adds a member to a path for as long as it lives.
class LongerPath {
public:
    LongerPath(std::string& path, const std::string& member) : mPath(path), mLength(path.size()) {
        mPath += "." + member;
    }
    ~LongerPath() { mPath.resize(mLength); }

private:
    std::string& mPath;
    std::size_t mLength;
};

/// Throws for a type whose values cannot be made from nothing.
std::shared_ptr<void> NewValue(const engine::ValueType& type);
std::shared_ptr<void> CopyOf(const engine::ValueType& type, const void* value);
/// For people: the name under which it is registered, or what its values are.
std::string NameOf(const engine::ValueType& type);

}  // namespace client
