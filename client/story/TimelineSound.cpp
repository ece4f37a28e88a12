/*
 * Requests all sounds of the list and counts the answers; the callback runs once the last has
 * come, whether it loaded or not.
 */
#include "client/story/TimelineSound.h"

#include "engine/audio/AudioClip.h"
#include "engine/base/Log.h"

namespace client {

void TimelineSound::StartLoad(std::function<void()> loaded) {
    // The slots exist before the first request, so answers in another order still land at their
    // clip's place.
    audioList.assign(soundList.size(), nullptr);
    mLoads.resize(soundList.size());
    const auto finish = [this, loaded] {
        if (loadCount < soundList.size()) return;
        isLoaded = true;
        loaded();
    };
    for (std::size_t i = 0; i < soundList.size(); ++i)
        mLoads[i] = LoadTicket(soundList[i], [=, this](const std::shared_ptr<engine::Asset>& asset) {
            if (!asset) engine::LogError("AudioLoad resObj is null ; bundle:" + soundList[i]);
            audioList[i] = std::dynamic_pointer_cast<engine::AudioClip>(asset);
            ++loadCount;
            finish();
        });
    // With an empty list no answer would ever call finish.
    if (soundList.empty()) finish();
}

}  // namespace client
