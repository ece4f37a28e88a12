#pragma once

#include <cstdint>
#include <memory>
#include <vector>

struct ALCdevice_struct;

namespace engine {

/// Records one stretch of sound at a time, on one channel. Tests put one of their own in place.
class Microphone {
public:
    static Microphone& Current();
    /// Null brings the machine's own back.
    static void SetCurrent(std::unique_ptr<Microphone> microphone);
    virtual ~Microphone();

    /// Whether there is one.
    virtual bool IsPresent();
    /// Records for so many seconds at the most, then stops by itself. Ends what was recorded before. False when there
    /// is no microphone.
    virtual bool Start(int seconds, int frequency);
    virtual bool IsRecording();
    /// How many samples have been recorded.
    virtual int Position();
    /// Stops, and gives what was recorded.
    virtual std::vector<std::int16_t> End();

private:
    ALCdevice_struct* mDevice = nullptr;
    int mCapacity = 0;
};

}  // namespace engine
