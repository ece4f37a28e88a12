/*
 * Stores the settings of a video as plain public fields and describes them, with their enums, to
 * Boost.Describe, so that other code can go through them by name.
 */
#pragma once

#include <memory>
#include <string>

#include "engine/object/Asset.h"
#include "engine/object/Component.h"

namespace engine {

// Declaring the name is enough here, because the class holds only a shared_ptr to it; code that
// looks into the target needs the full header.
class RenderTexture;

/// Holds what templates say of a video; nothing plays it.
class VideoPlayer : public Component {
public:
    enum class Source { Clip, Url };
    /// Where the picture goes.
    enum class RenderMode { BehindScene, BeforeScene, Texture, Material, Nowhere };
    enum class AspectRatio { Unscaled, FitHeight, FitWidth, FitInside, FitOutside, Stretch };
    enum class AudioOutput { None, Source, Direct };
    // The descriptions repeat the values of the enums above; a new value has to be added in both
    // places to be found by name.
    BOOST_DESCRIBE_NESTED_ENUM(Source, Clip, Url)
    BOOST_DESCRIBE_NESTED_ENUM(RenderMode, BehindScene, BeforeScene, Texture, Material, Nowhere)
    BOOST_DESCRIBE_NESTED_ENUM(AspectRatio, Unscaled, FitHeight, FitWidth, FitInside, FitOutside, Stretch)
    BOOST_DESCRIBE_NESTED_ENUM(AudioOutput, None, Source, Direct)

    Source source = Source::Clip;
    std::shared_ptr<DataRecord> clip;
    std::string url;
    bool playOnAwake = true;
    bool waitForFirstFrame = true;
    bool loop = false;
    float playbackSpeed = 1;
    RenderMode renderMode = RenderMode::Texture;
    std::shared_ptr<RenderTexture> targetTexture;
    AspectRatio aspectRatio = AspectRatio::FitWidth;
    AudioOutput audioOutput = AudioOutput::Source;

private:
    // A field that is left out of this list still works in C++ but stays unknown to code that
    // walks the described members.
    BOOST_DESCRIBE_CLASS(VideoPlayer, (Component),
                         (source, clip, url, playOnAwake, waitForFirstFrame, loop, playbackSpeed, renderMode,
                          targetTexture, aspectRatio, audioOutput),
                         (), ())
};

}  // namespace engine
