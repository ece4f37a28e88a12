#pragma once

#include <array>
#include <map>
#include <memory>
#include <vector>

#include "engine/object/Ref.h"

struct ALCcontext_struct;
struct ALCdevice_struct;

namespace engine {

class AudioClip;
class AudioSource;
class Loop;

/// Plays the sounds of a loop. At most one exists at a time; start-up makes it, and so does a test.
class AudioDevice {
public:
    enum class Output {
        Speakers,  ///< without a sound card, the same as Silent
        Silent     ///< nothing is heard, but all sounds take their time
    };
    static constexpr int Frequency = 44100;

    AudioDevice(Loop& loop, Output output);
    ~AudioDevice();
    AudioDevice(const AudioDevice&) = delete;
    /// Null when there is none: then no sound plays.
    static AudioDevice* Current();

    /// Silent only: what the last frame would have sounded like, left and right side by side.
    const std::vector<float>& Heard() const { return mHeard; }
    /// Holds everything while the application is away.
    void SetPaused(bool paused);

private:
    friend class AudioSource;

    void Open(Output output);
    /// Ends all sounds.
    void Close();
    /// The sound card was pulled out, or its service has ended.
    bool IsLost() const;
    /// Sounds go on from another card, or silently where there is none.
    void Replace();

    void Update();
    void NoticeEnds();
    /// The library's copy of a short clip, which all its plays share.
    unsigned BufferOf(const std::shared_ptr<AudioClip>& clip, int channels);
    void PlaceListener();
    void Render(float seconds);

    ALCdevice_struct* mDevice = nullptr;
    ALCcontext_struct* mContext = nullptr;
    bool mSilent = false;
    bool mPaused = false;
    /// Silent only: samples that are due by now, with the fraction of the next one.
    double mOwed = 0;
    std::vector<float> mHeard;
    /// Sources that play, wait or are paused.
    std::vector<Ref<AudioSource>> mSources;
    /// Of each clip as mono and as stereo; 0 where nobody has needed it.
    std::map<std::weak_ptr<AudioClip>, std::array<unsigned, 2>, std::owner_less<>> mBuffers;
};

}  // namespace engine
