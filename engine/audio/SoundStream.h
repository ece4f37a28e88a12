#pragma once

#include <array>
#include <deque>
#include <memory>
#include <vector>

namespace engine {

class AudioClip;

/// Copies what a clip has from one moment to another into one of the library's buffers, as mono or stereo. Mono
/// sounds are placed in space, stereo ones play as they are: in the middle, a mono one would come out softer.
void Upload(unsigned buffer, int channels, const AudioClip& clip, std::size_t first, std::size_t last);

/// Gives a voice of the library a long clip in pieces: to copy it as a whole would hold up a frame.
class SoundStream {
public:
    SoundStream(unsigned voice, std::shared_ptr<AudioClip> clip, int channels);
    ~SoundStream();
    SoundStream(const SoundStream&) = delete;

    /// Stops the voice; the next samples come from there.
    void Seek(float seconds);
    /// Fills the voice's queue, which lasts for a second: call it again before that. False when nothing more will come.
    bool Feed(bool loop);
    /// The place in the clip, in seconds.
    float PlayTime() const;

private:
    struct Piece {
        unsigned buffer;
        std::size_t first;
    };

    unsigned mVoice;
    std::shared_ptr<AudioClip> mClip;
    int mChannels;
    std::size_t mLength;
    std::size_t mNext = 0;
    std::array<unsigned, 4> mBuffers{};
    std::vector<unsigned> mFree;
    /// The voice's queue, beginning with the piece that plays.
    std::deque<Piece> mQueue;
};

}  // namespace engine
