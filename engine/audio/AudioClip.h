#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Asset.h"

namespace engine {

class AssetKinds;

/// A sound, as 16-bit samples: those of all channels side by side, moment by moment.
class AudioClip : public Asset {
public:
    AudioClip(int channels, int frequency, std::vector<std::int16_t> samples)
        : mChannels(channels), mFrequency(frequency), mSamples(std::move(samples)) {}

    int Channels() const { return mChannels; }
    /// Moments in a second.
    int Frequency() const { return mFrequency; }
    const std::vector<std::int16_t>& Samples() const { return mSamples; }
    /// In seconds.
    float Length() const;
    /// There is nothing in it that could be played.
    bool HasFailed() const { return Length() == 0; }

private:
    int mChannels;
    int mFrequency;
    std::vector<std::int16_t> mSamples;
};

/// Reads WAV, OGG and MP3. Nothing, after one log line, for what is damaged or cut short.
std::shared_ptr<AudioClip> ReadAudioClip(std::string_view bytes, const std::string& file);

void RegisterAudioAssets(AssetKinds& kinds);

}  // namespace engine
