#pragma once

#include <bit>
#include <boost/describe.hpp>
#include <boost/mp11.hpp>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <variant>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/ValueType.h"

namespace engine {

/// An argument or a result of a call by name.
using Value = std::variant<std::monostate, bool, std::int64_t, double, std::string, RefBase>;
/// "True", "False", the shortest number, the text itself; empty when there is no value.
std::string ToText(const Value& value);
/// Writes a value as text: enumerators by name, vectors as "(1, 2.5)", collections by their count.
std::string ToText(const ValueType& type, const void* value);

/// A described data member, or a static one.
struct Field {
    std::string name;
    const ValueType* type;
    /// From the start of the object; the address of a static field.
    std::size_t offset;
    bool isPublic;
    bool isStatic;
    bool isConstant;
    /// Neither shown nor told: a key, a password, a token.
    bool isSecret = false;

    void* In(void* object) const {
        return isStatic ? reinterpret_cast<void*>(offset) : static_cast<char*>(object) + offset;
    }
    const void* In(const void* object) const { return In(const_cast<void*>(object)); }
    /// False for a constant, and for a value of another type.
    bool Write(void* object, const ValueType& kind, const void* value) const;
};

/// A value behind a getter and a setter.
struct Property {
    std::string name;
    const ValueType* type;
    void (*get)(const void* object, void* value);
    /// Missing when it can only be read.
    void (*set)(void* object, const void* value);
    /// Then it needs no object.
    bool isStatic;
    bool isPublic = true;
    /// Asked for by the class to be shown by inspectors.
    bool isDrawn = false;
    bool isObsolete = false;
    /// Objects whose value is neither shown nor told, such as a field for passwords.
    bool (*isSecretOf)(const void* object) = nullptr;

    bool IsSecret(const void* object) const { return isSecretOf && isSecretOf(object); }
    /// False when it can only be read, and for a value of another type.
    bool Write(void* object, const ValueType& kind, const void* value) const;
};

struct Method {
    std::string name;
    int parameters;
    bool isPublic;
    bool isStatic;
    bool hasResult;
    /// Missing arguments are zero, false and empty; a text is read as the kind that the parameter has.
    Value (*call)(void* object, std::span<const Value> arguments);
};

struct Enumerator {
    std::string name;
    std::int32_t value;
};

enum class TypeOrigin { Engine, Game };

/// Run-time information about a class or enumeration.
struct TypeInfo {
    std::string name;
    std::type_index type;
    TypeOrigin origin;
    const TypeInfo* base = nullptr;
    /// How its values are copied, compared and made; missing for components and assets.
    const ValueType* value = nullptr;
    std::size_t size = 0;
    bool isEnumeration = false;
    bool isAbstract = false;
    bool isComponent = false;
    /// Own ones only; FindField and its sisters look through the bases too, the class itself first.
    std::vector<Field> fields;
    std::vector<Property> properties;
    std::vector<Method> methods;
    std::vector<Enumerator> enumerators;

    /// Missing when there is no public default constructor.
    std::unique_ptr<Component> (*makeComponent)() = nullptr;
    std::shared_ptr<Asset> (*makeAsset)() = nullptr;
    const HookTable* hooks = nullptr;
    /// From an asset to the start of the described class.
    void* (*ofAsset)(Asset& asset) = nullptr;

    /// Behind the last ".".
    std::string_view SimpleName() const;
    const Field* FindField(std::string_view name) const;
    const Property* FindProperty(std::string_view name) const;
    const Method* FindMethod(std::string_view name) const;
    bool Is(const TypeInfo& other) const;
};

template <class T>
class PropertyList;

namespace detail {

/// "Node" for engine::Node, out of the compiler's own text: "… [with T = engine::Node; …]".
template <class T>
constexpr std::string_view NameOfClass() {
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_prefix(text.find("T = ") + 4);
    text = text.substr(0, text.find_first_of(";]"));
    return text.substr(text.rfind(':') + 1);
}

}  // namespace detail

/// All types that templates, bindings, calls by name and inspectors may name. Filled at start-up, one call for each
/// folder; a type is added once, whoever asks again.
class Types {
public:
    static Types& All();

    /// Marks types that are added from now on as the engine's or the game's.
    void SetOrigin(TypeOrigin origin) { mOrigin = origin; }

    /// A class with a BOOST_DESCRIBE line, or an enumeration. `name` has "." between its parts. Bases come first.
    /// A class may add properties, and what else PropertyList knows, with
    /// `static void DescribeProperties(PropertyList<T>&)`.
    template <class T>
    const TypeInfo& Add(std::string name);
    /// Named like the class, without its namespaces.
    template <class T>
    const TypeInfo& Add() {
        static_assert(!detail::NameOfClass<T>().ends_with('>'), "a class made from a template needs a name");
        return Add<T>(std::string(detail::NameOfClass<T>()));
    }

    /// By full name, else the first that is not abstract with that simple name, the game's before the engine's.
    const TypeInfo* Find(std::string_view name) const;
    const TypeInfo* Find(std::type_index type) const;
    const TypeInfo* Of(const Component& component) const;
    /// In the order in which they were added.
    std::vector<const TypeInfo*> List(TypeOrigin origin) const;

private:
    struct RawField {
        const char* name;
        const ValueType& (*type)();
        std::size_t offset;
        bool isStatic;
        bool isConstant;
    };
    TypeInfo* Begin(std::string name, std::type_index type);

    void SetBase(TypeInfo& info, std::type_index base);
    /// Members are found from the start of a component, so nothing may stand before it.
    static void CheckStart(const TypeInfo& info, std::size_t placeOfEnabled);
    template <class T, unsigned Access>
    static void AddMembers(TypeInfo& info);
    template <template <class...> class Members, class... D>
    static void AddFields(TypeInfo& info, bool isPublic, Members<D...>);
    template <template <class...> class Members, class... D>
    static void AddMethods(TypeInfo& info, bool isPublic, bool isStatic, Members<D...>);
    static void AddRows(TypeInfo& info, std::span<const RawField> fields, bool isPublic);

    std::vector<std::unique_ptr<TypeInfo>> mTypes;
    std::unordered_map<std::type_index, const TypeInfo*> mByType;
    std::unordered_map<std::string, const TypeInfo*> mByName;
    TypeOrigin mOrigin = TypeOrigin::Engine;
};

namespace detail {

template <class T>
T FromValue(const Value& value);
template <>
bool FromValue<bool>(const Value& value);
template <>
std::int64_t FromValue<std::int64_t>(const Value& value);
template <>
double FromValue<double>(const Value& value);
template <>
std::string FromValue<std::string>(const Value& value);
template <>
RefBase FromValue<RefBase>(const Value& value);

template <class T>
auto Argument(std::span<const Value> arguments, std::size_t index) {
    const Value value = index < arguments.size() ? arguments[index] : Value{};
    if constexpr (std::is_same_v<T, bool>)
        return FromValue<bool>(value);
    else if constexpr (std::is_integral_v<T> || std::is_enum_v<T>)
        return static_cast<T>(FromValue<std::int64_t>(value));
    else if constexpr (std::is_floating_point_v<T>)
        return static_cast<T>(FromValue<double>(value));
    else if constexpr (IsRef<T>::value) {
        using Target = typename IsRef<T>::Target;
        return Ref<Target>(dynamic_cast<Target*>(FromValue<RefBase>(value).Find()));
    } else {
        static_assert(std::is_constructible_v<T, std::string>,
                      "a described method takes numbers, texts and references");
        return FromValue<std::string>(value);
    }
}

template <class R>
Value ToValue(const R& result) {
    if constexpr (std::is_same_v<R, bool>)
        return result;
    else if constexpr (std::is_integral_v<R> || std::is_enum_v<R>)
        return static_cast<std::int64_t>(result);
    else if constexpr (std::is_floating_point_v<R>)
        return static_cast<double>(result);
    else if constexpr (std::is_constructible_v<std::string, R>)
        return std::string(result);
    else if constexpr (std::is_base_of_v<RefBase, R>)
        return static_cast<RefBase>(result);
    else if constexpr (KindOf<R>() != ValueKind::Opaque)
        return ToText(ValueTypeOf<R>(), &result);
    else
        return {};
}

template <class Invoke, class R, class... A>
Value CallWith(std::span<const Value> arguments, const Invoke& invoke) {
    return [&]<std::size_t... I>(std::index_sequence<I...>)->Value {
        if constexpr (std::is_void_v<R>) {
            invoke(Argument<std::decay_t<A>>(arguments, I)...);
            return {};
        } else {
            return ToValue(invoke(Argument<std::decay_t<A>>(arguments, I)...));
        }
    }
    (std::index_sequence_for<A...>{});
}

template <auto Pointer>
struct MethodOf;
template <class C, class R, class... A, R (C::*Pointer)(A...)>
struct MethodOf<Pointer> {
    static constexpr int Parameters = sizeof...(A);
    static constexpr bool HasResult = !std::is_void_v<R>;
    static Value Call(void* object, std::span<const Value> arguments) {
        auto invoke = [object](auto&&... a) -> R { return (static_cast<C*>(object)->*Pointer)(std::move(a)...); };
        return CallWith<decltype(invoke), R, A...>(arguments, invoke);
    }
};
template <class C, class R, class... A, R (C::*Pointer)(A...) const>
struct MethodOf<Pointer> {
    static constexpr int Parameters = sizeof...(A);
    static constexpr bool HasResult = !std::is_void_v<R>;
    static Value Call(void* object, std::span<const Value> arguments) {
        auto invoke = [object](auto&&... a) -> R { return (static_cast<const C*>(object)->*Pointer)(std::move(a)...); };
        return CallWith<decltype(invoke), R, A...>(arguments, invoke);
    }
};
template <class R, class... A, R (*Pointer)(A...)>
struct MethodOf<Pointer> {
    static constexpr int Parameters = sizeof...(A);
    static constexpr bool HasResult = !std::is_void_v<R>;
    static Value Call(void*, std::span<const Value> arguments) {
        auto invoke = [](auto&&... a) -> R { return Pointer(std::move(a)...); };
        return CallWith<decltype(invoke), R, A...>(arguments, invoke);
    }
};

template <class C, class M>
std::size_t PlaceOf(M C::*member) {
    return static_cast<std::size_t>(std::bit_cast<std::ptrdiff_t>(member));
}
template <class M>
std::size_t PlaceOf(M* member) {
    return reinterpret_cast<std::size_t>(member);
}

template <class P>
struct MemberOf;
template <class C, class M>
struct MemberOf<M C::*> {
    using Type = M;
    static constexpr bool IsStatic = false;
};
template <class M>
struct MemberOf<M*> {
    using Type = M;
    static constexpr bool IsStatic = true;
};

}  // namespace detail

/// Collects the properties of a class. Static functions make static ones.
///
///     static void DescribeProperties(engine::PropertyList<Sail>& list) {
///         list.Add<&Sail::Width, &Sail::SetWidth>("width").isDrawn = true;  // otherwise shown on request only
///         list.Hide<&Sail::password>();                                     // neither shown nor told by the console
///     }
template <class T>
class PropertyList {
public:
    explicit PropertyList(TypeInfo& info) : mInfo(info) {}

    template <auto Get, auto Set = nullptr>
    Property& Add(std::string name) {
        constexpr bool isStatic = !std::is_member_function_pointer_v<decltype(Get)>;
        using Type = std::decay_t<decltype(Read<Get>(nullptr))>;
        Property property{.name = std::move(name), .type = &ValueTypeOf<Type>(), .isStatic = isStatic};
        property.get = [](const void* object, void* value) { *static_cast<Type*>(value) = Read<Get>(object); };
        if constexpr (!std::is_same_v<decltype(Set), std::nullptr_t>)
            property.set = [](void* object, const void* value) {
                if constexpr (isStatic)
                    Set(*static_cast<const Type*>(value));
                else
                    (static_cast<T*>(object)->*Set)(*static_cast<const Type*>(value));
            };
        return mInfo.properties.emplace_back(std::move(property));
    }

    /// A variable that stands outside of the class, as a static field of it.
    template <auto Variable>
    void AddVariable(std::string name) {
        using Type = std::remove_pointer_t<decltype(Variable)>;
        mInfo.fields.push_back({.name = std::move(name),
                                .type = &ValueTypeOf<std::remove_cv_t<Type>>(),
                                .offset = detail::PlaceOf(Variable),
                                .isPublic = true,
                                .isStatic = true,
                                .isConstant = std::is_const_v<Type>});
    }

    /// Marks a described field as secret.
    template <auto Member>
    void Hide() {
        for (Field& field : mInfo.fields)
            if (field.isStatic != std::is_member_pointer_v<decltype(Member)> && field.offset == detail::PlaceOf(Member))
                field.isSecret = true;
    }

private:
    template <auto Get>
    static decltype(auto) Read([[maybe_unused]] const void* object) {
        if constexpr (std::is_member_function_pointer_v<decltype(Get)>)
            return (static_cast<const T*>(object)->*Get)();
        else
            return Get();
    }

    TypeInfo& mInfo;
};

template <template <class...> class Members, class... D>
void Types::AddFields(TypeInfo& info, bool isPublic, Members<D...>) {
    // Rows of plain data: code for each member would make the build many times slower.
    const std::array<RawField, sizeof...(D)> rows{RawField{
        D::name, &ValueTypeOf<std::remove_cv_t<typename detail::MemberOf<std::decay_t<decltype(D::pointer)>>::Type>>,
        detail::PlaceOf(D::pointer), detail::MemberOf<std::decay_t<decltype(D::pointer)>>::IsStatic,
        std::is_const_v<typename detail::MemberOf<std::decay_t<decltype(D::pointer)>>::Type>}...};
    AddRows(info, rows, isPublic);
}

template <template <class...> class Members, class... D>
void Types::AddMethods(TypeInfo& info, [[maybe_unused]] bool isPublic, [[maybe_unused]] bool isStatic, Members<D...>) {
    (info.methods.push_back({D::name, detail::MethodOf<D::pointer>::Parameters, isPublic, isStatic,
                             detail::MethodOf<D::pointer>::HasResult, &detail::MethodOf<D::pointer>::Call}),
     ...);
}

template <class T, unsigned Access>
void Types::AddMembers(TypeInfo& info) {
    using namespace boost::describe;
    constexpr bool isPublic = Access == mod_public;
    AddFields(info, isPublic, describe_members<T, Access>());
    AddFields(info, isPublic, describe_members<T, Access | mod_static>());
    AddMethods(info, isPublic, false, describe_members<T, Access | mod_function>());
    AddMethods(info, isPublic, true, describe_members<T, Access | mod_static | mod_function>());
}

template <class T>
const TypeInfo& Types::Add(std::string name) {
    if (const TypeInfo* known = Find(std::type_index(typeid(T)))) return *known;
    TypeInfo& info = *Begin(std::move(name), typeid(T));
    info.size = sizeof(T);
    if constexpr (!std::derived_from<T, Component> && !std::derived_from<T, Asset>) info.value = &ValueTypeOf<T>();
    if constexpr (std::is_enum_v<T>) {
        info.isEnumeration = true;
        boost::mp11::mp_for_each<boost::describe::describe_enumerators<T>>([&](auto enumerator) {
            info.enumerators.push_back({enumerator.name, static_cast<std::int32_t>(enumerator.value)});
        });
    } else {
        static_assert(boost::describe::has_describe_members<T>::value,
                      "the class has no BOOST_DESCRIBE line of its own");
        info.isAbstract = std::is_abstract_v<T>;
        boost::mp11::mp_for_each<boost::describe::describe_bases<T, boost::describe::mod_any_access>>(
            [&](auto base) { SetBase(info, typeid(typename decltype(base)::type)); });
        AddMembers<T, boost::describe::mod_public>(info);
        AddMembers<T, boost::describe::mod_protected>(info);
        AddMembers<T, boost::describe::mod_private>(info);
        if constexpr (std::derived_from<T, Component>) {
            info.isComponent = true;
            CheckStart(info, detail::PlaceOf(static_cast<bool T::*>(&Component::mEnabled)));
            if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>) {
                info.hooks = &HooksOf<T>;
                info.makeComponent = []() -> std::unique_ptr<Component> { return std::make_unique<T>(); };
            }
        }
        if constexpr (std::derived_from<T, Asset>) {
            info.ofAsset = [](Asset& asset) -> void* { return dynamic_cast<T*>(&asset); };
            if constexpr (std::is_default_constructible_v<T> && !std::is_abstract_v<T>)
                info.makeAsset = []() -> std::shared_ptr<Asset> { return std::make_shared<T>(); };
        }
        if constexpr (requires(PropertyList<T> & list) { T::DescribeProperties(list); }) {
            PropertyList<T> list(info);
            T::DescribeProperties(list);
        }
    }
    return info;
}

}  // namespace engine
