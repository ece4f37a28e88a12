/*
 * Renders characters of outline fonts through FreeType on demand and packs them into one square
 * texture of opacities. Find looks a picture up by character, size and style; on a miss Draw
 * renders it into a place that Reserve finds, enlarging or emptying the texture when it is full.
 * Pixels gather in mPixels, and GetTexture sends just the changed rows, so it has to be called
 * after the Finds whose pictures are to be shown. When pictures move, mGeneration rises and uv
 * values handed out before are stale. Advances are cached apart from this, so measuring a text
 * renders nothing.
 */
#include "engine/text/DynamicFont.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_ADVANCES_H
#include FT_OUTLINE_H

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/platform/SystemFonts.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/Texture.h"

namespace engine {
namespace {

constexpr int FirstTextureSize = 512;
constexpr int LargestTextureSize = 2048;
/// Empty pixels around each character, so that filtering mixes it with nothing else.
constexpr int Gap = 1;
/// How much wider bold strokes are, in parts of the font size.
constexpr float BoldGrowth = 1 / 24.0f;

FT_Library Library() {
    // Never shut down, so that fonts destroyed at exit, such as the static one of Font::Default,
    // can still close their faces.
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made)) LogError("The font library does not start.");
        return made;
    }();
    return library;
}

bool IsBold(FontStyle style) {
    return style == FontStyle::Bold || style == FontStyle::BoldAndItalic;
}
bool IsItalic(FontStyle style) {
    return style == FontStyle::Italic || style == FontStyle::BoldAndItalic;
}

}  // namespace

struct DynamicFont::Face {
    explicit Face(const std::string& bytes) {
        // FreeType makes no copy and reads these bytes as long as the face is open. They have to
        // outlive it, which mBytes does because it is declared before mFaces and so destroyed
        // after it.
        if (FT_New_Memory_Face(Library(), reinterpret_cast<const FT_Byte*>(bytes.data()), FT_Long(bytes.size()), 0,
                               &face))
            face = nullptr;
    }
    explicit Face(const SystemFont& file) {
        if (FT_New_Face(Library(), file.path.c_str(), file.index, &face)) face = nullptr;
    }
    ~Face() {
        if (face) FT_Done_Face(face);
    }
    Face(const Face&) = delete;
    Face& operator=(const Face&) = delete;

    FT_Face face = nullptr;
};

DynamicFont::DynamicFont() = default;
DynamicFont::DynamicFont(std::string bytes) : mBytes(std::move(bytes)) {}
DynamicFont::~DynamicFont() = default;

const std::vector<std::unique_ptr<DynamicFont::Face>>& DynamicFont::Faces() {
    if (mOpened) return mFaces;
    // Set before opening, so a font that fails is tried and logged once; later changes to families
    // have no effect.
    mOpened = true;
    if (!mBytes.empty()) mFaces.push_back(std::make_unique<Face>(mBytes));
    for (const std::string& family : families) mFaces.push_back(std::make_unique<Face>(FindSystemFont(family)));
    std::erase_if(mFaces, [](const auto& face) { return !face->face || !FT_IS_SCALABLE(face->face); });
    if (mFaces.empty()) LogError("The font " + AssetName() + " cannot be opened.");
    return mFaces;
}

DynamicFont::Face* DynamicFont::FaceOf(char32_t character) {
    for (const auto& face : Faces())
        if (FT_Get_Char_Index(face->face, character)) return face.get();
    return nullptr;
}

float DynamicFont::ReadAdvance(char32_t character) {
    const Face* found = FaceOf(character);
    FT_Fixed units = 0;
    if (!found || FT_Get_Advance(found->face, FT_Get_Char_Index(found->face, character), FT_LOAD_NO_SCALE, &units))
        return 0;
    return float(units) / float(found->face->units_per_EM);
}

float DynamicFont::Advance(char32_t character, FontStyle style) {
    const std::size_t page = character >> 8;
    if (page >= mAdvances.size()) {
        if (character > 0x10FFFF) return 0;
        mAdvances.resize(page + 1);
    }
    if (!mAdvances[page]) {
        mAdvances[page] = std::make_unique<AdvancePage>();
        // -1 marks an advance that was not read yet. 0 is a kept answer, so a missing character is
        // searched for once.
        mAdvances[page]->fill(-1);
    }
    float& advance = (*mAdvances[page])[character & 255];
    if (advance < 0) advance = ReadAdvance(character);
    // Marks without an advance, and missing characters, stay at 0 when bold; PrintOnce takes 0 as
    // one sign of a missing character.
    return advance > 0 && IsBold(style) ? advance + BoldGrowth : advance;
}

float DynamicFont::Baseline() {
    if (Faces().empty()) return 1;
    // The middle of what the letters may fill comes to the middle of the line.
    const FT_Face face = mFaces.front()->face;
    // The descender is negative: 800 and -200 with 1000 units per em give 0.5 + 0.3 = 0.8, so the
    // letters span 0 to 1 of the line.
    return 0.5f + float(face->ascender + face->descender) * 0.5f / float(face->units_per_EM);
}

const Glyph* DynamicFont::Find(char32_t character, int size, FontStyle style) {
    const std::uint64_t key =
        std::uint64_t(character) << 32 | std::uint64_t(std::uint16_t(size)) << 8 | std::uint64_t(style);
    auto known = mGlyphs.find(key);
    if (known == mGlyphs.end()) {
        // Drawing may begin the texture anew and forget all others.
        const Glyph glyph = Draw(character, size, style);
        known = mGlyphs.emplace(key, glyph).first;
    }
    // Blanks and failures are kept without a width and give null. The pointer survives further
    // insertions, but not a Find that empties the map.
    return known->second.place.width > 0 ? &known->second : nullptr;
}

Glyph DynamicFont::Draw(char32_t character, int size, FontStyle style) {
    Glyph glyph;
    const Face* found = FaceOf(character);
    if (!found || size <= 0 || size > LargestTextureSize) return glyph;
    const FT_Face face = found->face;
    FT_Set_Pixel_Sizes(face, 0, FT_UInt(size));
    if (FT_Load_Char(face, character, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return glyph;
    // Outline lengths are in 1/64 pixel: at size 48 strokes grow by 128, or 2 pixels, as much as
    // Advance adds.
    if (IsBold(style)) FT_Outline_Embolden(&face->glyph->outline, FT_Pos(float(size) * BoldGrowth * 64));
    if (IsItalic(style)) {
        // In 16.16 fixed point: x moves right by 0x3500 / 0x10000, about 0.21, of the height above
        // the base line.
        FT_Matrix slant{0x10000, 0x3500, 0, 0x10000};
        FT_Outline_Transform(&face->glyph->outline, &slant);
    }
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL)) return glyph;

    const FT_Bitmap& bitmap = face->glyph->bitmap;
    const int width = int(bitmap.width), height = int(bitmap.rows);
    // Must come before Reserve, whose loop would not end for a picture larger than the largest
    // texture.
    if (width == 0 || height == 0 || width + 2 * Gap > LargestTextureSize || height + 2 * Gap > LargestTextureSize)
        return glyph;
    const glm::ivec2 at = Reserve(width, height);
    for (int row = 0; row < height; ++row)
        for (int column = 0; column < width; ++column)
            mPixels[std::size_t((at.y + height - 1 - row) * mSide + at.x + column)] =
                bitmap.buffer[row * bitmap.pitch + column];
    mNewRows = {std::min(mNewRows.x, at.y), std::max(mNewRows.y, at.y + height)};

    glyph.place = {float(face->glyph->bitmap_left), float(face->glyph->bitmap_top - height), float(width),
                   float(height)};
    const float side = float(mSide);
    glyph.uv = {float(at.x) / side, float(at.y) / side, float(width) / side, float(height) / side};
    return glyph;
}

void DynamicFont::Start() {
    if (mSide != 0) return;
    Resize(FirstTextureSize);
    mPen = {Gap, Gap};
}

glm::ivec2 DynamicFont::Reserve(int width, int height) {
    Start();
    for (;;) {
        if (mPen.x + width + Gap > mSide) {
            mPen = {Gap, mPen.y + mRowHeight};
            mRowHeight = 0;
        }
        if (mPen.x + width + Gap <= mSide && mPen.y + height + Gap <= mSide) break;
        ++mGeneration;
        if (mSide < LargestTextureSize) {
            Resize(mSide * 2);
        } else {
            // Cleared first, so that Resize has nothing to copy or rescale and just makes blank
            // pixels.
            mPixels.clear();
            mGlyphs.clear();
            Resize(mSide);
            mPen = {Gap, Gap};
            mRowHeight = 0;
        }
    }
    const glm::ivec2 at = mPen;
    mPen.x += width + Gap;
    mRowHeight = std::max(mRowHeight, height + Gap);
    return at;
}

void DynamicFont::Resize(int side) {
    std::vector<std::uint8_t> pixels(std::size_t(side * side));
    if (!mPixels.empty())
        for (int row = 0; row < mSide; ++row)
            std::copy_n(&mPixels[std::size_t(row * mSide)], mSide, &pixels[std::size_t(row * side)]);
    // Pictures keep their pixels, so from 512 to 1024 a uv of 0.5 becomes 0.25.
    const float shrunk = float(mSide) / float(side);
    for (auto& [key, glyph] : mGlyphs)
        glyph.uv = {glyph.uv.x * shrunk, glyph.uv.y * shrunk, glyph.uv.width * shrunk, glyph.uv.height * shrunk};
    mPixels = std::move(pixels);
    mSide = side;
    mTexture = nullptr;
}

std::shared_ptr<Texture> DynamicFont::GetTexture() {
    Start();
    const RenderDevice* device = RenderDevice::Find();
    // Growth and a change of device both need a new texture, which is filled from all of mPixels.
    if (!mTexture || (device && device->Id() != mDevice)) {
        mTexture = std::make_shared<Texture>(mSide, mSide, TextureFormat::Alpha8);
        mTexture->SetWrap(TextureWrap::Clamp);
        mDevice = device ? device->Id() : 0;
        mNewRows = {0, mSide};
    }
    if (mNewRows.x < mNewRows.y)
        mTexture->WritePart(0, mNewRows.x, mSide, mNewRows.y - mNewRows.x, &mPixels[std::size_t(mNewRows.x * mSide)]);
    // An empty range turned round, so that the min and max in Draw take the next picture's rows as
    // they are.
    mNewRows = {mSide, 0};
    return mTexture;
}

}  // namespace engine
