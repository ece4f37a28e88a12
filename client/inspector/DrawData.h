#pragma once

#include <string>
#include <vector>

#include "engine/object/Types.h"

namespace client {

/// A field or a property, as the inspector shows it.
struct MemberData {
    const engine::Field* field = nullptr;
    const engine::Property* property = nullptr;
    /// The property has a setter: an edited value is written back.
    bool drawSet = false;
};

struct MethodData {
    const engine::Method* method;
    /// Declared by a class of the engine.
    bool isBaseType;
};

/// The members of a type that the inspector shows.
struct DrawData {
    const engine::TypeInfo* type;
    std::vector<MemberData> memberInfos;
    std::vector<MethodData> methodInfos;
};

/// The description of a type, made once; null without a type. It also has the members of the bases. Public ones stand
/// there once for each class from the type up to the one that declares them, but for static members.
const DrawData* GetDrawDatas(const engine::TypeInfo* type, bool isStatic);

/// Finds a type by its simple name, the game's before those of the engine; null for none. Abstract ones are passed
/// over.
const engine::TypeInfo* GetTypeFrom(const std::string& typeName, bool checkComponent);

}  // namespace client
