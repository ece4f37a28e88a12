#pragma once

#include <boost/describe/enum.hpp>
#include <cstdint>

#include "engine/render/Volume.h"

namespace engine {

enum class RadialBlurQuality {
    None = -1,
    RadialBlur_4Tap_Fatest,
    RadialBlur_6Tap,
    RadialBlur_8Tap_Balance,
    RadialBlur_10Tap,
    RadialBlur_12Tap,
    RadialBlur_20Tap_Quality,
    RadialBlur_30Tap_Extreme
};
BOOST_DESCRIBE_ENUM(RadialBlurQuality, None, RadialBlur_4Tap_Fatest, RadialBlur_6Tap, RadialBlur_8Tap_Balance,
                    RadialBlur_10Tap, RadialBlur_12Tap, RadialBlur_20Tap_Quality, RadialBlur_30Tap_Extreme)

/// Draws the picture out from a point.
class RadialBlur : public VolumeComponentOf<RadialBlur> {
public:
    VolumeParameter<RadialBlurQuality> qualityLevel{RadialBlurQuality::None};
    ClampedParameter BlurRadius{0.6f, -1, 1};
    /// Everything nearer to the point stays sharp.
    ClampedParameter StartRadius{0, 0, 1};
    // In 0..1 of the picture.
    ClampedParameter RadialCenterX{0.5f, 0, 1};
    ClampedParameter RadialCenterY{0.5f, 0, 1};

    bool IsActive() const { return qualityLevel.value != RadialBlurQuality::None; }

private:
    BOOST_DESCRIBE_CLASS(RadialBlur, (VolumeComponent),
                         (qualityLevel, BlurRadius, StartRadius, RadialCenterX, RadialCenterY), (), ())
};

/// Shifts the picture by what renderers with a pass "Distortion" write.
class Distortion : public VolumeComponentOf<Distortion> {
public:
    /// Renderers on these layers distort; 0 switches the effect off.
    VolumeParameter<std::uint32_t> renderingLayer{0};

    bool IsActive() const { return renderingLayer.value != 0; }

private:
    BOOST_DESCRIBE_CLASS(Distortion, (VolumeComponent), (renderingLayer), (), ())
};

/// Bright places shine beyond their edges.
class Bloom : public VolumeComponentOf<Bloom> {
public:
    VolumeParameter<float> intensity{0};
    /// Darker colours do not shine.
    VolumeParameter<float> threshold{0.9f};

    /// Switches the effect off everywhere.
    static inline bool freeze = false;
    bool IsActive() const { return !freeze && intensity.value > 0; }

private:
    BOOST_DESCRIBE_CLASS(Bloom, (VolumeComponent), (intensity, threshold), (), ())
};

enum class DepthOfFieldMode { Off, Gaussian, Bokeh };
BOOST_DESCRIBE_ENUM(DepthOfFieldMode, Off, Gaussian, Bokeh)

/// Blurs everything nearer or farther than the focus.
class DepthOfField : public VolumeComponentOf<DepthOfField> {
public:
    VolumeParameter<DepthOfFieldMode> mode;
    /// In metres.
    VolumeParameter<float> focusDistance{10};
    /// The f-number: the smaller, the more blur.
    VolumeParameter<float> aperture{5.6f};
    /// In millimetres.
    VolumeParameter<float> focalLength{50};

    /// Switches the effect off everywhere.
    static inline bool freeze = false;
    bool IsActive() const { return !freeze && mode.value != DepthOfFieldMode::Off; }

private:
    BOOST_DESCRIBE_CLASS(DepthOfField, (VolumeComponent), (mode, focusDistance, aperture, focalLength), (), ())
};

/// A look for the whole picture.
class ColorAdjustments : public VolumeComponentOf<ColorAdjustments> {
public:
    VolumeParameter<Color> colorFilter{Color()};
    // From -1 to 1; 0 changes nothing.
    ClampedParameter saturation{0, -1, 1};
    ClampedParameter contrast{0, -1, 1};

    bool IsActive() const { return colorFilter.value != Color() || saturation.value != 0 || contrast.value != 0; }

private:
    BOOST_DESCRIBE_CLASS(ColorAdjustments, (VolumeComponent), (colorFilter, saturation, contrast), (), ())
};

}  // namespace engine
