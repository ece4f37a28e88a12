/*
 * Records through an OpenAL capture device, whose own buffer holds the whole recording until End
 * fetches it. An open mDevice means that a recording exists, even one that is already full, and
 * End is what closes it.
 */
#include "engine/audio/Microphone.h"

#include <AL/al.h>
#include <AL/alc.h>

#include <algorithm>

namespace engine {
namespace {

std::unique_ptr<Microphone>& Holder() {
    // Made at the first use. Handing out the pointer by reference lets SetCurrent exchange the
    // object, which ends references from an earlier Current().
    static std::unique_ptr<Microphone> microphone = std::make_unique<Microphone>();
    return microphone;
}

/// The list of devices may name some that are not there: only opening one tells. Its buffer takes the whole recording.
ALCdevice* Open(int frequency, int samples) {
    return alcCaptureOpenDevice(nullptr, static_cast<ALCuint>(frequency), AL_FORMAT_MONO16, samples);
}

}  // namespace

Microphone& Microphone::Current() {
    return *Holder();
}
void Microphone::SetCurrent(std::unique_ptr<Microphone> microphone) {
    Holder() = microphone ? std::move(microphone) : std::make_unique<Microphone>();
}

Microphone::~Microphone() {
    Microphone::End();
}

bool Microphone::IsPresent() {
    if (mDevice) return true;
    // A tenth of a second of buffer is enough for a trial; the device is closed again at once.
    ALCdevice* device = Open(16000, 1600);
    return device && alcCaptureCloseDevice(device);
}

bool Microphone::Start(int seconds, int frequency) {
    End();
    mCapacity = seconds * frequency;
    mDevice = Open(frequency, mCapacity);
    if (mDevice) alcCaptureStart(mDevice);
    return mDevice;
}

int Microphone::Position() {
    ALCint count = 0;
    if (mDevice) alcGetIntegerv(mDevice, ALC_CAPTURE_SAMPLES, 1, &count);
    // The device may hold more than was asked for. Five seconds at 16000 end at 80000 samples, and
    // IsRecording turns false there.
    return std::min(count, mCapacity);
}

bool Microphone::IsRecording() {
    return mDevice && Position() < mCapacity;
}

std::vector<std::int16_t> Microphone::End() {
    if (!mDevice) return {};
    // Stopping first keeps the count from growing between measuring and fetching. Both need the
    // device still open.
    alcCaptureStop(mDevice);
    std::vector<std::int16_t> samples(static_cast<std::size_t>(Position()));
    alcCaptureSamples(mDevice, samples.data(), static_cast<ALCsizei>(samples.size()));
    alcCaptureCloseDevice(mDevice);
    mDevice = nullptr;
    return samples;
}

}  // namespace engine
