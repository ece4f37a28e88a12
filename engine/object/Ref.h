#pragma once

#include <compare>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>

namespace engine {

class Object;

/// Thrown where a reference is used whose object is gone, or which never had one. The guards of the frame catch it.
class MissingReference : public std::runtime_error {
public:
    MissingReference() : std::runtime_error("The object that a reference names is gone.") {}
};

/// The untyped part of all references: the number of a slot and the id that the slot must still hold.
class RefBase {
public:
    RefBase() = default;
    explicit RefBase(const Object* object);
    RefBase(const Object& object) : RefBase(&object) {}

    /// The object, or null once it is gone.
    Object* Find() const {
        const Slot& slot = sSlots[mIndex];
        return slot.id == mId ? slot.object : nullptr;
    }
    explicit operator bool() const { return Find() != nullptr; }
    /// Never reused; 0 for a reference that never had an object.
    std::uint32_t Id() const { return mId; }

    friend bool operator==(RefBase a, RefBase b) { return a.mId == b.mId; }
    friend bool operator==(RefBase a, std::nullptr_t) { return !a; }
    friend auto operator<=>(RefBase a, RefBase b) { return a.mId <=> b.mId; }

private:
    friend class Object;
    friend struct SlotTable;
    struct Slot {
        Object* object;
        std::uint32_t id;
    };
    /// Slot 0 stays empty: it is where references without an object look.
    static Slot sNothing;
    static Slot* sSlots;

    std::uint32_t mIndex = 0;
    std::uint32_t mId = 0;
};

/// The only way to remember an object. Cheap to copy, usable as a key, safe when the object has gone.
/// A forward declaration of T is enough everywhere but at -> and *.
template <class T>
class Ref : public RefBase {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : RefBase(object) {}
    Ref(T& object) : RefBase(&object) {}
    template <class Derived>
    requires std::derived_from<Derived, T> Ref(Ref<Derived> other) : RefBase(other) {}

    /// The object, or null once it is gone. Do not keep it beyond the statement.
    T* Get() const { return static_cast<T*>(Find()); }
    /// Null when no object was named; throws for one that is gone.
    T* GetOrNone() const { return Id() ? &**this : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        Object* object = Find();
        if (!object) throw MissingReference();
        return static_cast<T&>(*object);
    }
};

/// A reference to the same object as another kind; empty when it is not of that kind.
template <class T, class U>
Ref<T> As(Ref<U> ref) {
    return Ref<T>(dynamic_cast<T*>(ref.Get()));
}

}  // namespace engine

template <>
struct std::hash<engine::RefBase> {
    std::size_t operator()(engine::RefBase ref) const noexcept { return ref.Id(); }
};
template <class T>
struct std::hash<engine::Ref<T>> : std::hash<engine::RefBase> {};
