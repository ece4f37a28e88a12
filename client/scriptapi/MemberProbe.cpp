/*
 * Looks up a component's member by a path with slashes and sends its value as text to a Lua
 * function. The first piece is found in the world, the middle ones lead down through the nodes,
 * and the last names the member. The components are asked in order until one gives a text.
 */
#include "client/scriptapi/MemberProbe.h"

#include <memory>
#include <optional>

#include "client/lua/LuaCall.h"
#include "engine/base/Text.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/object/World.h"

namespace client {

using namespace engine;

namespace {

/// Throws for a null reference: a script asked for something that is not there.
std::string ValueText(const ValueType& type, const void* value) {
    if (type.IsNull(value)) throw std::runtime_error("the member is null");
    return ToText(type, value);
}

std::optional<std::string> MemberText(Component& component, const std::string& member) {
    if (member == "enabled") return ToText(Value(component.Enabled()));
    const TypeInfo* type = Types::All().Of(component);
    const Property* property = type ? type->FindProperty(member) : nullptr;
    // A property needs a type that can create the value its getter fills. Otherwise, or if it is
    // secret, a field of that name is tried.
    if (property && property->type->create && !property->IsSecret(&component)) {
        const std::unique_ptr<void, void (*)(void*)> value(property->type->create(), property->type->destroy);
        property->get(&component, value.get());
        return ValueText(*property->type, value.get());
    }
    const Field* field = type ? type->FindField(member) : nullptr;
    if (!field || !field->isPublic || field->isSecret) return std::nullopt;
    return ValueText(*field->type, field->In(&component));
}

std::string Answer(const Node& object, const std::string& member) {
    for (const Ref<Component>& component : object.Components())
        if (const auto text = MemberText(*component, member)) return member + " , " + *text;
    // Without a match the answer is the bare name, with no comma.
    return member;
}

}  // namespace

void GetInfoByPath(const std::string& path) {
    const std::vector<std::string> pieces = Split(path, '/');
    // A single piece or an unknown first object gets no answer.
    Ref<Node> object = pieces.size() < 2 ? nullptr : World::Current().Find(pieces.front());
    if (!object) return;
    // For "A/B/width" only B is walked here.
    for (std::size_t i = 1; i + 1 < pieces.size(); ++i) {
        object = object->FindPath(pieces[i]);
        if (!object) {
            LuaCall::Do(LuaFunc::GetInfoByPathResult, "路径没找到 : " + pieces[i]);
            return;
        }
    }
    LuaCall::Do(LuaFunc::GetInfoByPathResult, Answer(*object, pieces.back()));
}

}  // namespace client
