/*
 * Makes, empties and destroys volumes from code, and collects the blended components that apply at
 * a node. RuntimeVolume wraps such a volume around a given profile.
 */
#include "client/render/VolumeManager.h"

#include "engine/object/World.h"
#include "engine/render/Volume.h"

namespace client {

using engine::Ref;
using engine::VolumeStack;

Ref<engine::Volume> VolumeManager::QuickVolume(int layer, float priority) {
    const Ref<engine::Node> node = engine::NewNode("Quick Volume");
    // The node outlives scene changes, so it stays until somebody destroys it, as DestroyVolume
    // does.
    engine::World::Current().KeepThroughLoads(*node);
    node->SetLayer(layer);
    const auto volume = node->Add<engine::Volume>();
    volume->priority = priority;
    volume->Profile();
    return volume;
}

void VolumeManager::DestroyVolume(Ref<engine::Volume> volume) {
    if (!volume) return;
    ClearProfile(*volume);
    engine::DestroyNow(volume->GetNode());
}

void VolumeManager::ClearProfile(engine::Volume& volume) {
    // A profile that is not the volume's own keeps its components.
    if (volume.HasOwnProfile()) volume.Profile()->components.clear();
}

std::map<std::type_index, const engine::VolumeComponent*> VolumeManager::GrabComponents(const engine::Node& trigger,
                                                                                        std::uint32_t layerMask) {
    VolumeStack& stack = VolumeStack::Current();
    // Must precede the Get calls below, which read the values blended for this place.
    stack.Update(trigger.Position(), layerMask);
    std::map<std::type_index, const engine::VolumeComponent*> grabbed;
    // The volumes only tell which types occur; the pointers lead into the stack. A type found in
    // several volumes is entered once.
    for (const engine::Volume* volume : VolumeStack::Seen(layerMask))
        if (volume->sharedProfile)
            for (const auto& component : volume->sharedProfile->components)
                if (component) grabbed.try_emplace(typeid(*component), &stack.Get(typeid(*component)));
    return grabbed;
}

RuntimeVolume::RuntimeVolume(std::shared_ptr<engine::VolumeProfile> profile, int layer, float priority,
                             Ref<engine::Node> parent, bool enable)
    : mVolume(VolumeManager::QuickVolume(layer, priority)), mProfile(std::move(profile)) {
    mVolume->GetNode().SetParent(parent);
    mVolume->SetProfile(mProfile);
    // Comes last, so the volume has its parent and profile when its final state is set.
    mVolume->SetEnabled(enable);
}

void RuntimeVolume::SetEnabled(bool enabled) {
    if (mVolume) mVolume->SetEnabled(enabled);
}

}  // namespace client
