#pragma once

#include <cstdint>
#include <string>

#include "engine/base/DateTime.h"
#include "engine/math/Types.h"

namespace client {

namespace StringExtension {

/// "FF7F00" for full red with half green.
std::string ColorToString(const engine::Color& color);
/// Gives back the text as it is: the servers filter bad words.
inline std::string CheckSensitive(std::string text) {
    return text;
}

}  // namespace StringExtension

namespace VectorExtension {

/// From `a` to `b` in radians, counter-clockwise.
float GetAngle(glm::vec2 a, glm::vec2 b);
float Cross(glm::vec2 a, glm::vec2 b);
/// Less than 0.01 apart on each axis.
bool Equal(glm::vec3 a, glm::vec3 b);

}  // namespace VectorExtension

/// How servers write times and places.
namespace Extension {

/// Converts to the time zone of the server. Dates up to the year 2000 mean "none" and stay as they are.
engine::DateTime FromServerBinary(std::int64_t value);
std::int64_t ToServerBinary(engine::DateTime time);
/// Two coordinates in one number.
glm::vec2 FromUlong(std::uint64_t value);

}  // namespace Extension
}  // namespace client
