/*
 * Holds a captured frame over the screen and dissolves it into what is drawn behind it.
 * StartEffect captures and starts a routine that makes the picture ready at the end of the frame;
 * Play then lets time run, and OnFrame moves the progress along the curve until it reaches 1 and
 * EndEffect clears up. The copied material gets to the screen through the camera stack's
 * ScreenMeshMaterial.
 */
#include "client/render/ScreenCaptureEffect.h"

#include <limits>

#include "client/render/CameraStackManager.h"
#include "engine/math/Space.h"
#include "engine/object/World.h"
#include "engine/render/Texture.h"
#include "engine/render/Volume.h"
#include "engine/run/Loop.h"

namespace client {

void ScreenCaptureEffect::OnCreate() {
    // Nobody could let its picture go any more.
    if (instance) instance->OnDestroySelf();
    instance = this;
}

void ScreenCaptureEffect::StartEffect(engine::Ref<engine::Camera> camera, Callback captured) {
    // The `over` of a run still under way is called here, before the new capture.
    if (mState != State::Idle) EndEffect();
    StartCapture(camera);
    mCaptured = std::move(captured);
    mState = State::CaptureEnd;
    mShown = material ? std::make_shared<engine::Material>(*material) : nullptr;
    mWaiting = engine::Start(*this, WaitForPicture());
}

engine::Routine ScreenCaptureEffect::WaitForPicture() {
    co_await engine::EndOfFrame();
    CheckCapture();
    if (auto* pipeline = engine::RenderPipeline::Find())
        pipeline->onBeginCamera.Add(this, [this](const engine::Camera&) { ShowPicture(); });
    mProgress = 0;
    mState = State::Ready;
    // Taken out and called last, with the state already Ready, so the callback may call Play at
    // once.
    if (const Callback captured = std::exchange(mCaptured, nullptr)) captured();
}

/// While no scene stands, nothing has post effects, and the raw picture would look harsh.
void ScreenCaptureEffect::ShowPicture() {
    const auto& stack = CameraStackManager::Instance;
    if (mShown)
        mShown->SetTexture("_ScreenTex", stack && stack->HasPostEffects() ? CaptureTexture() : FinishedTexture());
}

void ScreenCaptureEffect::Play(Callback over) {
    if (mState != State::Ready) return;
    mOver = std::move(over);
    mTime = 0;
    mState = State::Play;
}

void ScreenCaptureEffect::OnFrame() {
    // In Ready the progress stays 0: the picture stands whole and the frozen look has weight 1.
    if (mState != State::Ready && mState != State::Play) return;
    // A curve that swings below 0 leaves the picture as it is.
    if (mProgress >= 0) {
        if (mShown) mShown->SetFloat("_Progress", mProgress);
        if (CameraStackManager::Instance) CameraStackManager::Instance->ScreenMeshMaterial = mShown;
        if (FrozenLook()) FrozenLook()->weight = 1 - mProgress;
    }
    if (mProgress >= 1) return EndEffect();
    if (mState != State::Play) return;
    mTime += engine::Time().delta;
    // The tiny minimum keeps a duration of 0 from dividing by zero. With duration 2 and 0.5
    // seconds passed, the curve is read at 0.25.
    mProgress = curve.At(engine::Clamp01(mTime / std::max(duration, std::numeric_limits<float>::min())));
}

void ScreenCaptureEffect::EndEffect() {
    mWaiting.Stop();
    if (auto* pipeline = engine::RenderPipeline::Find()) pipeline->onBeginCamera.Remove(this);
    EndCapture();
    // A material that someone else has put there since stays.
    if (CameraStackManager::Instance && CameraStackManager::Instance->ScreenMeshMaterial == mShown)
        CameraStackManager::Instance->ScreenMeshMaterial.reset();
    mShown.reset();
    mCaptured = nullptr;
    mState = State::Idle;
    if (const Callback over = std::exchange(mOver, nullptr)) over();
}

void ScreenCaptureEffect::OnDisable() {
    EndEffect();
}

void ScreenCaptureEffect::OnDestroySelf() {
    engine::Destroy(GetNode());
}

}  // namespace client
