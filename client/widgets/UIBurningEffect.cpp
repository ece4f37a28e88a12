#include "client/widgets/UIBurningEffect.h"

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
    widget->onRender.Add(owner, [update](const std::shared_ptr<engine::Material>& mat, int) {
        if (mat) update(*mat);
    });
}

}  // namespace

void UIBurningEffect::OnEnable() {
    FindWidget();
    mIsFresh = true;
    canStartBurning = false;
    // A picture that waits to burn may still do so.
    isSpreadEnd = currentState == BurningState::StartChapterBurning;
    Listen(mWidget, this, [this](engine::Material& mat) { UpdateMaterial(mat); });
}

void UIBurningEffect::OnDisable() {
    if (mWidget) mWidget->onRender.Remove(this);
}

void UIBurningEffect::FindWidget() {
    if (!mWidget) mWidget = GetNode().GetBelow<engine::WidgetTexture>(engine::Search::All);
}

void UIBurningEffect::ShowStartChapterUISpreadEffect() {
    FindWidget();
    mIsFresh = true;
    isSpreadEnd = false;
    countDownTime = startChapterSpreadTotalTime;
    currentState = BurningState::StartChapterSpread;
}

void UIBurningEffect::ResetMaterial(engine::Material& mat) {
    SetKnown(mat, DissolveAmount, 0);
    SetKnown(mat, Threshold, 0);
    SetKnown(mat, Blend, 1);
}

float UIBurningEffect::Advance(float totalTime) {
    countDownTime -= engine::Time().delta;
    return 1 - countDownTime / totalTime;
}

void UIBurningEffect::UpdateMaterial(engine::Material& mat) {
    if (std::exchange(mIsFresh, false)) ResetMaterial(mat);
    switch (currentState) {
        case BurningState::StartChapterSpread:
            mat.SetFloat(Threshold, Advance(startChapterSpreadTotalTime) * WholeSpread);
            if (countDownTime > 0) return;
            isSpreadEnd = true;
            countDownTime = startChapterBurningTotalTime;
            currentState = BurningState::StartChapterBurning;
            return;
        case BurningState::StartChapterBurning:
            mat.SetFloat(Threshold, WholeSpread);
            if (!canStartBurning) return;
            mat.SetFloat(DissolveAmount, Advance(startChapterBurningTotalTime) * WholeBurn);
            if (countDownTime > 0) return;
            isSpreadEnd = canStartBurning = false;
            countDownTime = fadeOutTotalTime;
            currentState = BurningState::FadeOut;
            return;
        case BurningState::FadeOut:
            mat.SetFloat(Blend, 1 - Advance(fadeOutTotalTime));
            if (countDownTime <= 0) currentState = BurningState::None;
            return;
        default:
            return;
    }
}

void ContinueUIBurningEffect::OnEnable() {
    const engine::Node& node = GetNode();
    burnTexture = node.GetBelow<engine::WidgetTexture>(engine::Search::All);
    burnSprite = node.GetBelow<engine::WidgetSprite>(engine::Search::All);
    particle = node.GetBelow<engine::ParticleSystem>(engine::Search::All);
    mIsBurning = false;
    mFresh = (burnTexture ? 1 : 0) + (burnSprite ? 1 : 0);
    for (const auto& widget : {burnTexture, burnSprite})
        Listen(widget, this, [this](engine::Material& mat) { UpdateMaterial(mat); });
}

void ContinueUIBurningEffect::OnDisable() {
    for (const auto& widget : {burnTexture, burnSprite})
        if (widget) widget->onRender.Remove(this);
}

void ContinueUIBurningEffect::ShowContinueUIEffect() {
    if (!burnTexture && !burnSprite) return;
    countDownTime = continueBurningTotalTime;
    mIsBurning = true;
    if (particle) particle->Play();
}

void ContinueUIBurningEffect::UpdateMaterial(engine::Material& mat) {
    if (mFresh > 0) SetKnown(mat, DissolveAmount, 0), --mFresh;
    if (!mIsBurning) return;
    countDownTime -= engine::Time().delta;
    mat.SetFloat(DissolveAmount, (1 - countDownTime / continueBurningTotalTime) * WholeBurn);
    if (countDownTime > 0) return;
    mIsBurning = false;
    if (particle) particle->Stop();
}

}  // namespace client
