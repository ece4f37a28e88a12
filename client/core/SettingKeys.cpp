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

void Keep(GameSetting&, auto) {}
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
/// A new key gets its row below the comment that says what it takes, and a case in tests/client/core/Settings.cpp.
/// tools/make-script-reference tells authors these comments. GameSetting::onChange tells the folders that apply a key.
const SettingKey Keys[] = {
    // 1 for on, 0 for off
    {"ColorGrading", Switch<S::SetEnablePostEffect>},
    {"DepthOfFild", Switch<S::SetEnableDOF>},
    {"Hdr", Switch<S::SetEnableHDR>},
    {"SelfShadow", Switch<S::SetPerOBjShadow>},
    {"RequiresColorTexture", Switch<S::SetRequiresColorTexture>},
    {"RequiresDepthTexture", Switch<S::SetRequiresDepthTexture>},
    {"SoundEffectEnable", SwitchSound<SoundKind::Effect>},
    {"SoundMusicEnable", SwitchSound<SoundKind::Music>},
    {"UISoundEnable", SwitchSound<SoundKind::UI>},
    {"VoiceEnable", SwitchSound<SoundKind::Dialog>},
    // how loud, from 0 to 1
    {"SoundEffectValue", nullptr, Volume<SoundKind::Effect>},
    {"SoundMusicValue", nullptr, Volume<SoundKind::Music>},
    {"UISoundValue", nullptr, Volume<SoundKind::UI>},
    {"VoiceValue", nullptr, Volume<SoundKind::Dialog>},
    // from 1 to 3, the best
    {"EffectDetails", Inverted<S::SetVFXLevel>},
    {"MaterialLevel", Inverted<S::SetRenderLevel>},
    {"Resolution", Inverted<S::SetResolution>},
    // 1 for round shadows, 2 for rough ones, 3 for fine ones
    {"DynamicShadow", ChangeShadow},
    // how far shadows are seen and how far they keep off what throws them, as numbers
    {"PerObjShadowShadowDistace", nullptr, Number<S::SetPerObjShadowShadowDistace>},
    {"PerObjShadowDephtBias", nullptr, Number<S::SetPerObjShadowDephtBias>},
    // 1 for water that mirrors
    {"Reflex", Switch<S::SetPlanarReflection>},
    // 1 for smooth edges
    {"Sawtooth", [](S&, std::int64_t n) { S::SetAntiAliasingLevel(n == 1 ? 2 : 1); }},
    // 1 for a picture that moves with the device
    {"TuoluoOpen", [](S& s, std::int64_t n) { s.SetIsGyroscopeOpen(n == 1); }},
    // 1 for hits that shake the camera
    {"ShockScreen", [](S& s, std::int64_t n) { s.CameraShakeEnable = n > 0; }},
    // 1 for a screen that dims when nobody touches it
    {"PowerSaveEnable", [](S& s, std::int64_t n) { s.PowerSaveEnable = n > 0; }},
    // frames a second, 30 or 60
    {"FPS", [](S&, std::int64_t n) { S::SetFrameRate(static_cast<int>(n)); }},
    // how many lights count
    {"PixelLightCount", TellWhole<Setting::PixelLightCount>},
    // only kept, for the scripts
    {"Close_up", [](S& s, std::int64_t n) { s.JumpCamera = n == 1; }},
    {"GameQuality", [](S& s, std::int64_t n) { s.GameQualityLevel = static_cast<int>(n); }},
    // how many bones bend a place of a character: 1, 2 or, for any other number, 4
    {"BlendWeights",
     [](S&, std::int64_t n) { Tell(Setting::BlendWeights, n == 1 || n == 2 ? static_cast<float>(n) : 4); }},
    // 2 or 3 for pictures that stay sharp on surfaces seen at a slant
    {"AniSotropicTexture", TellFromOne<Setting::AnisotropicFiltering>},
    // 1 for frames that don't wait for the screen, 2 for one in each of its refreshes, 3 for one in every second
    {"VSyncCount", TellFromOne<Setting::VSyncCount>},
    // only kept: there is nothing to set in this renderer
    {"AsyncUploadTimeSize", Keep},
    {"AsyncUploadTimeSlice", Keep},
    {"BillboardsFaceCaneraPosition", Keep},
    {"LodBias", nullptr, TellReal<Setting::LodBias>},
    {"MaximumLODLevel", TellWhole<Setting::MaximumLODLevel>},
    {"ParticleRaycastBudget", Keep},
    {"RealtimeReflectionProbes", Keep},
    {"ResolutionScalingFixedDPIFactor", nullptr, Keep},
    {"ShadowMaskMode", Keep},
    {"SoftParticles", Keep},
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
