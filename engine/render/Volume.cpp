/*
 * Blends the settings of enabled volumes into one set of components for a given place.
 * VolumeStack::Update first puts its rows back to their defaults, then goes through the volumes by
 * rising priority and moves each overridden parameter towards the volume's value by its weight
 * there. The stack from Current is shared, so what Get shows holds only until the next Update.
 */
#include "engine/render/Volume.h"

#include <algorithm>
#include <stdexcept>

#include "engine/object/Node.h"
#include "engine/object/Types.h"

namespace engine {
namespace {

// Throws for a type that is unknown, cannot be made or is no volume component, so callers need no
// null check.
std::shared_ptr<VolumeComponent> MakeComponent(std::type_index type) {
    const TypeInfo* info = Types::All().Find(type);
    auto made = info && info->makeAsset ? std::dynamic_pointer_cast<VolumeComponent>(info->makeAsset()) : nullptr;
    if (!made) throw std::logic_error(std::string("This is no registered volume component: ") + type.name());
    return made;
}

}  // namespace

void EulerParameter::Blend(const VolumeParameterBase& other, float weight) {
    // Mixed as plain numbers, 350 and 10 degrees would meet at 180, the opposite direction; so the
    // angles are turned into rotations first.
    const glm::vec3 wanted = static_cast<const EulerParameter&>(other).value;
    value = ToEuler(Slerp(FromEuler(value), FromEuler(wanted), weight));
}

void VolumeComponent::SetAllOverrides(bool overridden) {
    for (const NamedParameter& row : Parameters()) row.parameter->overrideState = overridden;
}

std::shared_ptr<VolumeComponent> VolumeProfile::Find(std::type_index type) const {
    for (const auto& component : components)
        if (component && std::type_index(typeid(*component)) == type) return component;
    return nullptr;
}

std::shared_ptr<VolumeComponent> VolumeProfile::Add(std::type_index type, bool overrides) {
    if (auto known = Find(type)) return known;
    auto made = MakeComponent(type);
    made->SetAllOverrides(overrides);
    components.push_back(made);
    return made;
}

std::shared_ptr<VolumeProfile> VolumeProfile::Copy() const {
    auto copy = std::make_shared<VolumeProfile>();
    for (const auto& component : components)
        if (component) copy->components.push_back(component->Copy());
    return copy;
}

Roster<Volume>& Volume::All() {
    static Roster<Volume> all;
    return all;
}

void Volume::OnEnable() {
    All().Join(*this);
}
void Volume::OnDisable() {
    All().Leave(*this);
}

const std::shared_ptr<VolumeProfile>& Volume::Profile() {
    // The copy has components of its own, so changes through it do not reach other volumes with
    // the same shared profile.
    if (!mProfile) mProfile = sharedProfile ? sharedProfile->Copy() : std::make_shared<VolumeProfile>();
    return mProfile;
}

float Volume::WeightAt(glm::vec3 place) const {
    const float most = Clamp01(weight);
    if (isGlobal) return most;
    const glm::vec3 half = glm::abs(size) * 0.5f;
    // The nearest point of the box is found in the node's space but measured in world space, so
    // blendDistance does not scale with the node. With weight 1 and blendDistance 4, a place 1
    // outside of the box gets 0.75.
    const glm::vec3 nearest = GetNode().ToWorld(glm::clamp(GetNode().ToLocal(place), -half, half));
    const float distance = glm::distance(nearest, place);
    // Inside of the box the two conversions may leave a tiny rounding error, which must not count
    // as being outside.
    if (distance < 1e-4f) return most;
    return blendDistance > 0 ? most * Clamp01(1 - distance / blendDistance) : 0;
}

VolumeStack& VolumeStack::Current() {
    static VolumeStack stack;
    return stack;
}

std::vector<Volume*> VolumeStack::Seen(std::uint32_t layerMask) {
    std::vector<Volume*> seen;
    Volume::All().ForEach([&](Volume& volume) {
        if (volume.weight > 0 && layerMask >> volume.GetNode().Layer() & 1) seen.push_back(&volume);
    });
    // The id decides between equal priorities, so the order does not depend on the roster.
    std::sort(seen.begin(), seen.end(), [](const Volume* a, const Volume* b) {
        return std::pair(a->priority, a->Id()) < std::pair(b->priority, b->Id());
    });
    return seen;
}

void VolumeStack::Update(glm::vec3 position, std::uint32_t layerMask) {
    // Without this reset, values from the previous camera would stay in parameters that no volume
    // overrides now.
    for (const Row& row : mRows)
        for (std::size_t i = 0; i < row.values.size(); ++i)
            row.values[i].parameter->CopyValue(*row.standard[i].parameter);
    for (const Volume* volume : Seen(layerMask)) {
        const float weight = volume->WeightAt(position);
        if (weight == 0 || !volume->ShownProfile()) continue;
        for (const auto& component : volume->ShownProfile()->components) {
            if (!component || !component->active) continue;
            const auto wanted = component->Parameters();
            // Find may add a row and move the others, so this reference is taken anew for each
            // component. Both lists come from the same class and match by index.
            const auto& blended = Find(typeid(*component)).values;
            for (std::size_t i = 0; i < wanted.size(); ++i)
                if (wanted[i].parameter->overrideState) blended[i].parameter->Blend(*wanted[i].parameter, weight);
        }
    }
}

VolumeComponent& VolumeStack::Get(std::type_index type) {
    return *Find(type).blended;
}

VolumeStack::Row& VolumeStack::Find(std::type_index type) {
    for (Row& row : mRows)
        if (row.type == type) return row;
    // One instance takes the blended values, the other keeps the defaults. Both live outside of
    // the vector, so references from Get stay valid when it grows.
    Row& row = mRows.emplace_back(Row{type, MakeComponent(type), MakeComponent(type), {}, {}});
    row.values = row.blended->Parameters();
    row.standard = row.defaults->Parameters();
    return row;
}

}  // namespace engine
