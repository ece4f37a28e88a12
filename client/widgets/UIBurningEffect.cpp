/*
 * Drives dissolving materials from the drawing of widgets. Both components hang a callback on a
 * widget's onRender, which counts down the running phase, turns the part that is over into shader
 * values and writes them to the material at hand. UIBurningEffect goes from spread to burn to
 * fade, and halts before the burn until SetCanStartBurning(true) comes after the spread.
 * ContinueUIBurningEffect has a single phase, whose amount its texture and its sprite share. The
 * callbacks hold a bare `this`, so OnDisable has to take them off.
 */
#include "client/widgets/UIBurningEffect.h"

#include <algorithm>

#include "engine/object/Node.h"
#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"

namespace client {
namespace {

const engine::PropertyId Threshold("_Threshold"), DissolveAmount("_DissolveAmount"), Blend("_Blend");
/// Both go a little beyond the picture.
constexpr float WholeSpread = 1.1f, WholeBurn = 1.5f;

void SetKnown(engine::Material& mat, engine::PropertyId property, float value) {
    if (mat.HasProperty(property)) mat.SetFloat(property, value);
}

template <class Update>
void Listen(const engine::Ref<engine::Widget>& widget, const void* owner, const Update& update) {
    if (!widget) return;
    // `owner` is the key by which Remove finds the callback later.
    widget->onRender.Add(owner, [update](const std::shared_ptr<engine::Material>& mat, int) {
        if (mat) update(*mat);
    });
}

/// How much of a phase is over; a little above 1 in its last frame.
float PartOver(float secondsLeft, float totalTime) {
    // With 0.5 of 2 seconds left this gives 0.75, with -0.1 left 1.05. A total of 0 counts as over
    // at once, without a division.
    return totalTime > 0 ? 1 - secondsLeft / totalTime : 1;
}

}  // namespace

void UIBurningEffect::OnEnable() {
    FindWidget();
    Burn(mWidget);
}

void UIBurningEffect::OnDisable() {
    if (mWidget) mWidget->onRender.Remove(this);
}

void UIBurningEffect::SetCurrentTextureWeigetInChildren(engine::Ref<engine::Node> t) {
    Burn(t->GetBelow<engine::WidgetTexture>(engine::Search::All));
}

void UIBurningEffect::SetCurrentSpriteWeigetInChildren(engine::Ref<engine::Node> t) {
    Burn(t->GetBelow<engine::WidgetSprite>(engine::Search::All));
}

// Null leaves the present widget in place. The old callback goes first, so that a widget set
// again, as in OnEnable, does not end up with two.
void UIBurningEffect::Burn(const engine::Ref<engine::Widget>& widget) {
    if (!widget) return;
    if (mWidget) mWidget->onRender.Remove(this);
    mWidget = widget;
    Reset();
    // While it does not run, nobody would end that.
    if (IsRunning()) Listen(mWidget, this, [this](engine::Material& mat) { UpdateMaterial(mat); });
}

// A burn under way halts with the seconds it has left until SetCanStartBurning(true). A spread or
// a fade works out its own value again at the next drawing.
void UIBurningEffect::Reset() {
    mLook = {};
    canStartBurning = false;
    // A picture that waits to burn may still do so.
    isSpreadEnd = currentState == BurningState::StartChapterBurning;
}

void UIBurningEffect::FindWidget() {
    if (!mWidget) mWidget = GetNode().GetBelow<engine::WidgetTexture>(engine::Search::All);
}

void UIBurningEffect::ShowStartChapterUISpreadEffect() {
    FindWidget();
    mLook = {};
    // Also in the middle of a burn.
    isSpreadEnd = canStartBurning = false;
    countDownTime = startChapterSpreadTotalTime;
    currentState = BurningState::StartChapterSpread;
}

void UIBurningEffect::UpdateMaterial(engine::Material& mat) {
    Advance();
    SetKnown(mat, Threshold, mLook.threshold);
    SetKnown(mat, DissolveAmount, mLook.dissolveAmount);
    SetKnown(mat, Blend, mLook.blend);
}

void UIBurningEffect::Advance() {
    const float passed = engine::Time().delta;
    switch (currentState) {
        case BurningState::StartChapterSpread:
            countDownTime -= passed;
            mLook.threshold = PartOver(countDownTime, startChapterSpreadTotalTime) * WholeSpread;
            if (countDownTime > 0) return;
            isSpreadEnd = true;
            countDownTime = startChapterBurningTotalTime;
            currentState = BurningState::StartChapterBurning;
            return;
        case BurningState::StartChapterBurning:
            // Replaces the last value of the spread, which may have gone too far: 1.05 times 1.1
            // is 1.155. The countdown stands still while the burn waits.
            mLook.threshold = WholeSpread;
            if (!canStartBurning) return;
            countDownTime -= passed;
            mLook.dissolveAmount = PartOver(countDownTime, startChapterBurningTotalTime) * WholeBurn;
            if (countDownTime > 0) return;
            // From here SetCanStartBurning(true) has no effect until another spread has ended.
            isSpreadEnd = canStartBurning = false;
            countDownTime = fadeOutTotalTime;
            currentState = BurningState::FadeOut;
            return;
        case BurningState::FadeOut:
            countDownTime -= passed;
            mLook.blend = std::max(1 - PartOver(countDownTime, fadeOutTotalTime), 0.0f);
            if (countDownTime <= 0) currentState = BurningState::None;
            return;
        default:
            return;
    }
}

// Both searches run at each enabling, so widgets taken from another node give way to those below
// this one.
void ContinueUIBurningEffect::OnEnable() {
    SetCurrentTextureWeigetInChildren(GetNode());
    SetCurrentSpriteWeigetInChildren(GetNode());
}

void ContinueUIBurningEffect::OnDisable() {
    for (const auto& widget : {burnTexture, burnSprite})
        if (widget) widget->onRender.Remove(this);
}

void ContinueUIBurningEffect::SetCurrentTextureWeigetInChildren(engine::Ref<engine::Node> t) {
    Burn(burnTexture, t->GetBelow<engine::WidgetTexture>(engine::Search::All));
    particle = t->GetBelow<engine::ParticleSystem>(engine::Search::All);
}

void ContinueUIBurningEffect::SetCurrentSpriteWeigetInChildren(engine::Ref<engine::Node> t) {
    Burn(burnSprite, t->GetBelow<engine::WidgetSprite>(engine::Search::All));
}

// Unlike in UIBurningEffect, null empties the slot. A change of either widget also ends a running
// burn, through ResetMat.
void ContinueUIBurningEffect::Burn(engine::Ref<engine::Widget>& current, const engine::Ref<engine::Widget>& widget) {
    if (current) current->onRender.Remove(this);
    current = widget;
    ResetMat();
    if (IsRunning()) Listen(widget, this, [this](engine::Material& mat) { UpdateMaterial(mat); });
}

void ContinueUIBurningEffect::ResetMat() {
    mIsBurning = false;
    mDissolveAmount = 0;
}

void ContinueUIBurningEffect::ShowContinueUIEffect() {
    if (!burnTexture && !burnSprite) return;
    countDownTime = continueBurningTotalTime;
    mIsBurning = true;
    if (particle) particle->Play();
}

void ContinueUIBurningEffect::UpdateMaterial(engine::Material& mat) {
    if (mIsBurning) {
        countDownTime -= engine::Time().delta;
        mDissolveAmount = PartOver(countDownTime, continueBurningTotalTime) * WholeBurn;
        // Turns false once, in the last frame, so the sparks are stopped once. The amount, 0.75
        // when half of 1.5 seconds is over, then keeps its last value until ResetMat or another
        // burn.
        mIsBurning = countDownTime > 0;
        if (!mIsBurning && particle) particle->Stop();
    }
    SetKnown(mat, DissolveAmount, mDissolveAmount);
}

}  // namespace client
