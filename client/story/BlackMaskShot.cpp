#include "client/story/BlackMaskShot.h"

#include "client/story/TimelineMgr.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/widget/WidgetSprite.h"

namespace client {
namespace {

class BlackMaskPlayable : public engine::ClipBehaviour {
public:
    BlackMaskPlayable(engine::Color color, float startAlpha, float endAlpha)
        : mColor(color), mStartAlpha(startAlpha), mEndAlpha(endAlpha) {}

    void OnPrepare(const engine::ClipFrame& frame) override {
        const auto share = static_cast<float>(frame.time / frame.duration);
        Show(mStartAlpha + (mEndAlpha - mStartAlpha) * share);
    }
    void OnStop(const engine::ClipFrame&) override { Show(0); }

private:
    void Show(float alpha) {
        const engine::Ref<TimelineMgr> manager = TimelineMgr::Instance;
        if (!manager || !manager->blackMask) return;
        mColor.a = alpha;
        manager->blackMask->SetColor(mColor);
    }

    engine::Color mColor;
    float mStartAlpha, mEndAlpha;
};

}  // namespace

std::shared_ptr<engine::ClipBehaviour> BlackMaskShot::MakeBehaviour() const {
    return std::make_shared<BlackMaskPlayable>(color, startAlpha, endAlpha);
}

}  // namespace client
