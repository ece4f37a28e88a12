/*
 * Copies a subtree of nodes in two passes. Copy creates nodes, components and field values from
 * the root down and notes in mWork which original id belongs to which copy. Connect then points
 * references inside the copied components at the copies. It has to run after the outermost Copy
 * has returned, because a field may refer to a node that is copied later.
 */
#include "engine/object/Copier.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/object/Node.h"

namespace engine {

Copier::~Copier() {
    // The lists are emptied first, so sSpare keeps their capacity but no pointers to nodes.
    mWork.components.clear();
    mWork.copies.clear();
    sSpare = std::move(mWork);
}

std::unique_ptr<Node> Copier::Copy(const Node& source) {
    auto copy = std::make_unique<Node>(source.mName);
    copy->mTag = source.mTag;
    copy->mLayer = source.mLayer;
    copy->mActive = source.mActive;
    copy->mPosition = source.mPosition;
    copy->mRotation = source.mRotation;
    copy->mScale = source.mScale;
    mWork.copies.emplace_back(source.Id(), copy.get());

    copy->mComponents.reserve(source.mComponents.size());
    for (const auto& component : source.mComponents) {
        if (component->IsDying()) continue;
        const TypeInfo* type = Types::All().Of(*component);
        if (!type || !type->makeComponent) {
            // The skipped component gets no entry in copies, so references to it still name the
            // original.
            LogError("A component of an unregistered type is not copied: " + component->Description());
            continue;
        }
        const Ref<Component> added = copy->Add(*type);
        added->SetEnabled(component->Enabled());
        mWork.copies.emplace_back(component->Id(), added.Get());
        mWork.components.push_back({component.get(), added.Get(), type});
        // References still name the originals after this; Connect needs those ids to find the
        // copies.
        CopyFields(mWork.components.back());
    }
    copy->mChildren.Reserve(source.mChildren.Living().size());
    for (const auto& child : source.mChildren.Living()) copy->AddPart(Copy(*child));
    return copy;
}

void Copier::CopyFields(const Pair& pair) {
    // Follows the chain of bases, so inherited fields are copied as well.
    for (const TypeInfo* type = pair.type; type; type = type->base)
        for (const Field& field : type->fields)
            if (!field.isStatic && !field.isConstant && field.type->copy)
                field.type->copy(field.In(pair.to), field.In(static_cast<const void*>(pair.from)));
}

void Copier::Connect() {
    // Mostly sorted already: the originals were made in the same order.
    if (!std::is_sorted(mWork.copies.begin(), mWork.copies.end())) std::sort(mWork.copies.begin(), mWork.copies.end());
    for (const Pair& pair : mWork.components) ConnectFields(*pair.type, pair.to);
}

void Copier::ConnectFields(const TypeInfo& info, void* object) {
    for (const TypeInfo* type = &info; type; type = type->base)
        for (const Field& field : type->fields)
            if (field.type->holdsReferences && !field.isStatic) ConnectValue(*field.type, field.In(object));
}

void Copier::ConnectValue(const ValueType& type, void* value) {
    switch (type.kind) {
        case ValueKind::Reference: {
            auto& reference = *static_cast<RefBase*>(value);
            // Needs the order that Connect establishes. An id that is not found belongs to
            // something outside the copied subtree, and the reference stays as it is.
            const auto found = std::lower_bound(mWork.copies.begin(), mWork.copies.end(), reference.Id(),
                                                [](const auto& copy, std::uint32_t id) { return copy.first < id; });
            if (found != mWork.copies.end() && found->first == reference.Id()) reference = RefBase(found->second);
            break;
        }
        case ValueKind::List:
        case ValueKind::Array:
        case ValueKind::Map:
            // Goes into each element by its own type, so references in lists of records or in
            // nested lists are reached too.
            type.collection->walk(value, 0, type.collection->count(value), [&](const void*, void* element) {
                ConnectValue(type.collection->element(), element);
            });
            break;
        case ValueKind::Record:
            if (const TypeInfo* record = Types::All().Find(type.type)) ConnectFields(*record, value);
            break;
        default:
            break;
    }
}

}  // namespace engine
