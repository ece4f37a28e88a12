#pragma once

#include <cstdint>

namespace client {

/// How a list moves by itself, in units or degrees. All of it counts frames, never seconds.
struct GridMotion {
    enum class Kind {
        None,
        Fling,   ///< runs on after a flick and gets slower
        Snap,    ///< to where it may rest
        Spring,  ///< back from beyond an end
        Run      ///< to its end, at a steady pace
    };

    /// A way whose rest gets shorter by a share in every frame, by `least` at least, and ends when less than `end` is
    /// left.
    struct Way {
        float share;
        float end;
        float least = 0;

        /// The place in the next frame; the target itself when it ends.
        float Next(float place, float target) const;
    };

    Kind kind = Kind::None;
    /// Counts what has started and stopped the list. Whoever calls the scripts on the way sees whether they have sent
    /// the list elsewhere.
    std::uint32_t order = 0;
    /// The speed of a fling.
    float animationDiff = 0;
    /// The last step of a finger or a fling.
    float mDt = 0;
    /// When the list was last pressed or moved.
    std::uint64_t frameCount = 0;
};

}  // namespace client
