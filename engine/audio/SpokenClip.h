#pragma once

#include <memory>

#include "engine/audio/Microphone.h"

namespace engine {

class AudioClip;

/// The machine's microphone. Where there is none, it records a clip, which repeats from the start of each recording on.
class SpokenClip : public Microphone {
public:
    explicit SpokenClip(std::shared_ptr<AudioClip> clip);

    bool IsPresent() override { return true; }
    bool Start(int seconds, int frequency) override;
    bool IsRecording() override;
    int Position() override;
    std::vector<std::int16_t> End() override;

private:
    std::shared_ptr<AudioClip> mClip;
    /// In seconds of real time; negative while the clip is not recorded.
    double mStart = -1;
    int mSeconds = 0;
    int mFrequency = 0;
};

}  // namespace engine
