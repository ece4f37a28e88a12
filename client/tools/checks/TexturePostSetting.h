/*
 * Holds plain data on how pictures are packed: a list of folders, each with a format for iOS, one
 * for Android and a size. The describe macros list the members by name for reflection, so a change
 * to a type must be repeated in its macro.
 */
#pragma once

#include <boost/describe.hpp>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/object/Asset.h"

namespace client {

/// Packed forms of pictures.
enum class TextureImporterFormatSimp : std::int32_t {
    // The numbers are written out because they have gaps, such as from 4 to 32; a new entry needs
    // its own.
    Default = 0,
    RGBA32 = 4,
    PVRTC_RGB4 = 32,
    PVRTC_RGBA4 = 33,
    ETC_RGB4 = 34,
    ETC2_RGBA8 = 47,
    ASTC_4x4 = 48,
    ASTC_5x5 = 49,
    ASTC_6x6 = 50,
    ASTC_8x8 = 51,
    ASTC_10x10 = 52,
    ASTC_12x12 = 53
};
BOOST_DESCRIBE_ENUM(TextureImporterFormatSimp, Default, RGBA32, PVRTC_RGB4, PVRTC_RGBA4, ETC_RGB4, ETC2_RGBA8, ASTC_4x4,
                    ASTC_5x5, ASTC_6x6, ASTC_8x8, ASTC_10x10, ASTC_12x12)

/// The longer side, in pixels.
enum class MaxSize : std::int32_t {
    Default = 0,
    // The underscore is there because a name cannot begin with a digit. The value is the size
    // itself, so _512 converts to 512.
    _64 = 64,
    _128 = 128,
    _256 = 256,
    _512 = 512,
    _1024 = 1024,
    _2048 = 2048,
    _4096 = 4096
};
BOOST_DESCRIBE_ENUM(MaxSize, Default, _64, _128, _256, _512, _1024, _2048, _4096)

/// How the pictures of a folder are packed.
struct FormatSetting {
    std::string path;
    TextureImporterFormatSimp iosFormat = TextureImporterFormatSimp::Default;
    TextureImporterFormatSimp AndroidFormat = TextureImporterFormatSimp::Default;
    MaxSize maxSize = MaxSize::Default;
    BOOST_DESCRIBE_CLASS(FormatSetting, (), (path, iosFormat, AndroidFormat, maxSize), (), ())
};

/// Settings for tools that import pictures. The game does not read them.
class TexturePostSetting : public engine::DataRecord {
public:
    // Returns a reference, which is valid only as long as this object.
    const std::vector<std::string>& IgnorePaths() const { return ignorePaths; }

    std::vector<FormatSetting> formatSettings;

private:
    std::vector<std::string> ignorePaths;

    // The last list is for private members, so ignorePaths is described although other code can
    // only read it.
    BOOST_DESCRIBE_CLASS(TexturePostSetting, (DataRecord), (formatSettings), (), (ignorePaths))
};

}  // namespace client
