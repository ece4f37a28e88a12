#include <algorithm>
#include <cstdint>
#include <optional>

#include "client/core/EventSystem.h"
#include "client/core/GameSetting.h"
#include "engine/base/Format.h"
#include "engine/base/Numbers.h"

namespace client {
namespace {

/// Applies the value of a key. Exactly one of the two functions is set: for whole numbers or for any.
struct SettingKey {
    std::string_view key;
    void (*whole)(GameSetting&, std::int64_t n);
    void (*real)(GameSetting&, float n) = nullptr;
};

void Tell(Setting what, float value) {
    GameSetting::onChange(what, value);
}

/// Passes the number on as it is.
template <Setting What>
void TellWhole(GameSetting&, std::int64_t n) {
    Tell(What, static_cast<float>(n));
}
/// The script counts from 1, the renderer from 0.
template <Setting What>
void TellFromOne(GameSetting&, std::int64_t n) {
    Tell(What, static_cast<float>(n - 1));
}
template <Setting What>
void TellIsTwo(GameSetting&, std::int64_t n) {
    Tell(What, n == 2);
}
template <Setting What>
void TellReal(GameSetting&, float n) {
    Tell(What, n);
}
template <void (*Set)(bool)>
void Switch(GameSetting&, std::int64_t n) {
    Set(n == 1);
}
/// The script's best level is 3, ours 0.
template <void (*Set)(int)>
void Inverted(GameSetting&, std::int64_t n) {
    Set(static_cast<int>(3 - n));
}
template <void (*Set)(float)>
void Number(GameSetting&, float n) {
    Set(n);
}
template <SoundKind Kind>
void SwitchSound(GameSetting& settings, std::int64_t n) {
    settings.SetSoundEnable(Kind, n == 1);
}
template <SoundKind Kind>
void Volume(GameSetting& settings, float n) {
    settings.SetSoundValue(Kind, n);
}

void ChangeShadow(GameSetting&, std::int64_t n) {
    const int before = GameSetting::ShadowQuality();
    const int quality = static_cast<int>(n - 1);
    GameSetting::SetShadowQuality(quality);
    if (quality != before)
        EventSystem::Instance().PushEventExt(EventID::Event_QualityShadowUpdate, static_cast<std::uint64_t>(n - 1));
}

using S = GameSetting;
const SettingKey Keys[] = {
    {"AniSotropicTexture", TellFromOne<Setting::AnisotropicFiltering>},
    {"AsyncUploadTimeSize", TellWhole<Setting::AsyncUploadBufferSize>},
    {"AsyncUploadTimeSlice", TellWhole<Setting::AsyncUploadTimeSlice>},
    {"BillboardsFaceCaneraPosition", TellIsTwo<Setting::BillboardsFaceCameraPosition>},
    {"BlendWeights",
     [](S&, std::int64_t n) { Tell(Setting::BlendWeights, n == 1 || n == 2 ? static_cast<float>(n) : 4); }},
    {"Close_up", [](S& s, std::int64_t n) { s.JumpCamera = n == 1; }},
    {"ColorGrading", Switch<S::SetEnablePostEffect>},
    {"DepthOfFild", Switch<S::SetEnableDOF>},
    {"DynamicShadow", ChangeShadow},
    {"EffectDetails", Inverted<S::SetVFXLevel>},
    {"FPS", [](S&, std::int64_t n) { S::SetFrameRate(static_cast<int>(n)); }},
    {"GameQuality", [](S& s, std::int64_t n) { s.GameQualityLevel = static_cast<int>(n); }},
    {"Hdr", Switch<S::SetEnableHDR>},
    {"LodBias", nullptr, TellReal<Setting::LodBias>},
    {"MaterialLevel", Inverted<S::SetRenderLevel>},
    {"MaximumLODLevel", TellWhole<Setting::MaximumLODLevel>},
    {"ParticleRaycastBudget", TellWhole<Setting::ParticleRaycastBudget>},
    {"PerObjShadowDephtBias", nullptr, Number<S::SetPerObjShadowDephtBias>},
    {"PerObjShadowShadowDistace", nullptr, Number<S::SetPerObjShadowShadowDistace>},
    {"PixelLightCount", TellWhole<Setting::PixelLightCount>},
    {"PowerSaveEnable", [](S& s, std::int64_t n) { s.PowerSaveEnable = n > 0; }},
    {"RealtimeReflectionProbes", TellIsTwo<Setting::RealtimeReflectionProbes>},
    {"Reflex", Switch<S::SetPlanarReflection>},
    {"RequiresColorTexture", Switch<S::SetRequiresColorTexture>},
    {"RequiresDepthTexture", Switch<S::SetRequiresDepthTexture>},
    {"Resolution", Inverted<S::SetResolution>},
    {"ResolutionScalingFixedDPIFactor", nullptr, TellReal<Setting::ResolutionScalingFixedDPIFactor>},
    {"Sawtooth", [](S&, std::int64_t n) { S::SetAntiAliasingLevel(n == 1 ? 2 : 1); }},
    {"SelfShadow", Switch<S::SetPerOBjShadow>},
    {"ShadowMaskMode", TellFromOne<Setting::ShadowmaskMode>},
    {"ShockScreen", [](S& s, std::int64_t n) { s.CameraShakeEnable = n > 0; }},
    {"SoftParticles", TellIsTwo<Setting::SoftParticles>},
    {"SoundEffectEnable", SwitchSound<SoundKind::Effect>},
    {"SoundEffectValue", nullptr, Volume<SoundKind::Effect>},
    {"SoundMusicEnable", SwitchSound<SoundKind::Music>},
    {"SoundMusicValue", nullptr, Volume<SoundKind::Music>},
    {"TuoluoOpen", [](S& s, std::int64_t n) { s.SetIsGyroscopeOpen(n == 1); }},
    {"UISoundEnable", SwitchSound<SoundKind::UI>},
    {"UISoundValue", nullptr, Volume<SoundKind::UI>},
    {"VSyncCount", TellFromOne<Setting::VSyncCount>},
    {"VoiceEnable", SwitchSound<SoundKind::Dialog>},
    {"VoiceValue", nullptr, Volume<SoundKind::Dialog>},
};

/// The value of a setting whose text is no whole number. Settings without one refuse the text.
std::optional<std::int32_t> Fallback(std::string_view key) {
    if (key == "GameQuality") return 2;
    if (key == "TuoluoOpen") return 1;
    return std::nullopt;
}

}  // namespace

void GameSetting::SetChange(std::string_view key, std::string_view value) {
    const auto row = std::ranges::find(Keys, key, &SettingKey::key);
    if (row == std::end(Keys)) return;
    if (row->whole) {
        auto number = engine::ParseInt32(value);
        if (!number) number = Fallback(key);
        if (number) return row->whole(*this, *number);
    } else if (const auto number = engine::ParseReal(value)) {
        return row->real(*this, static_cast<float>(*number));
    }
    throw engine::FormatError("Not a number: " + std::string(value));
}

}  // namespace client
