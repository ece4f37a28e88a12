#pragma once

#include "client/story/CutScene.h"
#include "engine/cinema/Track.h"
#include "engine/math/Types.h"

namespace client {

/// Fades a colour over the whole screen. It goes at the end of the clip.
class BlackMaskShot : public engine::TrackClip, public CoveringClip {
public:
    float startAlpha = 0;
    float endAlpha = 1;
    engine::Color color{0, 0, 0, 1};

    std::shared_ptr<engine::ClipBehaviour> MakeBehaviour() const override;
    void Cover() const override;

private:
    BOOST_DESCRIBE_CLASS(BlackMaskShot, (TrackClip), (startAlpha, endAlpha, color), (), ())
};

}  // namespace client
