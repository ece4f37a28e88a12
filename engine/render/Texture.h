#pragma once

#include <array>
#include <boost/describe/enum.hpp>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Enlisted.h"
#include "engine/render/DriverObject.h"
#include "engine/render/Picture.h"

namespace engine {

enum class TextureFormat {
    Rgba8,
    Alpha8,  ///< one channel, read as white with that opacity
    Rgba16Float,
    Rgb11Float,   ///< 11, 11 and 10 bits, without opacity
    Rgba32Float,  ///< for numbers that shaders read; never filtered
    Depth16,      ///< never filtered either, as the next one
    Depth24Stencil8
};
enum class TextureFilter { Point, Bilinear, Trilinear };
/// How a picture goes on beyond its edges.
enum class TextureWrap { Repeat, Clamp, Mirror };
BOOST_DESCRIBE_ENUM(TextureWrap, Repeat, Clamp, Mirror)

/// A picture that shaders read. Made on the main thread; its pixels reach the driver at the first use.
class Texture : public Asset {
public:
    explicit Texture(Picture picture, bool mipmaps = false);
    /// A cube that shaders read by direction: right, left, top, bottom, front and back, as seen from its middle. They
    /// have the same size; the top one ends with its upper edge at the back, the bottom one at the front.
    explicit Texture(const std::array<Picture, 6>& sides);
    /// Black, or the farthest depth, until it is written.
    Texture(int width, int height, TextureFormat format = TextureFormat::Rgba8);

    int Width() const { return mWidth; }
    int Height() const { return mHeight; }
    TextureFormat Format() const { return mFormat; }
    bool IsCube() const { return mIsCube; }
    bool IsDepth() const { return mFormat >= TextureFormat::Depth16; }
    /// In bytes, with its smaller copies.
    std::size_t MemorySize() const;
    TextureFilter Filter() const { return mFilter; }
    TextureWrap Wrap() const { return mWrap; }
    void SetFilter(TextureFilter filter);
    void SetWrap(TextureWrap wrap);
    /// Whether pictures with smaller copies stay sharp on surfaces that are seen at a slant, such as roads.
    static inline bool isSharpOnSlopes = false;

    /// Replaces the whole picture, also by one of another size.
    void Write(Picture picture);
    /// Replaces a part at once: raw numbers in the texture's own format, row by row from the bottom. Without a device
    /// that draws, nothing happens.
    void WritePart(int x, int y, int width, int height, const void* numbers);
    /// Reads the picture back from the driver; black under a null device, and for a cube.
    Picture Read() const;

    /// For the drawing code of this folder: the name in the driver, uploaded and up to date. The next draws may want it
    /// to end in another way than it does by itself.
    unsigned DriverName(std::optional<TextureWrap> wrap = std::nullopt) const;

private:
    void Upload() const;
    void ApplySampling(TextureWrap wrap) const;

    bool mMipmaps = false;
    bool mIsCube = false;

    int mWidth;
    int mHeight;
    TextureFormat mFormat = TextureFormat::Rgba8;
    TextureFilter mFilter = TextureFilter::Bilinear;
    TextureWrap mWrap = TextureWrap::Repeat;
    /// The pixels until the first use; from then on only the driver has them. The sides of a cube follow each other.
    mutable Picture mPicture;
    mutable bool mSamplingChanged = true;
    mutable TextureWrap mShownWrap = TextureWrap::Repeat;
    mutable bool mIsShownSharp = false;
    mutable DriverObject mObject{DriverObject::Kind::Texture};
    Enlisted<Texture> mEnlisted{*this};
};

/// A texture that cameras and passes draw into.
class RenderTexture : public Texture {
public:
    /// With `depthBits` of 16 or 24 it has a depth of its own; 24 come with 8 bits of stencil.
    RenderTexture(int width, int height, int depthBits = 0, TextureFormat format = TextureFormat::Rgba8,
                  std::string name = {});

    const std::string& Name() const { return mName; }
    /// Null without a depth of its own.
    const std::shared_ptr<Texture>& Depth() const { return mDepth; }

    /// A texture of that kind for a short while. Released ones are used again; unused ones go after some frames.
    static std::shared_ptr<RenderTexture> GetTemporary(int width, int height, int depthBits = 0,
                                                       TextureFormat format = TextureFormat::Rgba8,
                                                       std::string name = {});
    /// Does nothing for a texture that was released already or is no temporary one.
    static void ReleaseTemporary(const std::shared_ptr<RenderTexture>& texture);
    /// Lets the unused ones go; called after each frame.
    static void AgeTemporaries();

private:
    std::string mName;
    int mDepthBits;
    std::shared_ptr<Texture> mDepth;
};

}  // namespace engine
