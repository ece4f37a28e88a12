#pragma once

#include <cstdint>

namespace client {

/// Random numbers that a fight can draw again: the same seed gives the same sequence.
class RandomSeed {
public:
    static void SetSeed(std::uint32_t seed);
    static std::uint32_t Next();
    /// From 0 up to, not including, `max`.
    static std::int32_t Random(std::int32_t max);
    /// Both bounds are included, in either order.
    static std::int32_t Random(std::int32_t min, std::int32_t max);

private:
    /// 0 until it is set: then every number is 0.
    static inline std::uint32_t sSeed = 0;
};

/// Random numbers that differ from run to run, for what only looks lively.
struct MyRandom {
    /// From 0 up to, not including, `max`.
    static std::int32_t Random(std::int32_t max);
    /// Both bounds are included.
    static std::int32_t Random(std::int32_t min, std::int32_t max);
};

}  // namespace client
