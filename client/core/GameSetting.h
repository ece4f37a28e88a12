#pragma once

#include <array>
#include <boost/describe/class.hpp>
#include <optional>
#include <string>
#include <string_view>

#include "client/core/Logger.h"
#include "client/core/Setting.h"
#include "client/core/SoundKind.h"
#include "engine/base/Signal.h"
#include "engine/math/Types.h"
#include "engine/object/Types.h"

namespace client {

/// The settings of the player and of the deployment, from the start-up scene. Scripts change them by key and keep them
/// in the preferences; here they are checked, remembered, and told to the parts of the client that they concern.
class GameSetting : public engine::Component {
public:
    static inline engine::Ref<GameSetting> Instance;
    /// A setting has a new value, which the listener puts to use.
    static inline engine::Signal<Setting, float> onChange;

    // Overrides the stored level in each new instance: set from the command line.
    static inline std::optional<Logger::LogLevelType> StartLogLevel;
    static inline bool StartsLoose = false;

    static constexpr float CameraDepth_RoundFight = -1, CameraDepth_Scene = 0, CameraDepth_Timeline = 0,
                           CameraDepth_StartUp = 1, CameraDepth_UI = 1;

    /// Applies the text that a script or the preferences give for a key. Unknown keys do nothing; text that is no
    /// number throws engine::FormatError and changes nothing.
    void SetChange(std::string_view key, std::string_view value);

    // Picture. These outlive the component. Levels go from 0, the best, to 2.

    static int FrameRate() { return sFrameRate; }
    /// 60, or else 30.
    static void SetFrameRate(int rate);
    static bool EnablePostEffect() { return sEnablePostEffect; }
    static void SetEnablePostEffect(bool on);
    static bool EnableDOF() { return sEnableDOF; }
    static void SetEnableDOF(bool on);
    static bool EnableHDR() { return sEnableHDR; }
    static void SetEnableHDR(bool on);
    static bool PlanarReflection() { return sPlanarReflection; }
    static void SetPlanarReflection(bool on);
    static int AntiAliasingLevel() { return sAntiAliasingLevel; }
    /// On above 1.
    static void SetAntiAliasingLevel(int level);
    static bool RequiresColorTexture() { return sRequiresColorTexture; }
    static void SetRequiresColorTexture(bool on);
    static bool RequiresDepthTexture() { return sRequiresDepthTexture; }
    static void SetRequiresDepthTexture(bool on);
    static int RenderLevel() { return sRenderLevel; }
    static void SetRenderLevel(int level);
    static int VFXLevel() { return sVFXLevel; }
    static void SetVFXLevel(int level);
    static int Resolution() { return sResolution; }
    static void SetResolution(int level);

    static bool PerOBjShadow() { return sPerOBjShadow; }
    static void SetPerOBjShadow(bool on);
    static float PerObjShadowDephtBias() { return sPerObjShadowDephtBias; }
    static void SetPerObjShadowDephtBias(float bias);
    static float PerObjShadowShadowDistace() { return sPerObjShadowShadowDistace; }
    static void SetPerObjShadowShadowDistace(float distance);
    /// 0 off, 1 hard, 2 all.
    static int ShadowQuality() { return sShadowQuality; }
    static void SetShadowQuality(int quality);
    /// Models have a simple round shadow while there are no others.
    static bool IsShowBlobShadow([[maybe_unused]] int layer) { return sShadowQuality == 0; }
    /// The angles of the light that throws the characters' shadow.
    static glm::vec3 GetDynamicCamRotate() { return {50, 139, 1.67f}; }

    /// The screen as it was before any setting, in pixels.
    static int OrignWidth() { return NativeSize().x; }
    static int OrignHeight() { return NativeSize().y; }
    /// 1 for the best devices, 3 for the weakest.
    static int CheceGameQuality();

    // Sound.

    void SetSoundEnable(SoundKind kind, bool on);
    void SetSoundValue(SoundKind kind, float volume);

    // The rest.

    bool IsGyroscopeOpen() const { return mIsGyroscopeOpen; }
    void SetIsGyroscopeOpen(bool on);

    /// As the player chose it; -1 before that.
    int GameQualityLevel = -1;
    bool PowerSaveEnable = false;
    bool CameraShakeEnable = false;
    bool JumpCamera = false;

    /// The channel of the package, from the version file.
    static inline std::string Channel = "ZazudIduviz";
    Logger::LogLevelType LogLevel = Logger::LogLevelType::Warning;
    /// Off: nothing is logged through Logger, whatever the level.
    bool IsPrintTestLog = false;
    bool IsNetMessageDebug = false;
    /// The developer overlay.
    bool IsEnableDebugMode = true;
    bool IsEnableGuidance = true;
    bool IsEnableFunctionTip = true;
    /// Whether updates are looked for and the directory server is asked.
    bool UpdateEnable = false;
    /// Assets and scripts come from bundles, else from the loose content tree.
    bool assetBundleMode = false;

    static void DescribeProperties(engine::PropertyList<GameSetting>& list);

protected:
    void OnCreate() override;
    /// The log follows at once.
    void OnEdited() override { Logger::LogLevel = LogLevel; }

private:
    // Properties need a function for each kind.
    template <SoundKind Kind>
    bool IsSoundOn() const {
        return mSounds[static_cast<std::size_t>(Kind)].on;
    }
    template <SoundKind Kind>
    void SwitchSound(bool on) {
        SetSoundEnable(Kind, on);
    }
    template <SoundKind Kind>
    float Volume() const {
        return mSounds[static_cast<std::size_t>(Kind)].volume;
    }
    template <SoundKind Kind>
    void SetVolume(float volume) {
        SetSoundValue(Kind, volume);
    }
    template <SoundKind Kind>
    static void DescribeSound(engine::PropertyList<GameSetting>& list, const std::string& name);
    static glm::ivec2 NativeSize();
    static void TellPostEffects();
    static void ApplyResolution();

    static inline int sFrameRate = 0;
    static inline bool sEnablePostEffect = true, sEnableDOF = true, sEnableHDR = true, sPlanarReflection = true;
    static inline int sAntiAliasingLevel = 0;
    static inline bool sRequiresColorTexture = false, sRequiresDepthTexture = false;
    static inline int sRenderLevel = 0, sVFXLevel = 0, sResolution = 0;
    static inline bool sPerOBjShadow = false;
    static inline float sPerObjShadowDephtBias = 0, sPerObjShadowShadowDistace = 0;
    static inline int sShadowQuality = 2;

    struct Sound {
        bool on = true;
        float volume = 1;
    };
    std::array<Sound, static_cast<std::size_t>(SoundKind::Count)> mSounds;
    bool mIsGyroscopeOpen = true;

    BOOST_DESCRIBE_CLASS(GameSetting, (Component),
                         (Instance, Channel, GameQualityLevel, PowerSaveEnable, CameraShakeEnable, JumpCamera, LogLevel,
                          IsPrintTestLog, IsNetMessageDebug, IsEnableDebugMode, IsEnableGuidance, IsEnableFunctionTip,
                          UpdateEnable, assetBundleMode),
                         (), ())
};

}  // namespace client
