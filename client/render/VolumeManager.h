#pragma once

#include <map>
#include <memory>
#include <typeindex>

#include "engine/object/Ref.h"

namespace engine {
class Node;
class Volume;
class VolumeComponent;
class VolumeProfile;
}  // namespace engine

namespace client {

/// Volumes that the program makes while it runs.
namespace VolumeManager {

/// Makes a volume that reaches everywhere and survives scene loads, with a profile of its own.
engine::Ref<engine::Volume> QuickVolume(int layer, float priority);
/// Destroys a volume at once, and empties its own profile.
void DestroyVolume(engine::Ref<engine::Volume> volume);
/// Takes all components out of the volume's own profile.
void ClearProfile(engine::Volume& volume);
/// Blends all volumes for a camera at that place: one component of each type that a shared profile has. The result
/// changes when the next camera is drawn.
std::map<std::type_index, const engine::VolumeComponent*> GrabComponents(const engine::Node& trigger,
                                                                         std::uint32_t layerMask);

}  // namespace VolumeManager

/// A quick volume below some parent.
class RuntimeVolume {
public:
    RuntimeVolume() = default;
    RuntimeVolume(std::shared_ptr<engine::VolumeProfile> profile, int layer, float priority,
                  engine::Ref<engine::Node> parent, bool enable);

    const std::shared_ptr<engine::VolumeProfile>& Profile() const { return mProfile; }
    void SetEnabled(bool enabled);

private:
    engine::Ref<engine::Volume> mVolume;
    std::shared_ptr<engine::VolumeProfile> mProfile;
};

}  // namespace client
