/*
 * Keeps the registry of types and turns values into text or from one kind into another. Begin
 * makes the TypeInfo that SetBase and AddRows then fill, and lookups of fields, properties and
 * methods climb from a type through its bases. The registry holds each TypeInfo by pointer, so its
 * address stays the same when more types are added; bases, both indexes and the cache in a
 * component rely on that.
 */
#include "engine/object/Types.h"

#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/object/Node.h"

namespace engine {
namespace {

// The first row with the name wins. The result points into the vector, so it does not outlast the
// adding of further rows.
template <class Row>
const Row* FindNamed(const std::vector<Row>& rows, std::string_view name) {
    for (const Row& row : rows)
        if (row.name == name) return &row;
    return nullptr;
}

// Starts at the type itself, so a member of a derived type hides one of the same name in a base.
template <class Row>
const Row* FindThroughBases(const TypeInfo& info, std::vector<Row> TypeInfo::*rows, std::string_view name) {
    for (const TypeInfo* type = &info; type; type = type->base)
        if (const Row* row = FindNamed(type->*rows, name)) return row;
    return nullptr;
}

}  // namespace

// A value that holds none of these four, such as a reference, gives an empty text.
std::string ToText(const Value& value) {
    if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "True" : "False";
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return ToText(*whole);
    if (const auto* real = std::get_if<double>(&value)) return ToText(*real);
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    return {};
}

std::string ToText(const ValueType& type, const void* value) {
    // Reads the value as floats that lie side by side, so it serves vectors, rotations and colours
    // alike.
    const auto floats = [value](int count) {
        std::string text = "(";
        for (int i = 0; i < count; ++i) text += (i ? ", " : "") + ToText(static_cast<const float*>(value)[i]);
        return text + ")";
    };
    switch (type.kind) {
        case ValueKind::Bool:
            return *static_cast<const bool*>(value) ? "True" : "False";
        case ValueKind::Integer:
            return ToText(type.GetInteger(value));
        case ValueKind::Real:
            // A float is printed as a float: widened to double, 0.1f is about 0.10000000149 and
            // the extra digits could show.
            return type.size == sizeof(float) ? ToText(*static_cast<const float*>(value)) : ToText(type.GetReal(value));
        case ValueKind::Text:
            return *static_cast<const std::string*>(value);
        case ValueKind::Vector:
            return floats(type.floats);
        case ValueKind::Rotation:
        case ValueKind::Color:
            // A rotation shows the four numbers of its quaternion, not the three angles in which
            // templates write it.
            return floats(4);
        case ValueKind::Enumeration: {
            const std::int64_t number = type.GetInteger(value);
            if (const TypeInfo* info = Types::All().Find(type.type))
                for (const Enumerator& enumerator : info->enumerators)
                    if (enumerator.value == number) return enumerator.name;
            // Reached for a type that is not registered and for a number that none of its
            // enumerators has.
            return ToText(number);
        }
        case ValueKind::Reference: {
            // Null for an object that is gone. Both casts then give null as well, and the text is
            // empty.
            const Object* object = static_cast<const RefBase*>(value)->Find();
            if (const auto* component = dynamic_cast<const Component*>(object)) return component->Description();
            const auto* node = dynamic_cast<const Node*>(object);
            return node ? node->Path() : std::string();
        }
        case ValueKind::Shared: {
            const auto asset = type.shared(value);
            return asset ? asset->AssetName() : std::string();
        }
        case ValueKind::List:
        case ValueKind::Array:
        case ValueKind::Sequence:
        case ValueKind::Map:
            // Collections show how many elements they have, not the elements.
            return ToText(static_cast<std::int64_t>(type.collection->count(value)));
        default: {
            const TypeInfo* info = Types::All().Find(type.type);
            return info ? info->name : std::string();
        }
    }
}

namespace detail {

// Text is true only as True, true or 1, so "2" is false although the number 2 is true. A value of
// no fitting kind becomes 0 and thus false.
template <>
bool FromValue<bool>(const Value& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return *text == "True" || *text == "true" || *text == "1";
    if (const auto* flag = std::get_if<bool>(&value)) return *flag;
    return FromValue<double>(value) != 0;
}

template <>
double FromValue<double>(const Value& value) {
    if (const auto* flag = std::get_if<bool>(&value)) return *flag;
    if (const auto* whole = std::get_if<std::int64_t>(&value)) return static_cast<double>(*whole);
    if (const auto* real = std::get_if<double>(&value)) return *real;
    // Text that is no number counts as 0.
    if (const auto* text = std::get_if<std::string>(&value)) return ParseReal(*text).value_or(0);
    return 0;
}

template <>
std::int64_t FromValue<std::int64_t>(const Value& value) {
    // Whole numbers skip the way through double, which is exact only up to 2^53. Text is likewise
    // tried as a whole number first, and "3.7" goes on through double.
    if (const auto* number = std::get_if<std::int64_t>(&value)) return *number;
    if (const auto* text = std::get_if<std::string>(&value))
        if (const auto whole = ParseInteger(*text)) return *whole;
    return ToInteger(FromValue<double>(value));
}

template <>
std::string FromValue<std::string>(const Value& value) {
    return ToText(value);
}

template <>
RefBase FromValue<RefBase>(const Value& value) {
    const auto* ref = std::get_if<RefBase>(&value);
    return ref ? *ref : RefBase{};
}

}  // namespace detail

// The types must be the same, as nothing is converted: a float is refused for an int field.
// `value` must point to an object of the type that `kind` describes. False means that nothing was
// written.
bool Field::Write(void* object, const ValueType& kind, const void* value) const {
    if (isConstant || kind.type != type->type || !type->copy) return false;
    type->copy(In(object), value);
    return true;
}

bool Property::Write(void* object, const ValueType& kind, const void* value) const {
    // A property without a setter can only be read.
    if (!set || kind.type != type->type) return false;
    set(object, value);
    return true;
}

std::string_view TypeInfo::SimpleName() const {
    // Game.Door gives Door. The view points into `name` and must not outlive it.
    const std::string_view all = name;
    const auto dot = all.rfind('.');
    return dot == std::string_view::npos ? all : all.substr(dot + 1);
}

const Field* TypeInfo::FindField(std::string_view name) const {
    return FindThroughBases(*this, &TypeInfo::fields, name);
}
const Property* TypeInfo::FindProperty(std::string_view name) const {
    return FindThroughBases(*this, &TypeInfo::properties, name);
}
const Method* TypeInfo::FindMethod(std::string_view name) const {
    return FindThroughBases(*this, &TypeInfo::methods, name);
}

// Compares addresses, so both must come from the registry. A type counts as its own kind.
bool TypeInfo::Is(const TypeInfo& other) const {
    for (const TypeInfo* type = this; type; type = type->base)
        if (type == &other) return true;
    return false;
}

Types& Types::All() {
    // Made at the first call, so it is there even when a static initialiser of another source file
    // asks for it.
    static Types types;
    return types;
}

TypeInfo* Types::Begin(std::string name, std::type_index type) {
    // The later type is still added and can be found by its type_index; only the name goes on
    // leading to the first, because emplace leaves an existing entry alone.
    if (mByName.contains(name)) LogError("Two types are named " + name + "; the first keeps it.");
    TypeInfo* info = mTypes.emplace_back(new TypeInfo{.name = std::move(name), .type = type, .origin = mOrigin}).get();
    mByType.emplace(type, info);
    mByName.emplace(info->name, info);
    return info;
}

// The first base given stays. It must be registered already, or `base` remains null and the
// members of the base are not found. Component, Asset and DataRecord are the roots, so no fault is
// told when they are missing.
void Types::SetBase(TypeInfo& info, std::type_index base) {
    if (info.base) return;
    info.base = Find(base);
    if (!info.base && base != std::type_index(typeid(Component)) && base != std::type_index(typeid(Asset)) &&
        base != std::type_index(typeid(DataRecord)))
        LogError("The base of the type " + info.name + " must be added before it.");
}

// Where mEnabled lies shows whether the Component part is at the very start of the type. The
// template reader hands a Component pointer on as the untyped object that holds the fields, which
// works only then.
void Types::CheckStart(const TypeInfo& info, std::size_t placeOfEnabled) {
    if (placeOfEnabled != detail::PlaceOf(&Component::mEnabled))
        LogError("The type " + info.name + " must name its kind of component before its other bases.");
}

void Types::AddRows(TypeInfo& info, std::span<const RawField> fields, bool isPublic) {
    for (const RawField& field : fields)
        info.fields.push_back({field.name, &field.type(), field.offset, isPublic, field.isStatic, field.isConstant});
}

// The full name goes first. Then the simple name is tried, with types of the game before those of
// the engine, so a game type Door hides an engine type Door. Within one origin the earlier
// registration wins, and abstract types are found by their full name only.
const TypeInfo* Types::Find(std::string_view name) const {
    if (const auto found = mByName.find(std::string(name)); found != mByName.end()) return found->second;
    for (const TypeOrigin origin : {TypeOrigin::Game, TypeOrigin::Engine})
        for (const auto& type : mTypes)
            if (type->origin == origin && !type->isAbstract && type->SimpleName() == name) return type.get();
    return nullptr;
}

const TypeInfo* Types::Find(std::type_index type) const {
    const auto found = mByType.find(type);
    return found == mByType.end() ? nullptr : found->second;
}

const TypeInfo* Types::Of(const Component& component) const {
    // typeid gives the type that the object really has, not Component. The result is kept in the
    // component; a type that was not found leaves null there and is looked up again at the next
    // call.
    if (!component.mType) component.mType = Find(std::type_index(typeid(component)));
    return component.mType;
}

// In the order of registration.
std::vector<const TypeInfo*> Types::List(TypeOrigin origin) const {
    std::vector<const TypeInfo*> list;
    for (const auto& type : mTypes)
        if (type->origin == origin) list.push_back(type.get());
    return list;
}

}  // namespace engine
