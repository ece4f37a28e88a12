#pragma once

#include "client/ui/fit/ScreenFit.h"

namespace client {

/// Keeps an effect as large as it was compared with the sprite above it, on screens of any shape.
class MainStoryEffectAdaptation : public FollowingFit {
public:
    // The size of the sprite and the scale of the effect on the screen for which both were made. Without a size the
    // effect stays as it is.
    float startWidth = 0, startHeight = 0;
    float startScaleX = 0, startScaleY = 0;
    /// The width of that screen compared with its height.
    float screenScale = 1.7777778f;

    void Fix() override;

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    void Scale();

    float NowScreenScale = 1.7777778f;
    int mFrames = 0;

    BOOST_DESCRIBE_CLASS(MainStoryEffectAdaptation, (FollowingFit),
                         (startWidth, startHeight, startScaleX, startScaleY, screenScale), (), ())
};

}  // namespace client
