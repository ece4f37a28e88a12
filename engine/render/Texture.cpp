/*
 * Holds textures that reach the driver only when they are first needed. Pixels wait in mPicture
 * until DriverName finds a drawing device, uploads them and brings the sampling up to date;
 * setters just note what has changed. Render textures start without pixels and can be borrowed
 * from a pool, which matches them by size and format, takes them back and drops those that lie
 * idle for long.
 */
#include "engine/render/Texture.h"

#include <GLES3/gl3.h>
// Needs the one above.
#include <GLES2/gl2ext.h>

#include <algorithm>
#include <cstring>

#include "engine/render/RenderDevice.h"

namespace engine {
namespace {

/// A TextureFormat in the driver's terms, and the bytes of a pixel.
struct FormatRow {
    // The sized format in which the driver stores the pixels; the next two describe the numbers
    // that are sent.
    GLint internal;
    GLenum format;
    GLenum type;
    int bytes;
};

// The rows stand in the order of TextureFormat, which is the index. A new format needs its row at
// the same place.
const FormatRow& RowOf(TextureFormat format) {
    static constexpr FormatRow rows[] = {
        {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 4},
        {GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1},
        {GL_RGBA16F, GL_RGBA, GL_HALF_FLOAT, 8},
        {GL_R11F_G11F_B10F, GL_RGB, GL_UNSIGNED_INT_10F_11F_11F_REV, 4},
        {GL_RGBA32F, GL_RGBA, GL_FLOAT, 16},
        {GL_DEPTH_COMPONENT16, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT, 2},
        {GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL, GL_UNSIGNED_INT_24_8, 4},
    };
    return rows[static_cast<int>(format)];
}

/// Uploads a part of the bound texture. Its rows may have any length, not only multiples of four bytes.
void SendPixels(int x, int y, int width, int height, const FormatRow& row, const void* numbers,
                GLenum place = GL_TEXTURE_2D) {
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glTexSubImage2D(place, 0, x, y, width, height, row.format, row.type, numbers);
}

// An entry of the pool. The pool keeps the texture alive while nobody borrows it, and idle frames
// count only then.
struct Temporary {
    std::shared_ptr<RenderTexture> texture;
    bool isUsed;
    int idleFrames;
};

std::vector<Temporary>& Temporaries() {
    static std::vector<Temporary> all;
    return all;
}

}  // namespace

Texture::Texture(Picture picture, bool mipmaps)
    : mMipmaps(mipmaps), mWidth(picture.width), mHeight(picture.height), mPicture(std::move(picture)) {}

// All sides must be as large as the first. Upload sends them in the driver's order: right, left,
// top, bottom, then the two along z, positive first.
Texture::Texture(const std::array<Picture, 6>& sides)
    : mMipmaps(true), mIsCube(true), mWidth(sides[0].width), mHeight(sides[0].height) {
    mPicture = Picture(mWidth, mHeight * 6);
    // Cubes, and only they, count their rows from above.
    auto place = mPicture.pixels.begin();
    for (const Picture& side : sides)
        for (int row = mHeight - 1; row >= 0; --row)
            place = std::copy_n(side.pixels.begin() + std::ptrdiff_t(row) * mWidth, mWidth, place);
}

Texture::Texture(int width, int height, TextureFormat format)
    : mWidth(std::max(width, 1)), mHeight(std::max(height, 1)), mFormat(format) {}

std::size_t Texture::MemorySize() const {
    const std::size_t bytes =
        std::size_t(mWidth) * std::size_t(mHeight) * (mIsCube ? 6 : 1) * std::size_t(RowOf(mFormat).bytes);
    // Each smaller level has a quarter of the pixels of the one before, which adds up to a third
    // more: 262144 bytes become 349525.
    return mMipmaps ? bytes * 4 / 3 : bytes;
}

void Texture::SetFilter(TextureFilter filter) {
    // Only noted here and applied by the next DriverName. An earlier change that still waits must
    // not be forgotten, hence the |=.
    mSamplingChanged |= std::exchange(mFilter, filter) != filter;
}

void Texture::SetWrap(TextureWrap wrap) {
    mWrap = wrap;
}

void Texture::Write(Picture picture) {
    mWidth = picture.width;
    mHeight = picture.height;
    mFormat = TextureFormat::Rgba8;
    mPicture = std::move(picture);
    // The driver's storage has a fixed size and format, so new pixels need a new object, which the
    // next DriverName makes.
    mObject.Release();
}

void Texture::WritePart(int x, int y, int width, int height, const void* numbers) {
    // Also uploads a picture that still waits, so that the part lands on top of it.
    const unsigned name = DriverName();
    if (!name) return;
    RenderDevice::Current().BindForUpload(name);
    SendPixels(x, y, width, height, RowOf(mFormat), numbers);
    if (mMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}

Picture Texture::Read() const {
    Picture picture(mWidth, mHeight, {0, 0, 0, 0});
    if (mIsCube || IsDepth()) return picture;
    // Not uploaded yet, so there is nothing to ask the driver for.
    if (!mPicture.pixels.empty()) return mPicture;
    if (!DriverName()) return picture;
    RenderDevice::Current().BindSource(*this);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    if (mFormat == TextureFormat::Rgba8 || mFormat == TextureFormat::Alpha8) {
        glReadPixels(0, 0, mWidth, mHeight, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
        return picture;
    }
    // Formats with floating point are read as floats and turned into bytes one by one.
    std::vector<glm::vec4> floats(picture.pixels.size());
    glReadPixels(0, 0, mWidth, mHeight, GL_RGBA, GL_FLOAT, floats.data());
    std::transform(floats.begin(), floats.end(), picture.pixels.begin(), [](glm::vec4 pixel) {
        return ByteColor(Color{pixel.x, pixel.y, pixel.z, pixel.w});
    });
    return picture;
}

unsigned Texture::DriverName(std::optional<TextureWrap> wrap) const {
    const RenderDevice* device = RenderDevice::Find();
    if (!device || !device->Draws()) return 0;
    // Upload has to come first, as it asks for the sampling to be set below.
    if (!mObject.IsMade()) Upload();
    const TextureWrap wanted = wrap.value_or(mWrap);
    // A single pixel looks the same however it ends, and many shaders share the plain ones.
    const bool isDot = mWidth == 1 && mHeight == 1;
    if (mSamplingChanged || (mShownWrap != wanted && !isDot) || (mMipmaps && mIsShownSharp != isSharpOnSlopes))
        ApplySampling(wanted);
    return mObject.Name();
}

void Texture::Upload() const {
    const FormatRow& row = RowOf(mFormat);
    // Halves the longer side until nothing is left: 256 by 64 gives 9 levels, from 256 down to 1.
    int levels = 1;
    while (mMipmaps && std::max(mWidth, mHeight) >> levels) ++levels;
    const GLenum target = mIsCube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
    RenderDevice::Current().BindForUpload(mObject.Make(), mIsCube);
    glTexStorage2D(target, levels, GLenum(row.internal), mWidth, mHeight);
    if (mIsCube) {
        const std::size_t side = mPicture.pixels.size() / 6;
        for (GLenum i = 0; i < 6; ++i)
            SendPixels(0, 0, mWidth, mHeight, row, &mPicture.pixels[side * i], GL_TEXTURE_CUBE_MAP_POSITIVE_X + i);
        mPicture.pixels = {};
    } else if (mPicture.pixels.empty()) {
        // In strips: new memory for the whole of a shadow map would hold up the frame.
        constexpr int StripHeight = 16;
        // Bytes of FF make the farthest depth, zeros make transparent black. A depth map 1024 wide
        // with 2 bytes a pixel needs a strip of 32768 bytes, sent 64 times for 1024 rows.
        const std::string strip(std::size_t(mWidth * StripHeight * row.bytes), IsDepth() ? '\xFF' : '\0');
        for (int y = 0; y < mHeight; y += StripHeight)
            SendPixels(0, y, mWidth, std::min(StripHeight, mHeight - y), row, strip.data());
    } else {
        SendPixels(0, 0, mWidth, mHeight, row, mPicture.pixels.data());
        // Empty pixels also tell Read that the picture now has to come from the driver.
        mPicture.pixels = {};
    }
    if (mMipmaps) glGenerateMipmap(target);
    // The one stored channel is red. Shaders see it as alpha, with white as the color.
    if (mFormat == TextureFormat::Alpha8) {
        for (const GLenum channel : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B})
            glTexParameteri(GL_TEXTURE_2D, channel, GL_ONE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
    }
    // A new object has the driver's own sampling, not the one wanted here.
    mSamplingChanged = true;
}

void Texture::ApplySampling(TextureWrap wrap) const {
    RenderDevice::Current().BindForUpload(mObject.Name(), mIsCube);
    const GLenum target = mIsCube ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D;
    // Such textures read as black when they are to be filtered.
    const bool isExact = IsDepth() || mFormat == TextureFormat::Rgba32Float;
    const bool smooth = mFilter != TextureFilter::Point && !isExact;
    GLint smaller = smooth ? GL_LINEAR : GL_NEAREST;
    if (mMipmaps && smooth)
        smaller = mFilter == TextureFilter::Trilinear ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR_MIPMAP_NEAREST;
    // In the order of TextureWrap, which is the index.
    constexpr GLint wraps[] = {GL_REPEAT, GL_CLAMP_TO_EDGE, GL_MIRRORED_REPEAT};
    glTexParameteri(target, GL_TEXTURE_MIN_FILTER, smaller);
    glTexParameteri(target, GL_TEXTURE_MAG_FILTER, smooth ? GL_LINEAR : GL_NEAREST);
    glTexParameteri(target, GL_TEXTURE_WRAP_S, wraps[int(wrap)]);
    glTexParameteri(target, GL_TEXTURE_WRAP_T, wraps[int(wrap)]);
    constexpr float Anisotropy = 8;
    const float most = RenderDevice::Current().MostAnisotropy();
    // Skipped where the device offers no more than 1. Otherwise 8 is the most: a device with 16
    // gets 8, one with 4 gets 4.
    if (mMipmaps && most > 1)
        glTexParameterf(target, GL_TEXTURE_MAX_ANISOTROPY_EXT, isSharpOnSlopes ? std::min(Anisotropy, most) : 1);
    // What is set now is remembered, so that DriverName can skip all this until something differs.
    mSamplingChanged = false;
    mShownWrap = wrap;
    mIsShownSharp = isSharpOnSlopes;
}

RenderTexture::RenderTexture(int width, int height, int depthBits, TextureFormat format, std::string name)
    : Texture(width, height, format), mName(std::move(name)), mDepthBits(depthBits) {
    SetWrap(TextureWrap::Clamp);
    // More than 16 bits bring a stencil along; 0 means no depth texture at all.
    if (depthBits)
        mDepth = std::make_shared<Texture>(width, height,
                                           depthBits > 16 ? TextureFormat::Depth24Stencil8 : TextureFormat::Depth16);
}

std::shared_ptr<RenderTexture> RenderTexture::GetTemporary(int width, int height, int depthBits, TextureFormat format,
                                                           std::string name) {
    // Everything but the name must match. A texture that is lent again still holds what was last
    // drawn into it, so the borrower has to clear or cover it.
    for (Temporary& row : Temporaries()) {
        RenderTexture& texture = *row.texture;
        if (row.isUsed || texture.Width() != width || texture.Height() != height || texture.Format() != format ||
            texture.mDepthBits != depthBits)
            continue;
        row.isUsed = true;
        texture.mName = std::move(name);
        return row.texture;
    }
    auto made = std::make_shared<RenderTexture>(width, height, depthBits, format, std::move(name));
    Temporaries().push_back({made, true, 0});
    return made;
}

void RenderTexture::ReleaseTemporary(const std::shared_ptr<RenderTexture>& texture) {
    for (Temporary& row : Temporaries())
        if (row.texture == texture) {
            // Sampling goes back to the usual, so that the next borrower does not inherit it. A
            // texture that is not from the pool matches no entry and stays as it is.
            row.isUsed = false;
            row.idleFrames = 0;
            texture->SetFilter(TextureFilter::Bilinear);
            texture->SetWrap(TextureWrap::Clamp);
        }
}

void RenderTexture::AgeTemporaries() {
    constexpr int MostIdleFrames = 15;
    // Textures in use are not counted, as the test for them comes first. An idle one goes at the
    // sixteenth call after its release.
    std::erase_if(Temporaries(), [](Temporary& row) { return !row.isUsed && ++row.idleFrames > MostIdleFrames; });
}

}  // namespace engine
