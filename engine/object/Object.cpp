/*
 * Gives each object a slot and a rising id, which references copy. Forgetting an object clears its
 * slot, so the copied id no longer matches even when the slot is used again. Slot 0 is never
 * handed out.
 */
#include "engine/object/Object.h"

#include <vector>

namespace engine {

struct SlotTable {
    std::vector<RefBase::Slot> slots{{nullptr, 0}};
    std::vector<std::uint32_t> free;
    std::uint32_t lastId = 0;

    static SlotTable& Get() {
        static SlotTable* table = new SlotTable;  // outlives every static reference
        return *table;
    }
};

constinit RefBase::Slot RefBase::sNothing{nullptr, 0};
constinit RefBase::Slot* RefBase::sSlots = &RefBase::sNothing;

RefBase::RefBase(const Object* object) {
    if (!object) return;
    mIndex = object->mIndex;
    mId = object->mId;
}

Object::Object() {
    SlotTable& table = SlotTable::Get();
    mId = ++table.lastId;
    if (table.free.empty()) {
        mIndex = static_cast<std::uint32_t>(table.slots.size());
        table.slots.push_back({this, mId});
        // Growth can move the slots, so the shared pointer is renewed.
        RefBase::sSlots = table.slots.data();
    } else {
        mIndex = table.free.back();
        table.free.pop_back();
        table.slots[mIndex] = {this, mId};
    }
}

Object::~Object() {
    Forget();
}

void Object::Forget() {
    mLife = Life::Gone;
    SlotTable& table = SlotTable::Get();
    // The destructor may come after an earlier Forget; the slot may then belong to another object
    // and must not be freed twice.
    if (table.slots[mIndex].id != mId) return;
    table.slots[mIndex] = {nullptr, 0};
    table.free.push_back(mIndex);
}

}  // namespace engine
