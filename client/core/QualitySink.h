#pragma once

#include <array>
#include <functional>
#include <string_view>

namespace client {

/// What settings change outside this folder. Switches are 0 and 1.
enum class Quality {
    // The renderer's own.
    VSyncCount,  ///< frames of the screen for one of ours
    TargetFrameRate,
    MasterTextureLimit,  ///< 0 for full pictures, 1 for half
    BlendWeights,        ///< bones for each vertex
    AnisotropicFiltering,
    SoftParticles,
    RealtimeReflectionProbes,
    BillboardsFaceCameraPosition,
    ResolutionScalingFixedDPIFactor,
    ShadowmaskMode,
    ParticleRaycastBudget,
    AsyncUploadTimeSlice,
    AsyncUploadBufferSize,
    LodBias,
    MaximumLODLevel,
    PixelLightCount,

    // The camera stack.
    BloomFrozen,
    DepthOfFieldFrozen,
    Hdr,
    ColorGrading,
    AntiAliasing,
    RequiresColorTexture,
    RequiresDepthTexture,
    Distortion,
    HalfHeight,
    HalfResolution,

    // The characters' shadow.
    PerObjShadow,
    ShadowDepthBias,
    ShadowDistance,
    ShadowQuality,

    // Sound: switches, then volumes, in the order of the channels.
    MusicOn,
    EffectsOn,
    VoiceOn,
    UISoundsOn,
    MusicVolume,
    EffectsVolume,
    VoiceVolume,
    UISoundsVolume,

    // Input.
    MultiTouch,
    Gyroscope,

    Count
};

/// Where the settings tell their values. Each part of the client fills in its own; what is missing is not told.
struct QualitySink {
    std::array<std::function<void(float)>, static_cast<std::size_t>(Quality::Count)> values;
    /// For all shaders.
    std::function<void(std::string_view keyword, bool on)> shaderKeyword;
    /// Full screen.
    std::function<void(int width, int height)> resolution;
    std::function<bool()> hasCameraStack;

    std::function<void(float)>& operator[](Quality what) { return values[static_cast<std::size_t>(what)]; }
    void Tell(Quality what, float value) {
        if (const auto& tell = (*this)[what]) tell(value);
    }
};

}  // namespace client
