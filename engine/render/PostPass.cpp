/*
 * Turns the post effects that the volumes ask for into inputs of one full-screen draw. HasWork and
 * ReadsDepth tell beforehand whether the pass and the scene's depth are needed. Execute lets its
 * helpers write numbers and textures into the shared mMaterial, then draws the colour target
 * through it into color2D or afterPost. Temporary textures gather in mTaken and stay taken until
 * Cleanup, which therefore has to follow Execute.
 */
#include "engine/render/PostPass.h"

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/render/CameraPipelineData.h"
#include "engine/render/PostEffects.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/render/Tonemapping.h"

namespace engine {
namespace {

/// Flat pictures, such as windows, have only edges that are meant to be sharp.
bool WantsSmoothEdges(const Camera& camera, const CameraPipelineData& data) {
    return data.antialiasing != Antialiasing::None && !camera.orthographic;
}

/// An overlay starts with a fresh depth, which says nothing of the scene.
bool WantsDepthOfField(const CameraPipelineData& data, VolumeStack& volumes) {
    return data.cameraType == CameraType::Base && volumes.Get<DepthOfField>().IsActive();
}

/// The neutral curve brings down what is brighter than white. Without HDR that is cut off already, and would only turn
/// dull.
bool WantsTonemapping(const Camera& camera, VolumeStack& volumes) {
    const Tonemapping& mapping = volumes.Get<Tonemapping>();
    const bool isHdr = camera.allowHdr && RenderDevice::Current().HasFloatTargets();
    return mapping.IsActive() && (isHdr || mapping.mode.value != TonemappingMode::Neutral);
}

// The quality is an index into the table, so the enum and the table must keep the same order:
// RadialBlur_8Tap_Balance is 2 and gives 8. None is -1 and has to be caught first; it gives a
// single sample.
int SamplesOf(RadialBlurQuality quality) {
    constexpr int samples[] = {4, 6, 8, 10, 12, 20, 30};
    return quality == RadialBlurQuality::None ? 1 : samples[static_cast<int>(quality)];
}

}  // namespace

// Level n is the size shifted right by n. A source 480 wide with downScaling 1 and 4 steps goes
// through widths of 480, 240, 120, 60, 120, 240 and 480. There must be at least one step, since
// the last copy is what comes back.
std::shared_ptr<RenderTexture> BlurredCopy(RenderContext& context, std::shared_ptr<Texture> source,
                                           const Material& material, float downScaling, int steps) {
    const glm::ivec2 size = glm::vec2(source->Width(), source->Height()) / std::max(downScaling, 1.0f);
    const TextureFormat format = source->Format();
    std::vector<std::shared_ptr<RenderTexture>> copies;
    const auto copy = [&](int level) {
        copies.push_back(
            RenderTexture::GetTemporary(std::max(size.x >> level, 1), std::max(size.y >> level, 1), 0, format, "Blur"));
        context.Blit(std::move(source), copies.back(), &material);
        source = copies.back();
    };
    for (int level = 0; level < steps; ++level) copy(level);
    for (int level = steps - 2; level >= 0; --level) copy(level);
    // The last copy now belongs to the caller; the others go back for reuse.
    for (const auto& made : copies)
        if (made != copies.back()) RenderTexture::ReleaseTemporary(made);
    return copies.back();
}

PostPass::PostPass()
    : RenderPass("Post", RenderEvent::Post),
      mMaterial(Shader::BuiltIn("Post")),
      mBright(Shader::BuiltIn("Bright")),
      mBlur(Shader::BuiltIn("BoxBlur")),
      mSmooth(Shader::BuiltIn("SmoothEdges")) {}

// These conditions must stay in step with what the helpers of Execute do. Colour adjustments count
// only with m_ColorGrading, because SetColors takes neutral ones without it.
bool PostPass::HasWork(const Camera& camera, const CameraPipelineData& data, VolumeStack& volumes) {
    return WantsTonemapping(camera, volumes) || volumes.Get<RadialBlur>().IsActive() ||
           volumes.Get<Distortion>().IsActive() || volumes.Get<Bloom>().IsActive() ||
           (data.m_ColorGrading && volumes.Get<ColorAdjustments>().IsActive()) || WantsDepthOfField(data, volumes) ||
           WantsSmoothEdges(camera, data);
}

// Depth of field samples the depth as a texture, and distortion draws its renderers with the depth
// bound. Both happen after the scene, so its depth must still be there.
bool PostPass::ReadsDepth(const RenderingData& data) const {
    return data.postProcessing &&
           (WantsDepthOfField(*data.cameraData, data.volumes) || data.volumes.Get<Distortion>().IsActive());
}

void PostPass::Execute(RenderContext& context, RenderingData& data) {
    if (!data.postProcessing) return;
    SetColors(data);
    SetRadialBlur(data.volumes);
    AddDistortion(context, data);
    AddDepthOfField(context, data);
    AddBloom(context, data);
    // Has to wait for the three Add steps, since a texture in mTaken means that one of them has
    // something to mix in. The rough picture joins that list later and must not count.
    mMaterial.SetKeyword("_SAMPLES", !mTaken.empty() || data.volumes.Get<RadialBlur>().IsActive());

    const std::shared_ptr<Texture>& color = data.targets.color;
    const auto& target = data.targets.color2D ? data.targets.color2D : data.targets.afterPost;
    if (!WantsSmoothEdges(data.camera, *data.cameraData)) return context.Blit(color, target, &mMaterial);
    // Smoothing works on the finished picture, so that is drawn into a texture first. mMaterial
    // does not read this one, hence it joins mTaken without Lend.
    const auto rough = RenderTexture::GetTemporary(color->Width(), color->Height(), 0, TextureFormat::Rgba8, "Rough");
    mTaken.push_back(rough);
    context.Blit(color, rough, &mMaterial);
    context.Blit(rough, target, &mSmooth);
}

void PostPass::SetColors(const RenderingData& data) {
    static const PropertyId tone = "_Tone", filter = "_ColorFilter", adjustments = "_Adjustments";
    const Tonemapping& mapping = data.volumes.Get<Tonemapping>();
    const bool on = WantsTonemapping(data.camera, data.volumes);
    // ACES with a weight of 0.8 sends (0.8, 0, 0, 0), Neutral sends (0, 1, 0, 0). Zeros are sent
    // when the mapping is off, because the material keeps what an earlier camera set.
    mMaterial.SetVector(tone, {on && mapping.mode.value == TonemappingMode::ACES ? mapping.ACESWeight.value : 0,
                               on && mapping.mode.value == TonemappingMode::Neutral, 0, 0});
    static const ColorAdjustments none;
    const auto& look = data.cameraData->m_ColorGrading ? data.volumes.Get<ColorAdjustments>() : none;
    mMaterial.SetColor(filter, look.colorFilter.value);
    mMaterial.SetVector(adjustments, {look.saturation.value + 1, look.contrast.value + 1, 0, 0});
}

void PostPass::SetRadialBlur(VolumeStack& volumes) {
    static const PropertyId radial = "_Radial", samples = "_RadialSamples";
    const auto& blur = volumes.Get<RadialBlur>();
    mMaterial.SetVector(
        radial, {blur.RadialCenterX.value, blur.RadialCenterY.value, blur.BlurRadius.value, blur.StartRadius.value});
    mMaterial.SetFloat(samples, static_cast<float>(SamplesOf(blur.qualityLevel.value)));
}

void PostPass::AddDistortion(RenderContext& context, RenderingData& data) {
    static const PropertyId name = "_DistortionTex";
    static const std::string tag[] = {"Distortion"};
    const std::uint32_t mask = data.volumes.Get<Distortion>().renderingLayer.value;
    // With the effect off the mask is 0, which fits no renderer, so the check below covers that
    // case too.
    const auto distorts = [&](const Renderer* renderer) { return (renderer->renderingLayerMask & mask) != 0; };
    // Offsets go both ways, which needs numbers below 0.
    if (std::ranges::none_of(data.visible, distorts) || !RenderDevice::Current().HasFloatTargets()) return;
    const std::shared_ptr<Texture>& color = data.targets.color;
    const auto offsets =
        RenderTexture::GetTemporary(color->Width(), color->Height(), 0, TextureFormat::Rgba16Float, "Distortion");
    context.SetTarget(offsets, data.targets.depth);
    context.Clear(Color{0, 0, 0, 0}, false);
    context.DrawRenderers(data.visible, tag, DrawOrder::Transparent, {.renderingLayerMask = mask});
    Lend(name, offsets);
}

void PostPass::AddDepthOfField(RenderContext& context, const RenderingData& data) {
    static const PropertyId name = "_BlurredTex", depth = "_DepthTex", focus = "_Focus", planes = "_Planes",
                            offset = "_BlurOffset";
    // Cleared before the early return, or the focus of an earlier camera would linger in the
    // material.
    mMaterial.SetVector(focus, glm::vec4(0));
    if (!WantsDepthOfField(*data.cameraData, data.volumes)) return;
    const auto& lens = data.volumes.Get<DepthOfField>();
    // The circle of confusion of a point at infinity, relative to the usual film's height of 24 mm.
    const float focal = lens.focalLength.value / 1000, distance = std::max(lens.focusDistance.value, focal + 0.01f);
    // A lens of 50 mm at 5.6, focused at 10 m, gives 0.0025 / (5.6 * 9.95) / 0.024, about 0.0019,
    // which is an eighth of the largest. The lower bounds on distance and aperture keep the
    // divisor above zero.
    const float circle = focal * focal / (std::max(lens.aperture.value, 0.1f) * (distance - focal)) / 0.024f;
    const float near = data.camera.nearPlane, far = data.camera.farPlane;
    // The circle of confusion that the blurred copy looks like.
    constexpr float largest = 0.015f;
    mMaterial.SetVector(focus, {distance, circle / largest, 0, 0});
    // For a stored depth d from 0 to 1, x / (y - d * z) is the distance: near at 0, far at 1.
    mMaterial.SetVector(planes, {near * far, far, far - near, 0});
    mMaterial.SetTexture(depth, data.targets.depth);
    mBlur.SetVector(offset, {0.003f, 0.005f, 0, 0});
    Lend(name, BlurredCopy(context, data.targets.color, mBlur, 2, 2));
}

void PostPass::AddBloom(RenderContext& context, const RenderingData& data) {
    static const PropertyId name = "_BloomTex", threshold = "_Threshold", intensity = "_BloomIntensity",
                            offset = "_BlurOffset";
    const auto& bloom = data.volumes.Get<Bloom>();
    mMaterial.SetFloat(intensity, bloom.IsActive() ? bloom.intensity.value : 0);
    if (!bloom.IsActive()) return;
    const std::shared_ptr<Texture>& color = data.targets.color;
    const auto bright = RenderTexture::GetTemporary(color->Width() / 4, color->Height() / 4, 0, color->Format());
    mBright.SetFloat(threshold, bloom.threshold.value);
    context.Blit(color, bright, &mBright);
    // mBlur is shared with depth of field, whose copies are drawn by now, so its offset can be
    // overwritten.
    mBlur.SetVector(offset, {0.006f, 0.01f, 0, 0});
    Lend(name, BlurredCopy(context, bright, mBlur, 1, 4));
    RenderTexture::ReleaseTemporary(bright);
}

// A name lent here must also stand in the list of Cleanup, or the material would go on holding a
// texture that was given back.
void PostPass::Lend(PropertyId name, std::shared_ptr<RenderTexture> texture) {
    mMaterial.SetTexture(name, texture);
    mTaken.push_back(std::move(texture));
}

void PostPass::Cleanup() {
    static const PropertyId names[] = {"_DistortionTex", "_BlurredTex", "_DepthTex", "_BloomTex"};
    // Remove steps the version even when there is nothing to remove; asking first avoids sending
    // all values again.
    for (const PropertyId name : names)
        if (mMaterial.FindOwn(name)) mMaterial.Remove(name);
    for (const auto& texture : mTaken) RenderTexture::ReleaseTemporary(texture);
    mTaken.clear();
}

void PostPass::WarmUp(RenderContext& context) {
    for (const bool samples : {false, true}) {
        mMaterial.SetKeyword("_SAMPLES", samples);
        context.WarmUp(mMaterial);
    }
    for (const Material* material : {&mBright, &mBlur, &mSmooth}) context.WarmUp(*material);
}

}  // namespace engine
