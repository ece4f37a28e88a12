/*
 * Small components that start, reset or reverse movements as their object is shown, hidden or
 * switched. Most of them only react to OnEnable and OnDisable and pass the work on to tweens or a
 * clip player, while ChuanAni moves its node itself in each frame. TestAlpha runs a routine that
 * shares timeCout and changing with its public methods, which is how these steer or respect a
 * running fade.
 */
#include "client/widgets/ShowAnimations.h"

#include <algorithm>
#include <cmath>

#include "engine/animate/ClipPlayer.h"
#include "engine/object/Node.h"
#include "engine/physics/Collider.h"
#include "engine/render/Renderer.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetTweens.h"

namespace client {
namespace {

const engine::PropertyId Alpha("_Alpha");

}  // namespace

void OnTipsEnableAnim::OnCreate() {
    thisTweens = GetNode().GetAll<engine::WidgetTweener>();
}

// OnEnable only raises IsStart; the exchange here takes it down again, so the tweens start once
// for each showing.
void OnTipsEnableAnim::OnFrame() {
    if (!std::exchange(IsStart, false)) return;
    for (const auto& tween : thisTweens) {
        if (!tween) continue;
        tween->SetEnabled(true);
        auto* kind = tween.Get();
        // Only alpha and scale tweens get this call at the start, whereas OnDisable makes it for
        // each tween.
        if (dynamic_cast<engine::WidgetTweenAlpha*>(kind) || dynamic_cast<engine::WidgetTweenScale*>(kind))
            tween->SetCurrentValueFrom();
        tween->ResetForPlay();
        tween->PlayForward();
    }
}

void OnTipsEnableAnim::OnDisable() {
    for (const auto& tween : thisTweens) {
        if (!tween) continue;
        tween->SetEnabled(false);
        tween->SetCurrentValueFrom();
        tween->ResetForPlay();
    }
}

void PlayAnimationOnShow::OnCreate() {
    Ani = GetNode().Get<engine::ClipPlayer>();
    if (Ani && Clip) Ani->Add(Clip);
}

void PlayAnimationOnShow::OnEnable() {
    if (Ani && Clip) Ani->Play(Clip->name);
}

void TweenAutoPlay::OnEnable() {
    if (Target) Target->ResetPlay();
}

void TweenButton::OnClickBtn() {
    Button->SetEnabled(false);
}

void TweenButton::OnClickFinish() {
    Button->SetEnabled(true);
}

void TweenToggle::SetToggle(bool toggle) {
    // An unchanged value leaves running tweens alone. As mToggle begins false, a first
    // SetToggle(false) plays nothing.
    if (std::exchange(mToggle, toggle) == toggle) return;
    for (const auto& tween : Tweens) {
        tween->ResetForPlay();
        tween->Play(toggle);
    }
}

void TweenToggle::OnDisable() {
    for (const auto& tween : Tweens)
        if (tween) tween->ResetForPlay();
}

void TweenToggle::DescribeProperties(engine::PropertyList<TweenToggle>& list) {
    // Bound through the setter, so that writing the property plays the tweens too.
    list.Add<&TweenToggle::Toggle, &TweenToggle::SetToggle>("Toggle");
}

void UIPanelBlendBy::OnEnable() {
    if (panel) panel->SetPanelVertOffset(leftTopOffest, rightTopOffest, leftBottomOffest, rightBottomOffest);
}

void ChuanAni::OnStart() {
    oldPos = GetNode().Position();
}

void ChuanAni::OnFrame() {
    // The step counts frames, not seconds: at 0.03 a full swing takes about 209 frames.
    radian += perRadian;
    GetNode().SetPosition(oldPos + glm::vec3(0, std::cos(radian) * radius, 0));
}

void TestAlpha::SetAlpha(float alpha) {
    if (const auto renderer = GetNode().Get<engine::Renderer>()) renderer->OwnMaterial()->SetFloat(Alpha, alpha);
}

void TestAlpha::StartChangeFormTime() {
    changing = true;
    // An earlier fade must end first, or two routines would both count timeCout down.
    engine::StopRoutines(this);
    timeCout = 0;
    if (GetNode().ActiveInHierarchy()) engine::Start(this, Fade(2));
}

void TestAlpha::StopChange() {
    // A waiting Fade sees this when it resumes, leaves its loop and hides the object.
    changing = false;
    SetAlpha(1);
}

void TestAlpha::StartAlphaEnable(bool enable) {
    if (timeCout <= 0) GetNode().SetActive(enable);
}

engine::Routine TestAlpha::Fade(float seconds) {
    const auto renderer = GetNode().Get<engine::Renderer>();
    timeCout = seconds;
    while (timeCout > 0 && changing) {
        const float passed = engine::Time().delta;
        timeCout -= passed;
        const float alpha = renderer ? renderer->OwnMaterial()->GetFloat(Alpha) : 0;
        // The divisor is the time left after this frame. From alpha 1 with 2 seconds and frames of
        // 0.5, alpha goes to 0.67, 0.17 and then 0, where max stops it from turning negative.
        if (alpha > 0) SetAlpha(timeCout > 0 ? std::max(alpha - passed / timeCout, 0.0f) : 0);
        // Invisible objects go at once, unless the game stands still.
        if (alpha > 0 || passed <= 0) co_await engine::NextFrame();
    }
    timeCout = 0;
    GetNode().SetActive(false);
}

}  // namespace client
