/*
 * Takes new values for the settings, brings some of them into range, stores them and announces
 * them through the static onChange signal, whose listeners put them to use. Picture values are
 * static and are announced on every call, even when nothing changed; sound and gyroscope values
 * belong to the component and are announced only when they differ from the stored ones. OnCreate
 * sends a set of starting values, and DescribeProperties offers the same getters and setters by
 * name.
 */
#include "client/core/GameSetting.h"

#include <algorithm>
#include <charconv>
#include <utility>

#include "engine/base/Numbers.h"
#include "engine/platform/Device.h"

namespace client {
namespace {

/// The first run of digits in the name of a graphics device; -1 without one.
int ModelNumber(const std::string& name) {
    int number = -1;
    // Without a digit find_first_of gives npos, which min turns into the end of the name;
    // from_chars then gets an empty range, fails and leaves -1 in place. Otherwise it stops at the
    // first character that is no digit: "Mali-G76 MC4" gives 76.
    const auto begin = std::min(name.find_first_of("0123456789"), name.size());
    std::from_chars(name.data() + begin, name.data() + name.size(), number);
    return number;
}

// In the order of SoundKind.
constexpr Setting SoundSwitches[] = {Setting::MusicOn, Setting::UISoundsOn, Setting::VoiceOn, Setting::EffectsOn};
// Both tables are indexed with the SoundKind, as mSounds is, so a new kind needs an entry at the
// same place in each.
constexpr Setting SoundVolumes[] = {Setting::MusicVolume, Setting::UISoundsVolume, Setting::VoiceVolume,
                                    Setting::EffectsVolume};

}  // namespace

// A newer instance replaces the older one in Instance. The picture values set here are static, so
// creating a component again resets them, while those not mentioned, such as resolution and shadow
// quality, keep what they had.
void GameSetting::OnCreate() {
    Instance = this;
    UpdateEnable = true;
    assetBundleMode = true;
    SetFrameRate(30);
    SetRenderLevel(0);
    SetVFXLevel(0);
    SetEnableHDR(true);
    SetPlanarReflection(true);
    // These three have no field in this class: they are only announced, and cannot be read back
    // here.
    onChange(Setting::BlendWeights, 4);
    onChange(Setting::AnisotropicFiltering, 0);
    onChange(Setting::MultiTouch, 0);
    if (const auto& keepAwake = engine::ThisDevice().keepAwake) keepAwake(true);
    IsEnableGuidance = true;
    IsEnableFunctionTip = true;
    LogLevel = StartLogLevel.value_or(LogLevel);
    // Must come after the assignment of true above, or the loose start would be undone.
    if (StartsLoose) assetBundleMode = false;
}

void GameSetting::SetFrameRate(int rate) {
    // Any other rate falls back to 30: asking for 45 stores 30 and announces a sync count of 2.
    sFrameRate = rate == 60 ? 60 : 30;
    onChange(Setting::VSyncCount, sFrameRate == 60 ? 1 : 2);
    onChange(Setting::TargetFrameRate, static_cast<float>(sFrameRate));
}

void GameSetting::SetEnablePostEffect(bool on) {
    sEnablePostEffect = on;
    TellPostEffects();
}

void GameSetting::SetEnableDOF(bool on) {
    sEnableDOF = on;
    TellPostEffects();
}

void GameSetting::SetEnableHDR(bool on) {
    sEnableHDR = on;
    TellPostEffects();
}

// Sends all four values whichever switch changed, because they depend on each other. The two
// "Frozen" settings are inverted: 1 means the effect is off. HDR needs post effects as well, so
// with sEnableHDR on and post effects off it is sent as 0; the wish stays stored and takes effect
// once post effects return.
void GameSetting::TellPostEffects() {
    onChange(Setting::BloomFrozen, !sEnablePostEffect);
    onChange(Setting::DepthOfFieldFrozen, !sEnableDOF);
    onChange(Setting::Hdr, sEnableHDR && sEnablePostEffect);
    onChange(Setting::ColorGrading, sEnablePostEffect);
}

void GameSetting::SetPlanarReflection(bool on) {
    sPlanarReflection = on;
    onChange(Setting::PlanarReflection, on);
}

void GameSetting::SetAntiAliasingLevel(int level) {
    sAntiAliasingLevel = level;
    // The level is stored unclamped, but listeners hear only on or off: 1 sends 0, and 2 sends 1.
    onChange(Setting::AntiAliasing, level > 1);
}

void GameSetting::SetRequiresColorTexture(bool on) {
    sRequiresColorTexture = on;
    onChange(Setting::RequiresColorTexture, on);
}

void GameSetting::SetRequiresDepthTexture(bool on) {
    sRequiresDepthTexture = on;
    onChange(Setting::RequiresDepthTexture, on);
}

void GameSetting::SetRenderLevel(int level) {
    sRenderLevel = std::clamp(level, 0, 2);
    onChange(Setting::RenderLevel, static_cast<float>(sRenderLevel));
}

void GameSetting::SetVFXLevel(int level) {
    sVFXLevel = std::clamp(level, 0, 2);
    // Only the best level keeps distortion; levels 1 and 2 both send 0.
    onChange(Setting::Distortion, sVFXLevel == 0);
}

void GameSetting::SetResolution(int level) {
    sResolution = std::clamp(level, 0, 2);
    ApplyResolution();
}

glm::ivec2 GameSetting::NativeSize() {
    // Asked once: later the screen has the size that the settings gave it.
    static const glm::ivec2 size{engine::ThisDevice().screenWidth, engine::ThisDevice().screenHeight};
    return size;
}

// Derives two scales from the native height: `full` for the picture, and `half` for what uses the
// reduced height. At 1440 lines, level 0 gives 1 and 0.75 (1080 lines), level 1 gives 0.75 for
// both, and level 2 gives 0.75 and 0.5 (720 lines). HalfResolution is therefore on at levels 0 and
// 2, and off at level 1.
void GameSetting::ApplyResolution() {
    const auto height = static_cast<float>(OrignHeight());
    // Without a known height there is nothing to divide by; the level stays stored, but nothing is
    // announced.
    if (height <= 0) return;
    // The cap at 1 keeps smaller screens from being scaled up: at 720 lines every level gives 1
    // for both.
    const auto scaleTo = [&](float lines) { return std::min(1.0f, lines / height); };
    const float full = sResolution == 0 ? 1 : scaleTo(1080);
    const float half = scaleTo(sResolution == 2 ? 720 : 1080);
    onChange(Setting::RenderScale, full);
    onChange(Setting::HalfHeight, static_cast<float>(engine::RoundToEven(half * height)));
    onChange(Setting::HalfResolution, half < full);
}

void GameSetting::SetPerOBjShadow(bool on) {
    sPerOBjShadow = on;
    onChange(Setting::PerObjShadow, on);
}

void GameSetting::SetPerObjShadowDephtBias(float bias) {
    sPerObjShadowDephtBias = bias;
    onChange(Setting::ShadowDepthBias, bias);
}

void GameSetting::SetPerObjShadowShadowDistace(float distance) {
    sPerObjShadowShadowDistace = distance;
    onChange(Setting::ShadowDistance, distance);
}

void GameSetting::SetShadowQuality(int quality) {
    // Not clamped, unlike the render level. A value of 0 also makes IsShowBlobShadow true.
    sShadowQuality = quality;
    onChange(Setting::ShadowQuality, static_cast<float>(quality));
}

// Judges by memory first, then by the model number in the graphics name. Names that match neither
// family, or have no number, end at 3, and only Adreno can reach 1.
int GameSetting::CheceGameQuality() {
    const engine::Device& device = engine::ThisDevice();
    if (device.memory < 800) return 3;
    const std::string& name = device.graphicsName;
    const auto contains = [&](const char* part) { return name.find(part) != name.npos; };
    const int number = ModelNumber(name);
    if (contains("Adreno")) {
        if (number >= 630) return 1;
        // 540 to 599 and 618 to 629 give 2; the gap between them gives 3, so 612 ranks below 540.
        return (number >= 540 && number < 600) || number >= 618 ? 2 : 3;
    }
    if (contains("Mali") && contains("G")) return number >= 76 ? 2 : 3;
    return 3;
}

void GameSetting::SetSoundEnable(SoundKind kind, bool on) {
    const auto place = static_cast<std::size_t>(kind);
    // exchange stores the new state and returns the old one, so repeating a state announces
    // nothing. Sounds start switched on, hence a first call with true is silent too.
    if (std::exchange(mSounds[place].on, on) != on) onChange(SoundSwitches[place], on);
}

void GameSetting::SetSoundValue(SoundKind kind, float volume) {
    const auto place = static_cast<std::size_t>(kind);
    if (std::exchange(mSounds[place].volume, volume) != volume) onChange(SoundVolumes[place], volume);
}

void GameSetting::SetIsGyroscopeOpen(bool on) {
    if (std::exchange(mIsGyroscopeOpen, on) != on) onChange(Setting::Gyroscope, on);
}

// Adds two properties per kind: the name "Voice" yields "VoiceEnable" and "VoiceValue".
template <SoundKind Kind>
void GameSetting::DescribeSound(engine::PropertyList<GameSetting>& list, const std::string& name) {
    list.Add<&GameSetting::IsSoundOn<Kind>, &GameSetting::SwitchSound<Kind>>(name + "Enable");
    list.Add<&GameSetting::Volume<Kind>, &GameSetting::SetVolume<Kind>>(name + "Value");
}

// Writing by name runs the ordinary setter, with its limits and its announcement: 45 written to
// "FrameRate" reads back as 30. The names are plain strings, so renaming a method does not change
// them.
void GameSetting::DescribeProperties(engine::PropertyList<GameSetting>& list) {
    list.Add<&GameSetting::FrameRate, &GameSetting::SetFrameRate>("FrameRate");
    list.Add<&GameSetting::EnablePostEffect, &GameSetting::SetEnablePostEffect>("EnablePostEffect");
    list.Add<&GameSetting::EnableDOF, &GameSetting::SetEnableDOF>("EnableDOF");
    list.Add<&GameSetting::EnableHDR, &GameSetting::SetEnableHDR>("EnableHDR");
    list.Add<&GameSetting::PlanarReflection, &GameSetting::SetPlanarReflection>("PlanarReflection");
    list.Add<&GameSetting::AntiAliasingLevel, &GameSetting::SetAntiAliasingLevel>("AntiAliasingLevel");
    list.Add<&GameSetting::RenderLevel, &GameSetting::SetRenderLevel>("RenderLevel");
    list.Add<&GameSetting::VFXLevel, &GameSetting::SetVFXLevel>("VFXLevel");
    list.Add<&GameSetting::Resolution, &GameSetting::SetResolution>("Resolution");
    list.Add<&GameSetting::ShadowQuality, &GameSetting::SetShadowQuality>("ShadowQuality");
    list.Add<&GameSetting::PerOBjShadow, &GameSetting::SetPerOBjShadow>("PerOBjShadow");
    list.Add<&GameSetting::PerObjShadowDephtBias, &GameSetting::SetPerObjShadowDephtBias>("PerObjShadowDephtBias");
    list.Add<&GameSetting::PerObjShadowShadowDistace, &GameSetting::SetPerObjShadowShadowDistace>(
        "PerObjShadowShadowDistace");
    list.Add<&GameSetting::RequiresColorTexture, &GameSetting::SetRequiresColorTexture>("RequiresColorTexture");
    list.Add<&GameSetting::RequiresDepthTexture, &GameSetting::SetRequiresDepthTexture>("RequiresDepthTexture");
    list.Add<&GameSetting::IsGyroscopeOpen, &GameSetting::SetIsGyroscopeOpen>("IsGyroscopeOpen");
    DescribeSound<SoundKind::Music>(list, "SoundMusic");
    DescribeSound<SoundKind::Effect>(list, "SoundEffect");
    DescribeSound<SoundKind::Dialog>(list, "Voice");
    DescribeSound<SoundKind::UI>(list, "UISFX");
}

}  // namespace client
