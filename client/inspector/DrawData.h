#pragma once

#include <string>
#include <vector>

#include "engine/object/Types.h"

namespace client {

/// A field or a property, as the inspector shows it.
struct MemberData {
    const engine::Field* field = nullptr;
    const engine::Property* property = nullptr;
    /// Written back, as its class asks.
    bool drawSet = false;
};

struct MethodData {
    const engine::Method* method;
    /// Of a class of the engine.
    bool isBaseType;
};

/// The members of a type that the inspector shows.
struct DrawData {
    const engine::TypeInfo* type;
    std::vector<MemberData> memberInfos;
    std::vector<MethodData> methodInfos;
};

/// Made once for each type; null without one. The members of its bases are among them: what these show openly stands
/// once for each class that has it, but for static members.
const DrawData* GetDrawDatas(const engine::TypeInfo* type, bool isStatic);

/// By the simple name, the game's types before those of the engine; null for none. Abstract ones are passed over.
const engine::TypeInfo* GetTypeFrom(const std::string& typeName, bool checkComponent);

}  // namespace client
