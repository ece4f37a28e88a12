/*
 * Behaviour of the pieces that make up a message: texts, pictures and recorded voices. A click
 * passes the piece's touch id on to a script function. A voice piece collects its wave sprites
 * once, picks the set for its side in ResetSpriteAniPos, and lights them in turn in OnFrame while
 * its play state is on. PlayVoiceAnim hands that state down to it in each frame.
 */
#include "client/widgets/TextImageNodes.h"

#include "client/lua/TarvoLua.h"
#include "engine/object/Node.h"
#include "engine/physics/Collider.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {
namespace {

bool IsTouchable(const std::string& touchId) {
    return !touchId.empty() && touchId != "0";
}

void FollowLink(const std::string& touchId) {
    if (IsTouchable(touchId)) TarvoLua::instance().CallLua("UIChatButtonChatLink", touchId);
}

void Place(engine::Widget& widget, int x, int y) {
    widget.GetNode().SetLocalPosition({x, y, 0});
}

}  // namespace

void TextImageNodeLable::SetTouchId(const std::string& id) {
    mTouchId = id;
    if (!Collider) return;
    Collider->SetEnabled(IsTouchable(id));
    if (!IsTouchable(id)) return;
    const int width = Lable->Width(), height = Lable->Height();
    // The box reaches right and down from its origin: a label of 100 by 31 gives the centre (50,
    // -15).
    Collider->center = {width / 2, -(height / 2), 0};
    Collider->size = {width, height, 0};
}

void TextImageNodeLable::OnClickNode() {
    // The touch id isn't tested here; SetTouchId switches the collider off for ids that aren't to
    // be touched.
    if (!callBackFunc.empty()) TarvoLua::instance().CallLua(callBackFunc, mTouchId);
}

void TextImageNodeSprite::OnClickNode() {
    FollowLink(mTouchId);
}

void TextImageNodeVoice::OnClickNode() {
    FollowLink(mTouchId);
}

void TextImageNodeVoice::Init() {
    // Both OnEnable and ResetSpriteAniPos call this, and a second run would list each sprite
    // twice.
    if (std::exchange(mIsInit, true)) return;
    const auto own = GetNode().Get<engine::Widget>();
    const auto collect = [&](const engine::Ref<engine::Widget>& container, Sprites& sprites) {
        if (!container) return;
        if (own) container->SetHeight(own->Height());
        for (const auto& child : container->GetNode().Children()) {
            const auto sprite = child->Get<engine::WidgetSprite>();
            if (!sprite) continue;
            sprites.push_back(sprite);
            if (own) sprite->SetHeight(own->Height());
        }
    };
    collect(MineTweenContainer, mMineSprites);
    collect(OthersTweenContainer, mOtherSprites);
}

void TextImageNodeVoice::SetLabelContent(const std::string& seconds, int fontSize) {
    if (!VoiceTime) return;
    VoiceTime->SetFontSize(fontSize);
    VoiceTime->SetText(seconds + "''");
}

void TextImageNodeVoice::ResetSpriteAniPos(Align align, int diffHeight, int diffWidth) {
    Init();
    // Middle counts as the player's own side, too.
    const bool isMine = align != Align::Left;
    mTweenSprites = isMine ? mMineSprites : mOtherSprites;
    const auto shown = isMine ? MineTweenContainer : OthersTweenContainer;
    const auto hidden = isMine ? OthersTweenContainer : MineTweenContainer;
    if (hidden) hidden->GetNode().SetActive(false);
    if (!shown) return;
    shown->GetNode().SetActive(true);
    const int y = -(diffHeight / 2), width = shown->Width();
    Place(*shown, isMine ? diffWidth - width : width, y);
    // With a diffWidth of 200, waves 30 wide and a label 40 wide, the own side puts the waves at
    // 170 and the label at 70; the other side has them at 30 and 90.
    if (VoiceTime) Place(*VoiceTime, isMine ? diffWidth - 3 * width - VoiceTime->Width() : 3 * width, y);
}

void TextImageNodeVoice::SetVoiceAnimState(bool state) {
    if (state == mLastPlayState) return;
    mLastPlayState = state;
    mTimeInterval = 0;
    // Starting and stopping both show the last wave.
    if (!mTweenSprites.empty()) mTweenSprites.back()->GetNode().SetActive(true);
}

void TextImageNodeVoice::OnFrame() {
    // A speed below 1 is refused before it becomes a divisor.
    if (!mLastPlayState || mTweenSprites.empty() || mSpeed < 1) return;
    const float interval = 1 / static_cast<float>(mSpeed);
    mTimeInterval += engine::Time().delta;
    if (mTimeInterval <= interval) return;
    // Waves add up until all show, then go dark and begin again with the first. The test is >=
    // because mAddCount survives a change to a shorter set.
    if (mAddCount >= mTweenSprites.size()) {
        for (const auto& sprite : mTweenSprites) sprite->GetNode().SetActive(false);
        mAddCount = 0;
    }
    mTweenSprites[mAddCount++]->GetNode().SetActive(true);
    // The rest is carried over, so the pace holds on average.
    mTimeInterval -= interval;
}

void PlayVoiceAnim::OnFrame() {
    // The next message has another one, or none.
    if (!TINV || !TINV->GetNode().IsBelow(GetNode())) TINV = GetNode().GetBelow<TextImageNodeVoice>();
    if (TINV) TINV->SetVoiceAnimState(mState);
}

}  // namespace client
