/*
 * Works out which fields, properties and methods the inspector lists for a type, and keeps the
 * result. GetDrawDatas looks in a cache first; on a miss, Describe walks from the type to its root
 * while AddMembers filters each level. The entries point into the type information, which must
 * therefore outlive them.
 */
#include "client/inspector/DrawData.h"

#include <array>
#include <unordered_map>

namespace client {
namespace {

using namespace engine;

bool DontDraw(const Property& property) {
    constexpr std::array<std::string_view, 4> Never{"enabled", "isActiveAndEnabled", "name", "tag"};
    return !property.isDrawn || property.isObsolete ||
           std::find(Never.begin(), Never.end(), property.name) != Never.end();
}

/// Adds the members that a class declares; of an inherited class only the public ones.
void AddMembers(DrawData& data, const TypeInfo& type, bool isStatic, bool isInherited) {
    for (const Field& field : type.fields)
        if (field.isStatic == isStatic && !field.isSecret && (field.isPublic || !isInherited))
            data.memberInfos.push_back({.field = &field});
    for (const Property& property : type.properties)
        if (property.isStatic == isStatic && !DontDraw(property) && (property.isPublic || !isInherited))
            data.memberInfos.push_back({.property = &property, .drawSet = property.set != nullptr});
    for (const Method& method : type.methods)
        if (method.isStatic == isStatic && (method.isPublic || !isInherited))
            data.methodInfos.push_back({&method, type.origin == TypeOrigin::Engine});
}

DrawData Describe(const TypeInfo& type, bool isStatic) {
    DrawData data{&type, {}, {}};
    for (const TypeInfo* level = &type; level; level = level->base) {
        AddMembers(data, *level, isStatic, false);
        if (isStatic) continue;
        // With C derived from B and B from A, the public instance members of A are added three
        // times, those of B twice and those of C once. Members that are not public are added once,
        // by the call above.
        for (const TypeInfo* base = level->base; base; base = base->base) AddMembers(data, *base, isStatic, true);
    }
    return data;
}

}  // namespace

const DrawData* GetDrawDatas(const TypeInfo* type, bool isStatic) {
    // Static and instance members of a type are cached apart. Pointers to elements of an
    // unordered_map survive rehashing, so returned ones stay valid as more types are added.
    static std::unordered_map<const TypeInfo*, DrawData> drawDatas, staticDrawDatas;
    if (!type) return nullptr;
    auto& known = isStatic ? staticDrawDatas : drawDatas;
    if (const auto found = known.find(type); found != known.end()) return &found->second;
    return &known.emplace(type, Describe(*type, isStatic)).first->second;
}

const TypeInfo* GetTypeFrom(const std::string& typeName, bool checkComponent) {
    // When several types share the name, the first match in list order wins.
    for (const TypeOrigin origin : {TypeOrigin::Game, TypeOrigin::Engine})
        for (const TypeInfo* type : Types::All().List(origin))
            if (type->SimpleName() == typeName && !type->isAbstract && (type->isComponent || !checkComponent))
                return type;
    return nullptr;
}

}  // namespace client
