#pragma once

#include <vector>

#include "engine/math/Types.h"

namespace engine {

struct CurveKey {
    float time = 0;
    float value = 0;
    float inTangent = 0;
    float outTangent = 0;

    bool operator==(const CurveKey&) const = default;
};

/// A value over time through keys with tangents. Before the first key and after the last one their values hold.
class Curve {
public:
    Curve() = default;
    /// Sorts the keys by time. An infinite tangent makes a step.
    explicit Curve(std::vector<CurveKey> keys);
    static Curve Linear(float fromTime, float fromValue, float toTime, float toValue);
    /// Starts and ends level.
    static Curve EaseInOut(float fromTime, float fromValue, float toTime, float toValue);

    float At(float time) const;
    const std::vector<CurveKey>& Keys() const { return mKeys; }
    void Add(CurveKey key);
    /// The time of the last key, 0 without one.
    float Length() const { return mKeys.empty() ? 0 : mKeys.back().time; }
    bool operator==(const Curve&) const = default;

private:
    std::vector<CurveKey> mKeys;
};

/// Colours and opacities over 0..1, each with keys of its own.
struct Gradient {
    struct ColorKey {
        Color color;
        float time = 0;
        bool operator==(const ColorKey&) const = default;
    };
    struct AlphaKey {
        float alpha = 1;
        float time = 0;
        bool operator==(const AlphaKey&) const = default;
    };
    std::vector<ColorKey> colors;
    std::vector<AlphaKey> alphas;

    Color At(float time) const;
    bool operator==(const Gradient&) const = default;
};

/// Perlin noise, in 0..1; whole-numbered points give 0.5.
float Noise(float x, float y);

}  // namespace engine
