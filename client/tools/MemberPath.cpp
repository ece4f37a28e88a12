/*
 * Follows a dotted path through the engine's type descriptions, one member at a time. TakeType
 * finds the starting type, ReadStatic the first value, and ReadMember each further one from the
 * value before it. OwnerIn turns a value into the object to search, and Read does the search. The
 * shared pointer handed along keeps temporary values and assets alive while their members are
 * read.
 */
#include "client/tools/MemberPath.h"

namespace client {

using namespace engine;

namespace {

struct Owner {
    const TypeInfo* type;
    const void* object;
    std::shared_ptr<const void> keeper;
};

/// Fields before properties. Without an object only public static ones can be read.
std::optional<MemberValue> Read(const Owner& owner, const std::string& name) {
    if (!owner.type) return std::nullopt;
    const auto isReadable = [&](const auto* member) {
        return member && (member->isStatic ? member->isPublic : owner.object != nullptr);
    };
    // A secret field is passed over, and the search goes on among the properties.
    if (const Field* field = owner.type->FindField(name); isReadable(field) && !field->isSecret)
        return MemberValue{field->type, field->In(owner.object), owner.keeper};
    const Property* property = owner.type->FindProperty(name);
    if (!isReadable(property) || !property->type->create || property->IsSecret(owner.object)) return std::nullopt;
    // A getter needs storage to write to, so a value is created here. The result holds it as owner
    // too, because place points into it.
    const std::shared_ptr<void> value(property->type->create(), property->type->destroy);
    property->get(owner.object, value.get());
    return MemberValue{property->type, value.get(), value};
}

/// Finds the object that holds the members of a value.
Owner OwnerIn(const MemberValue& value) {
    const Types& types = Types::All();
    if (value.type->kind == ValueKind::Reference) {
        // A reference that finds nothing, or something other than a component, gets a null type,
        // and Read then returns empty.
        const Object* object = static_cast<const RefBase*>(value.place)->Find();
        const auto* component = dynamic_cast<const Component*>(object);
        return {component ? types.Of(*component) : nullptr, component};
    }
    if (value.type->kind == ValueKind::Shared) {
        const std::shared_ptr<Asset> asset = value.type->shared(value.place);
        const TypeInfo* type = asset ? types.Find(typeid(*asset)) : nullptr;
        return {type, type ? type->ofAsset(*asset) : nullptr, asset};
    }
    // A plain value is its own owner. Passing its keeper on lets a part of a property's result
    // outlive this step.
    return {types.Find(value.type->type), value.place, value.owner};
}

std::optional<MemberValue> UnlessNull(std::optional<MemberValue> value) {
    return value && value->type->IsNull(value->place) ? std::nullopt : value;
}

}  // namespace

const TypeInfo* TakeType(std::vector<std::string>& path) {
    const Types& types = Types::All();
    std::size_t names = 1;
    // The path must not be empty. One name is tried before two: if no type is called "Halvik",
    // then Halvik, Console, x finds "Halvik.Console" and leaves x. Without a match the path is
    // unchanged.
    const TypeInfo* type = types.Find(path[0]);
    if (!type && path.size() > 1) {
        type = types.Find(path[0] + "." + path[1]);
        names = 2;
    }
    if (type) path.erase(path.begin(), path.begin() + static_cast<std::ptrdiff_t>(names));
    return type;
}

std::optional<MemberValue> ReadStatic(const TypeInfo& type, const std::string& member) {
    return UnlessNull(Read({&type, nullptr, nullptr}, member));
}

std::optional<MemberValue> ReadMember(const MemberValue& of, const std::string& member) {
    return UnlessNull(Read(OwnerIn(of), member));
}

}  // namespace client
