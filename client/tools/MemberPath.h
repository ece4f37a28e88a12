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
    /// Keeps the place, when it was made only to be looked at.
    std::shared_ptr<const void> owner;
};

/// The type that a path begins with, by one or two names, which are then taken off it.
const engine::TypeInfo* TakeType(std::vector<std::string>& path);
/// Nothing when there is no such member, or when it holds no object.
std::optional<MemberValue> ReadStatic(const engine::TypeInfo& type, const std::string& member);
/// Goes through references and assets to what they name.
std::optional<MemberValue> ReadMember(const MemberValue& of, const std::string& member);

}  // namespace client
