#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <string>

#include "engine/math/Curve.h"

namespace engine {

/// How one picture turns into the next. "In" is slow at the start, "out" at the end, "hard" more so.
struct CameraBlend {
    enum class Style { Cut, EaseInOut, EaseIn, EaseOut, HardIn, HardOut, Linear, Custom };
    BOOST_DESCRIBE_NESTED_ENUM(Style, Cut, EaseInOut, EaseIn, EaseOut, HardIn, HardOut, Linear, Custom)

    Style style = Style::EaseInOut;
    /// In seconds.
    float time = 2;
    /// For the style Custom: from 0 to 1 in both directions.
    Curve curve{};

    /// 0 for a cut.
    float Length() const { return style == Style::Cut || !(time > 0) ? 0 : time; }
    /// How much of the next picture shows some seconds after the switch, 0 to 1.
    float At(double seconds) const;

    BOOST_DESCRIBE_CLASS(CameraBlend, (), (style, time, curve), (), ())
};

/// The blend for one pair of virtual cameras, by the names of their nodes.
struct CustomCameraBlend {
    static constexpr std::string_view AnyCamera = "**ANY CAMERA**";

    std::string from{AnyCamera};
    std::string to{AnyCamera};
    CameraBlend blend;

    bool Fits(std::string_view before, std::string_view next) const {
        return (from == AnyCamera || from == before) && (to == AnyCamera || to == next);
    }

    BOOST_DESCRIBE_CLASS(CustomCameraBlend, (), (from, to, blend), (), ())
};

}  // namespace engine
