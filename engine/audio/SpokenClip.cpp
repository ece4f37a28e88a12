/*
 * Lets a clip stand in for a microphone that does not open. A negative mStart passes calls on to
 * Microphone; otherwise the recording exists only as elapsed time, and its samples are computed in
 * End.
 */
#include "engine/audio/SpokenClip.h"

#include <algorithm>

#include "engine/audio/AudioClip.h"
#include "engine/run/Clock.h"

namespace engine {

SpokenClip::SpokenClip(std::shared_ptr<AudioClip> clip) : mClip(std::move(clip)) {}

bool SpokenClip::Start(int seconds, int frequency) {
    // This also makes mStart negative, so the End that Microphone::Start calls reaches the real
    // device.
    End();
    if (Microphone::Start(seconds, frequency)) return true;
    mStart = Time().Real();
    mSeconds = seconds;
    mFrequency = frequency;
    return true;
}

bool SpokenClip::IsRecording() {
    return mStart < 0 ? Microphone::IsRecording() : Position() < mSeconds * mFrequency;
}

int SpokenClip::Position() {
    if (mStart < 0) return Microphone::Position();
    return static_cast<int>(std::min(Time().Real() - mStart, double(mSeconds)) * mFrequency);
}

std::vector<std::int16_t> SpokenClip::End() {
    if (mStart < 0) return Microphone::End();
    // Counted before mStart is reset, since Position would then ask the microphone.
    std::vector<std::int16_t> samples(static_cast<std::size_t>(Position()));
    mStart = -1;
    if (mClip->Samples().empty()) return samples;  // damaged, which shows only once it has been read
    const auto channels = static_cast<std::size_t>(mClip->Channels());
    for (std::size_t i = 0; i < samples.size(); ++i) {
        // Picks the clip's sample at the same time, without smoothing: from 44100 to 16000, sample
        // 100 comes from moment 275. The remainder below repeats the clip, and its first channel
        // is taken.
        const std::size_t place =
            i * static_cast<std::size_t>(mClip->Frequency()) / static_cast<std::size_t>(mFrequency);
        samples[i] = mClip->Samples()[place % mClip->Moments() * channels];
    }
    return samples;
}

}  // namespace engine
