#pragma once

namespace client {

/// Settings that take effect outside of this folder. Switches are 0 and 1.
enum class Setting {
    // The renderer's own.
    VSyncCount,  ///< frames of the screen for one of ours
    TargetFrameRate,
    BlendWeights,  ///< bones for each vertex
    AnisotropicFiltering,
    LodBias,
    MaximumLODLevel,
    PixelLightCount,
    RenderLevel,  ///< of materials, from 0, the best, to 2
    PlanarReflection,

    // The camera stack.
    BloomFrozen,
    DepthOfFieldFrozen,
    Hdr,
    ColorGrading,
    AntiAliasing,
    RequiresColorTexture,
    RequiresDepthTexture,
    Distortion,
    RenderScale,  ///< of the screen's own size
    HalfHeight,
    HalfResolution,

    // The characters' shadow.
    PerObjShadow,
    ShadowDepthBias,
    ShadowDistance,
    ShadowQuality,

    // Sound.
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
    Gyroscope
};

}  // namespace client
