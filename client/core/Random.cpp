/*
 * Two separate sources of random numbers. RandomSeed steps a single shared state by multiplication
 * modulo 2^31 - 1, so its results depend on the seed and on the number of draws since. MyRandom
 * has its own generator, seeded by the system, and using it does not disturb a seeded sequence.
 */
#include "client/core/Random.h"

#include <algorithm>
#include <random>

#include "engine/base/Log.h"

namespace client {
namespace {

constexpr std::uint32_t Modulus = 0x7FFFFFFF;
constexpr std::uint64_t Multiplier = 1807;

}  // namespace

void RandomSeed::SetSeed(std::uint32_t seed) {
    // State 0 or the modulus would reproduce itself at each step, and the sequence would stand
    // still.
    sSeed = seed == 0 || seed == Modulus ? 1 : seed;
}

std::uint32_t RandomSeed::Next() {
    // Takes the remainder without dividing: 2^31 leaves 1 modulo 2^31 - 1, so the bits above the
    // lower 31 can simply be added to them. State 2000000 gives 3614000000, which splits into
    // 1466516352 and 1, and the new state is 1466516353.
    const std::uint64_t product = Multiplier * sSeed;
    sSeed = static_cast<std::uint32_t>(product & Modulus) + static_cast<std::uint32_t>(product >> 31);
    if (sSeed > Modulus) sSeed -= Modulus;
    return sSeed;
}

std::int32_t RandomSeed::Random(std::int32_t max) {
    if (max == 0) {
        engine::LogError("random 0 ，可能配置有错误");
        return 0;
    }
    return static_cast<std::int32_t>(std::int64_t{Next()} % max);
}

std::int32_t RandomSeed::Random(std::int32_t min, std::int32_t max) {
    // Equal bounds return without a draw, so the sequence does not advance.
    if (min == max) return min;
    const auto [low, high] = std::minmax(min, max);
    // Counted unsigned, because the distance between two signed bounds may not fit a signed
    // number. Bounds -5 and 5 give 11 values.
    const auto count = static_cast<std::uint32_t>(high) - static_cast<std::uint32_t>(low) + 1;
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(low) +
                                     static_cast<std::uint32_t>(Random(static_cast<std::int32_t>(count))));
}

std::int32_t MyRandom::Random(std::int32_t max) {
    // The other overload includes its upper bound, hence the minus one. A `max` of 1 or less,
    // negative ones too, gives 0.
    return max <= 1 ? 0 : Random(0, max - 1);
}

std::int32_t MyRandom::Random(std::int32_t min, std::int32_t max) {
    static std::mt19937 generator{std::random_device{}()};
    return std::uniform_int_distribution<std::int32_t>(min, max)(generator);
}

}  // namespace client
