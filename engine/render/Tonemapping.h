#pragma once

#include <boost/describe/enum.hpp>

#include "engine/render/Volume.h"

namespace engine {

enum class TonemappingMode { None, Neutral, ACES };
BOOST_DESCRIBE_ENUM(TonemappingMode, None, Neutral, ACES)

/// Brings bright colours into what a screen can show.
class Tonemapping : public VolumeComponentOf<Tonemapping> {
public:
    VolumeParameter<TonemappingMode> mode;
    /// How much of the film curve is applied.
    ClampedParameter ACESWeight{1, 0, 1, true};

    /// Switches the effect off everywhere.
    static inline bool freeze = false;
    bool IsActive() const { return !freeze && mode.value != TonemappingMode::None; }

private:
    BOOST_DESCRIBE_CLASS(Tonemapping, (VolumeComponent), (mode, ACESWeight), (), ())
};

}  // namespace engine
