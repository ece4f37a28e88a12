#pragma once

#include <optional>

#include "engine/math/Curve.h"
#include "engine/object/Component.h"

namespace client {

/// A life that begins after a delay, with a colour and a size that change over it: what sprites and the materials of
/// effects have in common.
class EffectLife : public engine::Component {
public:
    /// Lives again after its end.
    bool Loop = false;
    /// In seconds. It is hidden before.
    float StartDelay = 0;
    float StartLifetime = 0.1f;
    engine::Color StartColor;
    // Over the life, from 0 to 1.
    bool UseColorOverLifetime = false;
    engine::Gradient ColorOverLifetime;
    bool UseSizeOverLifetime = false;
    engine::Curve SizeOverLifetime;

    const engine::Color& CurrentColor() const { return mCurrentColor; }

protected:
    enum class Stage { Waiting, Living, Over };

    /// The life starts anew, at the scale that the node has by itself.
    void BeginLife();
    /// Goes on by one frame.
    Stage Advance();
    /// How much of the life has passed, from 0 to 1.
    float Progress() const;
    /// Sets colour and size.
    virtual void Apply(float progress);

private:
    float mLifeTime = 0;
    engine::Color mCurrentColor;
    glm::vec3 mStartScale{1};
    /// The scale that the curve has set last, to tell it from one that somebody else set.
    std::optional<glm::vec3> mAppliedScale;

    BOOST_DESCRIBE_CLASS(EffectLife, (Component),
                         (Loop, StartDelay, StartLifetime, UseColorOverLifetime, ColorOverLifetime, StartColor,
                          UseSizeOverLifetime, SizeOverLifetime),
                         (), ())
};

}  // namespace client
