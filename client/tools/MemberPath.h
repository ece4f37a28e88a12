#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Types.h"

namespace client {

/// A value somewhere in the running program, for "##GameSetting.Instance.LogLevel".
struct MemberValue {
    const engine::ValueType* type;
    const void* place;
    /// Keeps a value alive that was made only to be read; null for others.
    std::shared_ptr<const void> owner;
};

/// Finds the type that a path begins with, by one name or two, and removes these from the path. Null without one.
const engine::TypeInfo* TakeType(std::vector<std::string>& path);
/// Reads a static member. Empty when there is none of that name, or when it holds no object.
std::optional<MemberValue> ReadStatic(const engine::TypeInfo& type, const std::string& member);
/// Goes through references and assets to what they name.
std::optional<MemberValue> ReadMember(const MemberValue& of, const std::string& member);

}  // namespace client
