/*
 * Small helpers without state of their own: drawing distinct random numbers, writing colours as
 * hex, plane geometry, and translating times and places between the servers' numbers and the
 * client's types. The time conversions read the zone offset from Game::Instance and leave the time
 * unshifted while there is no game.
 */
#include "client/core/Extensions.h"

#include <cmath>
#include <numeric>

#include "client/core/Game.h"
#include "client/core/ListExtension.h"

namespace client {

// Draws without putting back, so no number comes twice: with maxcount 5 and count 2, drawing 3
// from {0,1,2,3,4} leaves {0,1,2,4} for the second draw. Asking for maxcount or more gives all
// numbers in ascending order, not shuffled. A negative maxcount gives an empty list.
std::vector<std::int32_t> ListExtension::Random(std::int32_t maxcount, std::int32_t count) {
    std::vector<std::int32_t> left(static_cast<std::size_t>(std::max(maxcount, 0)));
    std::iota(left.begin(), left.end(), 0);
    if (count >= maxcount) return left;
    std::vector<std::int32_t> drawn;
    for (std::int32_t i = 0; i < count; ++i) {
        const auto place = left.begin() + MyRandom::Random(static_cast<std::int32_t>(left.size()));
        drawn.push_back(*place);
        left.erase(place);
    }
    return drawn;
}

std::string StringExtension::ColorToString(const engine::Color& color) {
    // Cuts off the fraction: 0.5 gives 127.5, then 127, written "7F". Alpha is left out.
    const auto byte = [](float part) { return static_cast<std::int32_t>(part * 255); };
    return engine::Format("{0:X2}{1:X2}{2:X2}", {byte(color.r), byte(color.g), byte(color.b)});
}

float VectorExtension::GetAngle(glm::vec2 a, glm::vec2 b) {
    // Both arguments grow with the lengths of the vectors, so these need no normalizing. From
    // (1,0) to (0,1) the cross product is 1 and the dot product 0, which gives a quarter turn,
    // pi/2; a clockwise turn comes out negative.
    return std::atan2(Cross(a, b), glm::dot(a, b));
}
float VectorExtension::Cross(glm::vec2 a, glm::vec2 b) {
    return a.x * b.y - a.y * b.x;
}
bool VectorExtension::Equal(glm::vec3 a, glm::vec3 b) {
    return glm::all(glm::lessThan(glm::abs(a - b), glm::vec3(0.01f)));
}

engine::DateTime Extension::FromServerBinary(std::int64_t value) {
    const auto time = engine::DateTime::FromBinary(value);
    const bool isNone = time.Split().year <= 2000;
    return isNone || !Game::Instance ? time : time + Game::Instance->ServerZoneDiff;
}

std::int64_t Extension::ToServerBinary(engine::DateTime time) {
    return (Game::Instance ? time + -Game::Instance->ServerZoneDiff : time).ToBinary();
}

glm::vec2 Extension::FromUlong(std::uint64_t value) {
    // Each coordinate stands there times 10,000; negative ones are raised by 1,000,000.
    const auto packed = static_cast<std::int64_t>(value);
    // For example 15,000,000,980,000 splits into 15,000 and 980,000; the second becomes -20,000,
    // so the result is (1.5, -2).
    std::int64_t high = packed / 1'000'000'000, low = packed % 1'000'000'000;
    if (high > 100'000) high -= 1'000'000;
    if (low > 100'000) low -= 1'000'000;
    return {static_cast<float>(high) / 10'000, static_cast<float>(low) / 10'000};
}

}  // namespace client
