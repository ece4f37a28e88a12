#pragma once

#include <algorithm>
#include <cstdint>

namespace engine {

/// When something happened, in seconds of the real clock. Some systems only tell what has happened since they were last
/// asked, which on a slow device is long ago.
struct Moment {
    double earliest = 0, latest = 0;

    /// The shortest time that can have passed since an earlier one.
    double Since(const Moment& before) const { return std::max(earliest - before.latest, 0.0); }
};

/// The clocks of the frame, in seconds. The loop writes them; anyone may set the scale.
struct Clock {
    /// How fast game time runs, compared with real time. The loop clamps it to 0..100.
    float scale = 1;
    float fixedStep = 0.02f;

    /// How long this frame lasts: scaled, in real time, and smoothed over the last frames. Inside a fixed step, `delta`
    /// is the step.
    float delta = 0;
    float unscaledDelta = 0;
    float smoothDelta = 0;
    /// Since the start: scaled, and counted in fixed steps.
    double game = 0;
    double fixed = 0;
    std::uint64_t frame = 0;

    /// Real time since the start; goes on within a frame. When frames are stepped by hand, it moves with them.
    double Real() const;
    /// Real time in whole milliseconds.
    std::int64_t RealMilliseconds() const { return static_cast<std::int64_t>(Real() * 1000); }
    bool FollowsMachine() const { return mMachineStart >= 0; }

private:
    friend class Loop;
    double mStepped = 0;
    double mMachineStart = -1;
};

/// The clock of the running loop.
Clock& Time();

}  // namespace engine
