/*
 * Lays a mask of one colour over the screen, whose alpha moves in a line from start to end while
 * the clip runs and is set to 0 when it stops.
 */
#include "client/story/BlackMaskShot.h"

#include "client/story/TimelineMgr.h"
#include "engine/object/Node.h"
#include "engine/widget/WidgetSprite.h"

namespace client {
namespace {

// The alpha passed in replaces the one in the colour.
void Show(engine::Color color, float alpha) {
    const engine::Ref<TimelineMgr> manager = TimelineMgr::Instance;
    if (!manager || !manager->blackMask) return;
    color.a = alpha;
    manager->blackMask->SetColor(color);
}

class BlackMaskPlayable : public engine::ClipBehaviour {
public:
    BlackMaskPlayable(engine::Color color, float startAlpha, float endAlpha)
        : mColor(color), mStartAlpha(startAlpha), mEndAlpha(endAlpha) {}

    void OnPrepare(const engine::ClipFrame& frame) override {
        // From 0.2 to 1, half a second of two gives the share 0.25 and the alpha 0.2 + 0.8 * 0.25
        // = 0.4.
        const auto share = static_cast<float>(frame.time / frame.duration);
        Show(mColor, mStartAlpha + (mEndAlpha - mStartAlpha) * share);
    }
    void OnStop(const engine::ClipFrame&) override { Show(mColor, 0); }

private:
    engine::Color mColor;
    float mStartAlpha, mEndAlpha;
};

}  // namespace

std::shared_ptr<engine::ClipBehaviour> BlackMaskShot::MakeBehaviour() const {
    return std::make_shared<BlackMaskPlayable>(color, startAlpha, endAlpha);
}

void BlackMaskShot::Cover() const {
    Show(color, startAlpha);
}

}  // namespace client
