#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "client/resources/LoadTicket.h"
#include "engine/object/Component.h"

namespace engine {
class AudioClip;
}

namespace client {

/// Loads the sounds of one audio track of a cut-scene, in the order of its clips.
class TimelineSound : public engine::Component {
public:
    /// The name of the track.
    std::string bindRootName;
    std::vector<std::string> soundList;

    void StartLoad(std::function<void()> loaded);
    bool IsLoaded() const { return isLoaded; }
    /// Null for those that could not be loaded.
    const std::vector<std::shared_ptr<engine::AudioClip>>& Clips() const { return audioList; }

private:
    std::vector<std::shared_ptr<engine::AudioClip>> audioList;
    std::vector<LoadTicket> mLoads;
    std::size_t loadCount = 0;
    bool isLoaded = false;

    BOOST_DESCRIBE_CLASS(TimelineSound, (Component), (bindRootName, soundList), (), ())
};

}  // namespace client
