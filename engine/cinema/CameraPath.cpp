/*
 * Turns a position along a line of points into a place in the world. The position is brought into
 * range, then converted to a count of points, because the curve is evaluated in that unit alone.
 * Metres and shares are converted through a table of distances, which is made on first need; an
 * empty table means that it must be made again.
 */
#include "engine/cinema/CameraPath.h"

#include <algorithm>
#include <cmath>
#define GLM_ENABLE_EXPERIMENTAL
#include <glm/gtx/spline.hpp>

#include "engine/math/Space.h"
#include "engine/object/Node.h"

namespace engine {
namespace {

constexpr int StepsBetweenPoints = 20;

}  // namespace

void CameraPath::SetPoints(std::vector<glm::vec3> points) {
    mPoints = std::move(points);
    mDistances.clear();
}

void CameraPath::SetClosed(bool closed) {
    mClosed = closed;
    mDistances.clear();
}

float CameraPath::Length(Unit unit) const {
    if (mPoints.size() < 2) return 0;
    if (unit == Unit::Share) return 1;
    // A closed path has one stretch more, from the last point back to the first: four points give
    // 4, against 3 when open.
    return unit == Unit::Metres ? Distances().back() : static_cast<float>(mPoints.size() - (mClosed ? 0 : 1));
}

float CameraPath::InRange(float position, Unit unit) const {
    const float length = Length(unit);
    if (!mClosed || length <= 0) return std::clamp(position, 0.0f, length);
    const float rest = std::fmod(position, length);
    // fmod keeps the sign: on a closed path of length 10, -3 stays -3 and becomes 7 here.
    return rest < 0 ? rest + length : rest;
}

CameraPath::Place CameraPath::At(float position, Unit unit) const {
    if (mPoints.empty()) return {GetNode().Position(), GetNode().Rotation()};
    const float place = ToPoints(InRange(position, unit), unit);
    constexpr float Nearby = 0.01f;
    const float length = Length(Unit::Points);
    const float before = mClosed ? place - Nearby : std::max(0.0f, place - Nearby);
    const float behind = mClosed ? place + Nearby : std::min(length, place + Nearby);
    // The direction comes from two places close by. On an open path neither goes past an end, so
    // there the place itself is one of the two.
    const glm::vec3 direction = LocalAt(behind) - LocalAt(before);
    return {GetNode().ToWorld(LocalAt(place)), GetNode().Rotation() * LookRotation(direction)};
}

glm::vec3 CameraPath::LocalAt(float position) const {
    const int count = static_cast<int>(mPoints.size());
    const float whole = std::floor(position);
    const auto point = [&](int offset) {
        const int index = static_cast<int>(whole) + offset;
        // The curve needs neighbours on both sides: with four points, index -1 means 3 on a closed
        // path and 0 on an open one.
        const int inside = mClosed ? (index % count + count) % count : std::clamp(index, 0, count - 1);
        return mPoints[static_cast<std::size_t>(inside)];
    };
    return glm::catmullRom(point(-1), point(0), point(1), point(2), position - whole);
}

float CameraPath::ToPoints(float position, Unit unit) const {
    if (unit == Unit::Points || mPoints.size() < 2) return position;
    const std::vector<float>& distances = Distances();
    const float distance = unit == Unit::Share ? position * distances.back() : position;
    // Leaving the first and last entries out of the search keeps next - 1 and next valid even at
    // the very end. With distances 0, 0.5, 1.1 and so on, 0.8 finds 1.1: step 1 and half of the
    // following one, so 1.5 / 20 = 0.075.
    const auto next = std::upper_bound(distances.begin() + 1, distances.end() - 1, distance);
    const auto step = static_cast<float>(next - distances.begin() - 1);
    return (step + InverseLerp(*(next - 1), *next, distance)) / StepsBetweenPoints;
}

const std::vector<float>& CameraPath::Distances() const {
    if (!mDistances.empty()) return mDistances;
    const int steps = static_cast<int>(Length(Unit::Points)) * StepsBetweenPoints;
    mDistances.push_back(0);
    glm::vec3 last = LocalAt(0);
    for (int step = 1; step <= steps; ++step) {
        const glm::vec3 place = LocalAt(static_cast<float>(step) / StepsBetweenPoints);
        mDistances.push_back(mDistances.back() + glm::distance(last, place));
        last = place;
    }
    return mDistances;
}

}  // namespace engine
