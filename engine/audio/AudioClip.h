#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <future>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Enlisted.h"

namespace engine {

class AssetKinds;

/// A sound, as interleaved 16-bit samples: at each moment one for every channel.
class AudioClip : public Asset {
public:
    using SampleList = std::vector<std::int16_t>;
    /// Reads the samples on a thread of its own; ends early, with whatever it has, when told to stop. None at all mean
    /// that it failed.
    using Reader = std::function<SampleList(const std::atomic<bool>& stop)>;

    AudioClip(int channels, int frequency, SampleList samples);
    /// `length` in seconds is what the samples are expected to last.
    AudioClip(int channels, int frequency, float length, Reader reader);
    ~AudioClip() override;

    int Channels() const { return mChannels; }
    /// Moments in a second.
    int Frequency() const { return mFrequency; }
    /// In seconds.
    float Length() const { return mLength; }
    /// False while a long one is still being read.
    bool IsReady() const;
    /// Waits until it is ready.
    const SampleList& Samples() const;
    /// How many samples each channel has; waits, too.
    std::size_t Moments() const { return Samples().size() / static_cast<std::size_t>(mChannels); }
    /// In bytes; 0 while it is still being read.
    std::size_t MemorySize() const { return IsReady() ? Samples().size() * sizeof(std::int16_t) : 0; }
    /// There is nothing in it that could be played, as far as known.
    bool HasFailed() const { return mLength <= 0; }

private:
    int mChannels;
    int mFrequency;
    mutable float mLength;
    mutable SampleList mSamples;
    std::atomic<bool> mStop = false;
    mutable std::future<SampleList> mReading;
    Enlisted<AudioClip> mEnlisted{*this};
};

/// Reads WAV, OGG and MP3. Null, after one log line, for what is damaged or cut short; a long sound, which is read
/// beside the frames, may turn out so later.
std::shared_ptr<AudioClip> ReadAudioClip(std::string_view bytes, const std::string& file);

void RegisterAudioAssets(AssetKinds& kinds);

}  // namespace engine
