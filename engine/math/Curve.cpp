/*
 * Reads keyed curves and colour gradients at a time, and scales noise to 0..1. A Curve is sorted
 * on construction and Add keeps it so, because At finds its pair of keys by binary search. A
 * Gradient is not sorted here: Along walks its keys as they are stored, so they have to be in
 * order already.
 */
#include "engine/math/Curve.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/noise.hpp>

#include "engine/math/Space.h"

namespace engine {
namespace {

bool Earlier(const CurveKey& a, const CurveKey& b) {
    return a.time < b.time;
}

/// The value of a list of keys that are joined by straight lines.
template <class Key, class Value>
Value Along(const std::vector<Key>& keys, float time, Value Key::*value, Value missing) {
    if (keys.empty()) return missing;
    const auto next = std::find_if(keys.begin(), keys.end(), [&](const Key& key) { return key.time > time; });
    if (next == keys.begin()) return keys.front().*value;
    if (next == keys.end()) return keys.back().*value;
    const Key& before = *(next - 1);
    return Lerp(before.*value, (*next).*value, (time - before.time) / (next->time - before.time));
}

}  // namespace

Curve::Curve(std::vector<CurveKey> keys) : mKeys(std::move(keys)) {
    std::stable_sort(mKeys.begin(), mKeys.end(), Earlier);
}

Curve Curve::Linear(float fromTime, float fromValue, float toTime, float toValue) {
    // Two keys at one time have no slope; 0 avoids the division by zero.
    const float slope = toTime == fromTime ? 0 : (toValue - fromValue) / (toTime - fromTime);
    return Curve({{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}});
}

Curve Curve::EaseInOut(float fromTime, float fromValue, float toTime, float toValue) {
    return Curve({{fromTime, fromValue, 0, 0}, {toTime, toValue, 0, 0}});
}

void Curve::Add(CurveKey key) {
    // Behind keys of equal time, so from that time on the newest one counts.
    mKeys.insert(std::upper_bound(mKeys.begin(), mKeys.end(), key, Earlier), key);
}

float Curve::At(float time) const {
    if (mKeys.empty()) return 0;
    const auto next = std::upper_bound(mKeys.begin(), mKeys.end(), CurveKey{time}, Earlier);
    if (next == mKeys.begin()) return mKeys.front().value;
    if (next == mKeys.end()) return mKeys.back().value;
    const CurveKey& a = *(next - 1);
    const CurveKey& b = *next;
    // A step holds the earlier value until the time of the next key, where upper_bound moves on to
    // the next pair.
    if (!std::isfinite(a.outTangent) || !std::isfinite(b.inTangent)) return a.value;

    // Never 0, since a.time <= time < b.time.
    const float span = b.time - a.time;
    const float t = (time - a.time) / span;
    const float t2 = t * t, t3 = t2 * t;
    // A cubic Hermite blend. Tangents are slopes per unit of time, hence the factor span. With
    // level tangents from 0 to 1, t = 0.25 gives 3 * 0.0625 - 2 * 0.015625 = 0.156.
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.outTangent + (3 * t2 - 2 * t3) * b.value +
           (t3 - t2) * span * b.inTangent;
}

Color Gradient::At(float time) const {
    Color color = Along(colors, time, &ColorKey::color, Color{});
    color.a = Along(alphas, time, &AlphaKey::alpha, 1.0f);
    return color;
}

float Noise(float x, float y) {
    return Clamp01(glm::perlin(glm::vec2(x, y)) * 0.5f + 0.5f);
}

}  // namespace engine
