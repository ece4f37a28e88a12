/*
 * Steps through a list of pictures at a fixed interval. The base class keeps the time and the
 * position, and its subclasses supply the count and put the picture on their widget.
 */
#include "client/widgets/FrameAnimations.h"

#include "engine/base/Text.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

void FrameAnimation::OnFrame() {
    if (FrameCount() == 0) return;
    mCurPastTime += engine::Time().delta;
    if (mCurPastTime < mAnimationInterval) return;
    // The surplus time is dropped, so a slow frame skips no pictures.
    mCurPastTime = 0;
    // There may be fewer pictures than before.
    mCurrentFrame %= FrameCount();
    // The position may now equal the count; the remainder above brings it back, as 3 % 3 = 0.
    ShowFrame(mCurrentFrame++);
}

void TextureAnimationLogic::ShowFrame(std::size_t frame) {
    if (const auto widget = GetNode().Get<engine::WidgetTexture>()) widget->SetMainTexture(mTextureName[frame]);
}

void SpriteAnimationLogic::SetSpriteString(const std::string& list) {
    mSpriteName = engine::Split(list, ';');
}

void SpriteAnimationLogic::ShowFrame(std::size_t frame) {
    if (const auto widget = GetNode().Get<engine::WidgetSprite>()) widget->SetSpriteName(mSpriteName[frame]);
}

}  // namespace client
