/*
 * Sets up the scene's camera and the one over it anew in each frame. The pipeline's events drive
 * it: BeginFrame picks the two cameras, gathers the wishes of the registered guests and shares out
 * size and post effects; BeginCamera lends the wishes to the passes of the camera about to be
 * drawn; EndFrame takes them back and forgets both cameras. FillResources must have succeeded
 * before any of this has an effect. Beside that, OnFrame moves the radial blur, whose present
 * radius also helps to decide whether post effects are needed.
 */
#include "client/render/CameraStackManager.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "client/core/GameLayer.h"
#include "client/core/GameSetting.h"
#include "client/core/Logger.h"
#include "client/render/CameraStackData.h"
#include "client/render/CameraStackFeatures.h"
#include "client/render/VolumeComponents.h"
#include "engine/object/World.h"
#include "engine/render/Camera.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/PostEffects.h"
#include "engine/run/Loop.h"

namespace client {

using engine::Camera;
using engine::CameraPipelineData;
using engine::CameraResolutionType;
using engine::CameraType;
using engine::RadialBlur;
using engine::RenderPipeline;

namespace {

constexpr float Priority = 3, ReplacePriority = 4;

/// Its own copy, or an empty one.
std::shared_ptr<engine::VolumeProfile> CopyOf(const std::shared_ptr<engine::VolumeProfile>& profile) {
    // FillResources adds components to some of these profiles, which must not end up in the loaded
    // data.
    return profile ? profile->Copy() : std::make_shared<engine::VolumeProfile>();
}

}  // namespace

engine::Ref<CameraStackManager> CameraStackManager::RuntimeInitializeModule() {
    const auto node = engine::NewNode("Camera Stack Manager");
    engine::World::Current().KeepThroughLoads(*node);
    return node->Add<CameraStackManager>();
}

void CameraStackManager::OnCreate() {
    // The older manager goes with its whole node, before Instance points to the new one.
    if (Instance) engine::DestroyNow(Instance->GetNode());
    Instance = this;
}

// All handlers are registered under this object, which is how OnDisable finds them again. Without
// a pipeline only the settings are followed.
void CameraStackManager::OnEnable() {
    GameSetting::onChange.Add(this, [this](Setting what, float value) { OnSetting(what, value); });
    RenderPipeline* pipeline = RenderPipeline::Find();
    if (!pipeline) return;
    pipeline->onBeginFrame.Add(this, [this](const RenderPipeline::Cameras& cameras) { BeginFrame(cameras); });
    pipeline->onBeginCamera.Add(this, [this](const Camera& camera) { BeginCamera(camera); });
    pipeline->onEndFrame.Add(this, [this](const RenderPipeline::Cameras&) { EndFrame(); });
}

void CameraStackManager::OnDisable() {
    GameSetting::onChange.Remove(this);
    // Comes before the search for the pipeline, so that cameras lose our renderer even when no
    // pipeline is left.
    for (Side* side : {&mBase, &mOverlay})
        if (side->dressed) side->dressed->m_OverrideRenderer.reset();
    RenderPipeline* pipeline = RenderPipeline::Find();
    if (!pipeline) return;
    pipeline->onBeginFrame.Remove(this);
    pipeline->onBeginCamera.Remove(this);
    pipeline->onEndFrame.Remove(this);
}

void CameraStackManager::OnFrame() {
    MoveRadialBlur();
}

void CameraStackManager::OnSetting(Setting what, float value) {
    const bool on = value != 0;
    switch (what) {
        case Setting::Hdr:
            mHdr = on;
            break;
        case Setting::ColorGrading:
            mColorGrading = on;
            break;
        case Setting::AntiAliasing:
            mAntiAliasing = on;
            break;
        case Setting::RequiresColorTexture:
            mRequiresColorTexture = on;
            break;
        case Setting::RequiresDepthTexture:
            mRequiresDepthTexture = on;
            break;
        case Setting::Distortion:
            DistortionFlag(on);
            break;
        case Setting::HalfHeight:
            mHalfHeight = static_cast<int>(value);
            break;
        case Setting::HalfResolution:
            mHalfResolution = on;
            break;
        default:
            break;
    }
}

// Incomplete data is refused before anything is changed. A missing uiLightProfile is no reason to
// refuse: CopyOf makes an empty one.
void CameraStackManager::FillResources(const std::shared_ptr<CameraStackData>& data) {
    if (!data || !data->IsComplete()) return;
    Build(mBase, *data);
    Build(mOverlay, *data);
    mBaseVolumes = data->cameraVolumeLayerMask;
    mOverlayVolumes = data->overlayVolumeLayerMask;

    mMemoryFormat = {CopyOf(data->memoryProfile), GAMELAYER::PostLayer, Priority, GetNode(), false};
    mUiLight = {CopyOf(data->uiLightProfile), data->overlayVolumeLayer, ReplacePriority, GetNode(), true};
    mRoleLight = mUiLight.Profile()->Add<RoleLight>();
    mSelfShadow = mUiLight.Profile()->Add<RoleSelfShadow>();
    mDistortion = {CopyOf(nullptr), data->overlayVolumeLayer, ReplacePriority, GetNode(), false};
    mDistortion.Profile()->Add<engine::Distortion>()->renderingLayer.Override(data->distortRenderLayerMask);
    if (RenderPipeline* pipeline = RenderPipeline::Find()) mBase.renderer->WarmUp(pipeline->Context());
    // Set last, since BeginFrame relies on both renderers and their features.
    mIsReady = true;
}

/// All layers of the scene come from the passes of our features; the renderer itself draws none.
void CameraStackManager::Build(Side& side, const CameraStackData& data) {
    // Works on a copy: the features built below read the layer masks from the same data, and with
    // the masks cleared there they would draw too little.
    engine::ForwardRendererConfig config = *data.rendererData;
    config.opaqueLayerMask = config.transparentLayerMask = 0;
    side.renderer = std::make_shared<engine::ForwardRenderer>(config);
    side.features = std::make_shared<CameraStackFeatures>(data);
    side.renderer->features.push_back(side.features);
}

// One reason is enough. The radius is the one applied last, so the effects stay on while a blur
// fades out.
bool CameraStackManager::RenderPostProcessing() const {
    return mMemoryFormatEnabled || mBlurRadius != 0 || mColorGrading || !engine::DepthOfField::freeze;
}

bool CameraStackManager::HasPostEffects() const {
    return std::ranges::any_of(std::array{&mBase, &mOverlay},
                               [](const Side* side) { return side->data && side->data->renderPostProcessing; });
}

void CameraStackManager::BeginFrame(const RenderPipeline::Cameras& cameras) {
    if (!mIsReady || Instance != *this) return;
    FindCameras(cameras);
    if (!mBase.data) return;
    // Prepare resets what the steps after it set, and DividePost compares the wishes of both
    // cameras, so both have to be prepared first.
    Prepare(mBase, true);
    SetLowerSize();
    // With no camera on top, the scene's camera takes the overlay's volumes in place of its own.
    if (mOverlay.data)
        Prepare(mOverlay, false);
    else
        mBase.data->volumeLayerMask = mOverlayVolumes;
    // An inserted blur on either camera switches this off for the scene's camera; Prepare restores
    // it from the player's setting in the next frame.
    if (mBase.wanted.RenderInsertProcessing() || (mOverlay.data && mOverlay.wanted.RenderInsertProcessing()))
        mBase.data->antialiasing = engine::Antialiasing::None;
    DividePost();
}

/// The last camera that draws to the screen, and the last one that lies over it.
void CameraStackManager::FindCameras(const RenderPipeline::Cameras& cameras) {
    const auto isFit = [](const engine::Ref<Camera>& camera) {
        return camera && camera->IsRunning() && camera->kind == Camera::Kind::Game;
    };
    for (const engine::Ref<Camera>& camera : cameras) {
        if (!isFit(camera) || camera->targetTexture) continue;
        const auto data = camera->GetNode().GetOrAdd<CameraPipelineData>();
        if (data->cameraType != CameraType::Base) continue;
        mBase.camera = camera;
        mBase.data = data;
    }
    if (!mBase.data) return;
    for (const engine::Ref<Camera>& camera : mBase.data->cameraStack) {
        if (!isFit(camera)) continue;
        mOverlay.camera = camera;
        // May be empty, unlike the base data above. The frame then counts as one without an
        // overlay, since the other methods test the data and not the camera.
        mOverlay.data = camera->GetNode().Get<CameraPipelineData>();
    }
    // The camera that was chosen before would see nothing with our renderer.
    for (Side* side : {&mBase, &mOverlay}) {
        // Happens before Prepare, so a camera that changes sides first loses the old renderer and
        // then gets the one of its new side.
        if (side->dressed && side->dressed != side->data) side->dressed->m_OverrideRenderer.reset();
        side->dressed = side->data;
    }
}

void CameraStackManager::Prepare(Side& side, bool isBase) {
    AdditionalCameraData& wanted = side.wanted;
    wanted.Reset();
    wanted.SetOverlaySkyboxAlpha(isBase ? OverlaySkyboxAlpha : 0);
    if (isBase) wanted.ScreenMeshMaterial = ScreenMeshMaterial;
    // Only the scene's camera is asked for these; the other one may have been that before.
    side.data->requiresDepthTexture = isBase && mRequiresDepthTexture;
    side.data->requiresColorTexture = isBase && mRequiresColorTexture;

    side.camera->allowHdr = mHdr;
    CameraPipelineData& data = *side.data;
    // Off for both cameras; DividePost switches it on again for one of them at most.
    data.renderPostProcessing = false;
    data.m_ResolutionType = CameraResolutionType::Default;
    data.antialiasing = mAntiAliasing ? engine::Antialiasing::SubpixelMorphological : engine::Antialiasing::None;
    data.volumeLayerMask = isBase ? mBaseVolumes : mOverlayVolumes;
    data.m_ColorGrading = mColorGrading;
    data.m_OverrideRenderer = side.renderer;

    const auto isGone = [](const auto& guest) { return !guest.component; };
    // Must come before the loops: the interface of a guest is a plain pointer, and only its
    // component tells that the object is gone.
    std::erase_if(mForwards, isGone);
    std::erase_if(mBlurs, isGone);
    // Backwards, so the guest registered last is added first. Registering again moves a guest to
    // the end of the list and thus to the front here.
    for (auto guest = mForwards.rbegin(); guest != mForwards.rend(); ++guest) {
        if (!guest->asked->IsActive(*side.camera)) continue;
        wanted.AddCustomSetting(*guest->asked);
        ReportHidden(*guest);
    }
    for (const auto& guest : mBlurs)
        if (guest.asked->IsActive(*side.camera)) wanted.InsertBlur(*guest.asked);
}

/// Each model takes two of the layers.
void CameraStackManager::ReportHidden(Guest<ICustomForward>& guest) {
    // The flag is only touched once the limit is passed, so each guest is reported once, not in
    // every frame. Registering it again makes a new entry, which can be reported anew.
    if (guest.asked->Layering() <= engine::MostAdditionalForwards || std::exchange(guest.isReported, true)) return;
    Logger::Warn("{0} stands in front of all widgets: between those of a camera there is room for four models",
                 guest.component->Description());
}

/// The height is that of the whole screen.
void CameraStackManager::SetLowerSize() {
    const glm::vec2 size = mBase.camera->PixelSize();
    // A half height of 720 on a full view of 1920x1080 gives 1280x720. If the camera covers only
    // the lower half, 1920x540, it gets 360 lines and again 1280 columns. A camera with fewer
    // lines than that keeps its own size.
    const float height = std::min(std::round(static_cast<float>(mHalfHeight) * mBase.camera->viewport.height), size.y);
    mBase.data->m_HalfHeight = static_cast<int>(height);
    mBase.data->m_HalfWidth = static_cast<int>(std::round(size.x / size.y * height));
}

/// Only one of the two cameras has the post effects, and everything before them may be drawn smaller.
void CameraStackManager::DividePost() {
    // Stays null if no effects are wanted, or if neither camera asks to be the final one and the
    // scene's camera clears only depth. When both qualify, the overlay wins, as it is tested last.
    const Side* post = nullptr;
    if (RenderPostProcessing()) {
        if (mBase.wanted.RenderFinalProcessing() || mBase.camera->clear != Camera::Clear::Depth) post = &mBase;
        if (mOverlay.data && mOverlay.wanted.RenderFinalProcessing()) post = &mOverlay;
    }
    if (post) post->data->renderPostProcessing = true;
    if (!mHalfResolution) return;
    // Effects on the scene's camera give it All and the overlay Full. In the other cases with an
    // overlay, the scene gets Half and the overlay All. With neither effects nor overlay, the
    // Default from Prepare remains.
    if (post == &mBase)
        mBase.data->m_ResolutionType = CameraResolutionType::All;
    else if (mOverlay.data)
        mBase.data->m_ResolutionType = CameraResolutionType::Half;
    if (mOverlay.data)
        mOverlay.data->m_ResolutionType = post == &mBase ? CameraResolutionType::Full : CameraResolutionType::All;
}

// Cameras outside of the stack match neither side, so the features stay off for them.
void CameraStackManager::BeginCamera(const Camera& camera) {
    for (Side* side : {&mBase, &mOverlay})
        if (side->data && side->camera == camera) side->features->BeginFrameRendering(side->wanted);
}

void CameraStackManager::EndFrame() {
    // Clearing the choice keeps a camera of this frame from being used again when the next one has
    // none that fits. What was dressed is kept, for FindCameras to undress it later.
    for (Side* side : {&mBase, &mOverlay}) {
        if (side->features) side->features->EndFrameRendering();
        side->camera = nullptr;
        side->data = nullptr;
    }
}

engine::Volume& CameraStackManager::GeneralVolume() {
    // Made at first use, and made again if it was destroyed in the meantime. As a child it goes
    // away together with the manager.
    if (!mGeneral) {
        mGeneral = VolumeManager::QuickVolume(GAMELAYER::PostLayer, Priority);
        mGeneral->GetNode().SetParent(GetNode());
    }
    return *mGeneral;
}

void CameraStackManager::QuickRadialBlur(float blurRadius, float startRadius, float x, float y) {
    // Remembered even before the resources are there. Tiny values count as zero, so that the
    // leftover of a fade does not keep the post effects on.
    mBlurRadius = std::abs(blurRadius) < 1e-5f ? 0 : blurRadius;
    if (!mIsReady) return;
    const auto blur = GetPostSetting<RadialBlur>();
    blur->BlurRadius.Override(blurRadius);
    blur->StartRadius.Override(startRadius);
    blur->RadialCenterX.Override(x);
    blur->RadialCenterY.Override(y);
    blur->qualityLevel.Override(mBlurRadius != 0 ? engine::RadialBlurQuality::RadialBlur_8Tap_Balance
                                                 : engine::RadialBlurQuality::None);
}

// A time of zero or less applies the goal at once and also ends a movement that is still running.
// Otherwise the first step is taken in this call, from the present radius.
void CameraStackManager::OnPlayRadialBlur(float fuseTime, float blurRadius, float startRadius, float x, float y) {
    mPastTime = 0;
    mBlurTime = std::max(fuseTime, 0.0f);
    mWantedBlur = {blurRadius, startRadius, x, y};
    if (mBlurTime > 0)
        MoveRadialBlur();
    else
        QuickRadialBlur(blurRadius, startRadius, x, y);
}

void CameraStackManager::MoveRadialBlur() {
    if (mBlurTime <= 0) return;
    mPastTime = std::min(mPastTime + engine::Time().delta, mBlurTime);
    const float part = mPastTime / mBlurTime;
    // Exact, because the time was cut to mBlurTime and a number divided by itself is 1. Zero makes
    // later calls return at once.
    if (part == 1) mBlurTime = 0;
    // Starts from the present radius, not from the first one, so the blur hurries ahead of the
    // time: from 0 to 1 in four equal steps it is 0.25, 0.625, 0.906 and 1. Start radius and
    // center jump to their goal in the first step.
    QuickRadialBlur(engine::Lerp(mBlurRadius, mWantedBlur.radius, part), mWantedBlur.start, mWantedBlur.x,
                    mWantedBlur.y);
}

void CameraStackManager::SetMemoryFormatEnable(bool enable) {
    // Kept beside the volume because RenderPostProcessing asks for it.
    mMemoryFormatEnabled = enable;
    mMemoryFormat.SetEnabled(enable);
}

void CameraStackManager::DistortionFlag(bool enable) {
    mDistortion.SetEnabled(enable);
}

void CameraStackManager::SetUIRoleLight(engine::Color light, engine::Color ambient, glm::vec3 lightRotation) {
    // The light exists only after FillResources; until then the call changes nothing.
    if (!mRoleLight) return;
    mRoleLight->LightColor.Override(light);
    mRoleLight->AmbientColor.Override(ambient);
    mRoleLight->LightRotation.Override(lightRotation);
}

void CameraStackManager::SetUIRoleShadow(engine::Color shadow, glm::vec3 shadowRotation, glm::vec3 selfShadowRotation,
                                         float shadowStart) {
    // Stands for both components, since FillResources makes them together.
    if (!mRoleLight) return;
    mRoleLight->ShadowColor.Override(shadow);
    mRoleLight->ShadowRotation.Override(shadowRotation);
    mRoleLight->ShadowStart.Override(shadowStart);
    mSelfShadow->ShadowRotation.Override(selfShadowRotation);
}

}  // namespace client
