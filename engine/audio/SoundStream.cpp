/*
 * Converts 16-bit samples to the channels a voice needs, and keeps a voice supplied from a long
 * clip with four buffers of a quarter second each. A buffer is either in mFree or in mQueue, which
 * mirrors the voice's queue in the same order. Seek empties the queue and sets mNext, the next
 * moment to copy; Feed then takes back played buffers and refills them from there. Positions count
 * moments, one sample for each channel, and not single samples.
 */
#include "engine/audio/SoundStream.h"

#include <AL/al.h>

#include <algorithm>

#include "engine/audio/AudioClip.h"

namespace engine {
namespace {

/// Pieces in a second of sound.
constexpr int Pieces = 4;

/// Turns mono into stereo, or stereo into mono.
AudioClip::SampleList Changed(const std::int16_t* samples, std::size_t count, int channels) {
    AudioClip::SampleList changed;
    changed.reserve(count * static_cast<std::size_t>(channels));
    // The sum is formed as int, so loud channels do not overflow: 30000 and 20000 give 25000.
    for (std::size_t i = 0; i < count; ++i)
        if (channels == 2)
            changed.insert(changed.end(), 2, samples[i]);
        else
            changed.push_back(static_cast<std::int16_t>((samples[i * 2] + samples[i * 2 + 1]) / 2));
    return changed;
}

}  // namespace

void Upload(unsigned buffer, int channels, const AudioClip& clip, std::size_t first, std::size_t last) {
    const bool fits = clip.Channels() == channels;
    // The start is scaled by the clip's channels, the byte count below by the target's: 11025
    // moments as stereo are 44100 bytes, whatever the clip has.
    const std::int16_t* samples = clip.Samples().data() + first * static_cast<std::size_t>(clip.Channels());
    const AudioClip::SampleList changed = fits ? AudioClip::SampleList() : Changed(samples, last - first, channels);
    const std::size_t bytes = (last - first) * static_cast<std::size_t>(channels) * sizeof *samples;
    alBufferData(buffer, channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, fits ? samples : changed.data(),
                 static_cast<ALsizei>(bytes), clip.Frequency());
}

// mLength is read through mClip, which therefore has to stay declared before it.
SoundStream::SoundStream(unsigned voice, std::shared_ptr<AudioClip> clip, int channels)
    : mVoice(voice), mClip(std::move(clip)), mChannels(channels), mLength(mClip->Moments()) {
    alGenBuffers(static_cast<ALsizei>(mBuffers.size()), mBuffers.data());
    mFree.assign(mBuffers.begin(), mBuffers.end());
}

SoundStream::~SoundStream() {
    // Buffers that are still attached to a voice cannot be deleted, so the voice has to exist
    // until here.
    Seek(0);
    alDeleteBuffers(static_cast<ALsizei>(mBuffers.size()), mBuffers.data());
}

void SoundStream::Seek(float seconds) {
    // OpenAL lets go of the queue only on a voice that is not playing. Setting buffer 0 then
    // detaches all pieces, played or not.
    alSourceStop(mVoice);
    alSourcei(mVoice, AL_BUFFER, 0);
    mQueue.clear();
    mFree.assign(mBuffers.begin(), mBuffers.end());
    mNext = std::min(static_cast<std::size_t>(seconds * static_cast<float>(mClip->Frequency())), mLength);
}

bool SoundStream::Feed(bool loop) {
    ALint played = 0;
    alGetSourcei(mVoice, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) {
        // The voice returns its oldest buffer first, which is the front of mQueue.
        alSourceUnqueueBuffers(mVoice, 1, &mQueue.front().buffer);
        mFree.push_back(mQueue.front().buffer);
        mQueue.pop_front();
    }
    // The sound has looped in the queue already, but is to end after all.
    if (!loop && !mQueue.empty() && mNext < mQueue.front().first) mNext = mLength;
    const auto length = static_cast<std::size_t>(mClip->Frequency() / Pieces);
    while (!mFree.empty() && (mNext < mLength || loop)) {
        if (mNext >= mLength) mNext = 0;
        // The last piece may be shorter. It is not padded, so a loop joins without a gap.
        const std::size_t last = std::min(mNext + length, mLength);
        const Piece piece{mFree.back(), mNext};
        mFree.pop_back();
        Upload(piece.buffer, mChannels, *mClip, piece.first, last);
        alSourceQueueBuffers(mVoice, 1, &piece.buffer);
        mQueue.push_back(piece);
        mNext = last;
    }
    return !mQueue.empty();
}

float SoundStream::PlayTime() const {
    if (mQueue.empty()) return static_cast<float>(mNext) / static_cast<float>(mClip->Frequency());
    ALint offset = 0;
    alGetSourcei(mVoice, AL_SAMPLE_OFFSET, &offset);
    // A loop may have begun anew within the queue.
    const std::size_t place = mQueue.front().first + static_cast<std::size_t>(offset);
    return static_cast<float>(place % mLength) / static_cast<float>(mClip->Frequency());
}

}  // namespace engine
