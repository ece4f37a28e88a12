#pragma once

#include <algorithm>
#include <array>
#include <boost/describe/members.hpp>
#include <cstdint>
#include <deque>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Types.h"
#include "engine/object/Array.h"
#include "engine/object/Asset.h"
#include "engine/object/Ref.h"

namespace engine {

enum class ValueKind {
    Bool,
    Integer,
    Real,
    Text,
    Vector,    ///< some floats in a row
    Rotation,  ///< a quaternion, written as Euler angles
    Color,
    Curve,
    Gradient,
    Enumeration,
    Reference,  ///< a Ref to a node or component
    Shared,     ///< a shared pointer to an asset
    List,       ///< grows and shrinks
    Array,      ///< of fixed length; an Array can be replaced by another one
    Sequence,   ///< elements that have no places, such as those of a set
    Map,
    Record,  ///< a described class by value
    Opaque   ///< can be copied, nothing else
};

struct ValueType;

/// The operations of a collection on untyped values. Operations that a kind lacks are missing.
struct CollectionType {
    /// Called with one entry: its key, in maps only, and its value. Values of a sequence must not be changed.
    using Visitor = std::function<void(const void* key, void* value)>;

    const ValueType& (*element)();
    /// Maps only.
    const ValueType& (*key)();
    std::size_t (*count)(const void* collection);
    /// The entries from `first` to before `end`, all in one walk.
    void (*walk)(void* collection, std::size_t first, std::size_t end, const Visitor& visit);
    /// An array keeps its length, and all elements become empty ones.
    void (*clear)(void* collection);
    /// Lists and arrays only, as the next two, which a std::array lacks: its length is fixed.
    void* (*at)(void* collection, std::size_t index);
    void (*resize)(void* collection, std::size_t count);
    void (*remove)(void* collection, std::size_t index);
    /// In an array the new element is the first one. Not for maps.
    void (*add)(void* collection, const void* element);
    // Maps only. `insert` gives the value of a key, and adds one that is missing.
    bool (*contains)(const void* collection, const void* key);
    void* (*insert)(void* collection, const void* key);
    void (*erase)(void* collection, const void* key);
};

/// How values of one type are handled without naming the type. One exists for each type, whatever uses it. Operations
/// that the type lacks are missing.
struct ValueType {
    ValueKind kind;
    std::type_index type;
    std::size_t size;
    bool isSigned;
    /// Vectors: how many floats.
    int floats;
    /// Whether it may hold references, deep inside too.
    bool holdsReferences;
    void* (*create)() = nullptr;
    void (*destroy)(void* value) = nullptr;
    void (*copy)(void* to, const void* from) = nullptr;
    bool (*equal)(const void* a, const void* b) = nullptr;
    const CollectionType* collection = nullptr;
    /// References: whether an object is of the kind asked for. Shared: the same, for an asset that is then stored.
    bool (*accepts)(const Object& object) = nullptr;
    bool (*share)(void* value, std::shared_ptr<Asset> asset) = nullptr;
    std::shared_ptr<Asset> (*shared)(const void* value) = nullptr;
    /// References and shared pointers: the kind of what they name.
    std::type_index target = typeid(void);

    /// A reference to nothing, or a missing asset.
    bool IsNull(const void* value) const;
    std::int64_t GetInteger(const void* value) const;
    /// False when the number does not fit, or is no value of the enumeration.
    bool SetInteger(void* value, std::int64_t number) const;
    double GetReal(const void* value) const;
    void SetReal(void* value, double number) const;
};

template <class T>
const ValueType& ValueTypeOf();

namespace detail {

template <class T>
struct IsShared : std::false_type {};
template <class T>
struct IsShared<std::shared_ptr<T>> : std::bool_constant<std::derived_from<T, Asset>> {
    using Target = T;
};
template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {
    using Target = T;
};
template <class T>
struct IsList : std::false_type {};
template <class T>
struct IsList<std::vector<T>> : std::bool_constant<!std::is_same_v<T, bool>> {};
template <class T>
struct IsArray : std::false_type {};
template <class T, std::size_t N>
struct IsArray<std::array<T, N>> : std::true_type {};
template <class T>
struct IsArray<Array<T>> : std::true_type {};
template <class T>
struct IsQueue : std::false_type {};
template <class T>
struct IsQueue<std::deque<T>> : std::true_type {};
template <class T>
struct IsQueue<std::list<T>> : std::true_type {};
/// False for a class that is only declared.
template <class T>
concept IsDefined = requires {
    sizeof(T);
};
template <class T>
concept IsMap = requires {
    typename T::mapped_type;
};
template <class T>
concept IsSet = requires {
    typename T::key_type;
};

template <class T>
constexpr int FloatsOf = std::is_same_v<T, glm::vec2>                              ? 2
                         : std::is_same_v<T, glm::vec3>                            ? 3
                         : std::is_same_v<T, glm::vec4> || std::is_same_v<T, Rect> ? 4
                                                                                   : 0;

template <class T>
constexpr ValueKind KindOf() {
    if constexpr (std::is_same_v<T, bool>)
        return ValueKind::Bool;
    else if constexpr (std::is_enum_v<T>)
        return ValueKind::Enumeration;
    else if constexpr (std::is_integral_v<T>)
        return ValueKind::Integer;
    else if constexpr (std::is_floating_point_v<T>)
        return ValueKind::Real;
    else if constexpr (std::is_same_v<T, std::string>)
        return ValueKind::Text;
    else if constexpr (FloatsOf<T> > 0)
        return ValueKind::Vector;
    else if constexpr (std::is_same_v<T, glm::quat>)
        return ValueKind::Rotation;
    else if constexpr (std::is_same_v<T, Color>)
        return ValueKind::Color;
    else if constexpr (std::is_same_v<T, Curve>)
        return ValueKind::Curve;
    else if constexpr (std::is_same_v<T, Gradient>)
        return ValueKind::Gradient;
    else if constexpr (IsRef<T>::value)
        return ValueKind::Reference;
    else if constexpr (IsShared<T>::value)
        return ValueKind::Shared;
    else if constexpr (IsList<T>::value)
        return ValueKind::List;
    else if constexpr (IsArray<T>::value)
        return ValueKind::Array;
    else if constexpr (IsMap<T>)
        return ValueKind::Map;
    else if constexpr (IsSet<T> || IsQueue<T>::value)
        return ValueKind::Sequence;
    else if constexpr (boost::describe::has_describe_members<T>::value)
        return ValueKind::Record;
    else
        return ValueKind::Opaque;
}

template <class T>
void Walk(void* collection, std::size_t first, std::size_t end, const CollectionType::Visitor& visit) {
    T& all = *static_cast<T*>(collection);
    end = std::min(end, static_cast<std::size_t>(all.size()));
    if (first >= end) return;
    auto place = std::next(all.begin(), static_cast<std::ptrdiff_t>(first));
    for (; first < end; ++first, ++place) {
        if constexpr (IsMap<T>)
            visit(&place->first, &place->second);
        else
            visit(nullptr, const_cast<typename T::value_type*>(&*place));
    }
}

template <class T>
void AddListed(CollectionType& row) {
    using Element = typename T::value_type;
    row.at = [](void* c, std::size_t i) -> void* { return &(*static_cast<T*>(c))[i]; };
    if constexpr (IsList<T>::value) {
        row.resize = [](void* c, std::size_t n) { static_cast<T*>(c)->resize(n); };
        row.remove = [](void* c, std::size_t i) {
            auto& list = *static_cast<T*>(c);
            list.erase(list.begin() + static_cast<std::ptrdiff_t>(i));
        };
    } else {
        row.clear = [](void* c) { std::ranges::fill(*static_cast<T*>(c), Element()); };
    }
    if constexpr (std::is_same_v<T, Array<Element>>) {
        row.resize = [](void* c, std::size_t n) { *static_cast<T*>(c) = T(std::vector<Element>(n)); };
        row.remove = [](void* c, std::size_t i) { *static_cast<T*>(c) = RemoveAt(*static_cast<const T*>(c), i); };
        row.add = [](void* c, const void* element) {
            *static_cast<T*>(c) = Insert(*static_cast<const T*>(c), *static_cast<const Element*>(element), 0);
        };
    }
}

template <class T>
void AddMapped(CollectionType& row) {
    using Key = typename T::key_type;
    row.key = &ValueTypeOf<Key>;
    row.contains = [](const void* c, const void* key) {
        const T& map = *static_cast<const T*>(c);
        return map.find(*static_cast<const Key*>(key)) != map.end();
    };
    row.insert = [](void* c, const void* key) -> void* {
        return &(*static_cast<T*>(c))[*static_cast<const Key*>(key)];
    };
    row.erase = [](void* c, const void* key) { static_cast<T*>(c)->erase(*static_cast<const Key*>(key)); };
}

template <class T>
const CollectionType* CollectionOf() {
    constexpr ValueKind kind = KindOf<T>();
    constexpr bool isMap = kind == ValueKind::Map;
    if constexpr (kind < ValueKind::List || kind > ValueKind::Map) {
        return nullptr;
    } else {
        static const CollectionType type = [] {
            CollectionType row{};
            row.count = [](const void* c) -> std::size_t { return static_cast<const T*>(c)->size(); };
            row.walk = &Walk<T>;
            if constexpr (kind != ValueKind::Array) row.clear = [](void* c) { static_cast<T*>(c)->clear(); };
            if constexpr (isMap) {
                row.element = &ValueTypeOf<typename T::mapped_type>;
                AddMapped<T>(row);
            } else {
                using Element = typename T::value_type;
                row.element = &ValueTypeOf<Element>;
                if constexpr (kind != ValueKind::Array)
                    row.add = [](void* c, const void* element) {
                        T& all = *static_cast<T*>(c);
                        all.insert(all.end(), *static_cast<const Element*>(element));
                    };
                if constexpr (kind != ValueKind::Sequence) AddListed<T>(row);
            }
            return row;
        }();
        return &type;
    }
}

template <class T>
bool MayHoldReferences() {
    constexpr ValueKind kind = KindOf<T>();
    if constexpr (kind == ValueKind::List || kind == ValueKind::Array)
        return MayHoldReferences<typename T::value_type>();
    else if constexpr (kind == ValueKind::Map)
        return MayHoldReferences<typename T::mapped_type>();
    else
        return kind == ValueKind::Reference || kind == ValueKind::Record;
}

}  // namespace detail

template <class T>
const ValueType& ValueTypeOf() {
    static const ValueType type = [] {
        constexpr ValueKind kind = detail::KindOf<T>();
        ValueType row{.kind = kind,
                      .type = typeid(T),
                      .size = sizeof(T),
                      .isSigned = std::is_signed_v<T>,
                      .floats = detail::FloatsOf<T>,
                      .holdsReferences = detail::MayHoldReferences<T>()};
        if constexpr (std::is_default_constructible_v<T>) row.create = []() -> void* { return new T(); };
        row.destroy = [](void* value) { delete static_cast<T*>(value); };
        if constexpr (std::is_copy_assignable_v<T>)
            row.copy = [](void* to, const void* from) { *static_cast<T*>(to) = *static_cast<const T*>(from); };
        if constexpr (std::equality_comparable<T> && kind != ValueKind::List && kind != ValueKind::Map &&
                      kind != ValueKind::Sequence)
            row.equal = [](const void* a, const void* b) {
                return *static_cast<const T*>(a) == *static_cast<const T*>(b);
            };
        row.collection = detail::CollectionOf<T>();
        if constexpr (kind == ValueKind::Reference) {
            using Target = typename detail::IsRef<T>::Target;
            static_assert(detail::IsDefined<Target>,
                          "where a class with a described Ref<T> is registered, the header of T must be included");
            row.target = typeid(Target);
            row.accepts = [](const Object& object) { return dynamic_cast<const Target*>(&object) != nullptr; };
        }
        if constexpr (kind == ValueKind::Shared) {
            using Target = typename detail::IsShared<T>::Target;
            row.target = typeid(Target);
            row.share = [](void* value, std::shared_ptr<Asset> asset) {
                auto wanted = std::dynamic_pointer_cast<Target>(asset);
                if (asset && !wanted) return false;
                *static_cast<T*>(value) = std::move(wanted);
                return true;
            };
            row.shared = [](const void* value) -> std::shared_ptr<Asset> { return *static_cast<const T*>(value); };
        }
        return row;
    }();
    return type;
}

}  // namespace engine
