/*
 * Reads PNG and JPEG files into pictures of four bytes a pixel and writes pictures as either. Rows
 * lie bottom first in memory and top first in the files, so each path turns them over. ReadPicture
 * picks the reader by the first bytes and turns exceptions into a log line and an empty result,
 * while the writers let theirs through to the caller. Guards release the libraries' state when an
 * exception leaves a function.
 */
#include "engine/render/Picture.h"

// jpeglib.h leans on these two.
#include <cstddef>
#include <cstdio>

#include <jpeglib.h>
#include <png.h>

#include <algorithm>
#include <cmath>
#include <memory>
#include <stdexcept>

#include "engine/base/Log.h"

namespace engine {
namespace {

/// Beyond what any phone can show as one texture.
constexpr unsigned LargestSide = 16384;
// 16384 x 4096 just fits, 16384 x 8192 does not. At four bytes a pixel the limit is 256 MiB.
constexpr std::size_t MostPixels = std::size_t(8192) * 8192;

// The sides are tested before the product, which therefore stays small enough not to overflow.
// Readers call this before they allocate the pixels, as a tiny file can claim a huge size.
void CheckSize(std::size_t width, std::size_t height) {
    if (!width || !height || width > LargestSide || height > LargestSide || width * height > MostPixels)
        throw std::runtime_error("impossible size " + std::to_string(width) + " x " + std::to_string(height));
}

Picture ReadPng(std::string_view bytes) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    const std::unique_ptr<png_image, void (*)(png_image*)> guard(&image, png_image_free);
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size())) throw std::runtime_error(image.message);
    CheckSize(image.width, image.height);
    // Set after the header is read, because that call fills in the file's own format. The library
    // then converts to four channels whatever the file holds.
    image.format = PNG_FORMAT_RGBA;
    Picture picture(int(image.width), int(image.height));
    // A negative stride puts the top row last.
    if (!png_image_finish_read(&image, nullptr, picture.pixels.data(), -png_int_32(PNG_IMAGE_ROW_STRIDE(image)),
                               nullptr))
        throw std::runtime_error(image.message);
    return picture;
}

/// The library reports by long jumps or exits; both become exceptions here.
jpeg_error_mgr ThrowingErrors() {
    // The standard handlers fill the whole table first; the two replaced below are the one for
    // fatal errors and the one that prints.
    jpeg_error_mgr errors;
    jpeg_std_error(&errors);
    errors.error_exit = [](j_common_ptr info) {
        char text[JMSG_LENGTH_MAX];
        info->err->format_message(info, text);
        throw std::runtime_error(text);
    };
    errors.output_message = [](j_common_ptr) {};
    return errors;
}

Picture ReadJpeg(std::string_view bytes) {
    // Declared before the guard, so that it outlives it: info keeps a pointer to this table until
    // it is destroyed.
    jpeg_error_mgr errors = ThrowingErrors();
    jpeg_decompress_struct info{};
    info.err = &errors;
    jpeg_create_decompress(&info);
    const std::unique_ptr<jpeg_decompress_struct, void (*)(j_decompress_ptr)> guard(&info, jpeg_destroy_decompress);
    jpeg_mem_src(&info, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&info, TRUE);
    CheckSize(info.image_width, info.image_height);
    // An extension of libjpeg-turbo that writes four bytes a pixel, with opaque alpha, so rows go
    // straight into the picture.
    info.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&info);
    Picture picture(int(info.output_width), int(info.output_height));
    while (info.output_scanline < info.output_height) {
        // In a picture 3 rows high, scanline 0 goes to row 2 and scanline 2 to row 0.
        auto* row = reinterpret_cast<JSAMPLE*>(&picture.At(0, picture.height - 1 - int(info.output_scanline)));
        jpeg_read_scanlines(&info, &row, 1);
    }
    // Damaged data often brings just a warning, with the missing part filled in. The silenced
    // messages are still counted, and here a single one rejects the picture.
    if (errors.num_warnings) throw std::runtime_error("the file is cut short or damaged");
    jpeg_finish_decompress(&info);
    return picture;
}

}  // namespace

ByteColor::ByteColor(Color color) {
    // Halves go to the even number.
    const auto byte = [](float part) { return std::uint8_t(std::nearbyint(std::clamp(part, 0.0f, 1.0f) * 255)); };
    *this = ByteColor(byte(color.r), byte(color.g), byte(color.b), byte(color.a));
}

// The sides are widened before the multiplication, so the product is not limited to the range of
// int.
Picture::Picture(int width, int height, ByteColor fill)
    : width(width), height(height), pixels(std::size_t(width) * std::size_t(height), fill) {}

// The name serves the log alone and its ending is not looked at. Running out of memory is caught
// here too, like any standard exception.
std::optional<Picture> ReadPicture(std::string_view bytes, const std::string& name) {
    try {
        if (bytes.starts_with("\x89PNG")) return ReadPng(bytes);
        if (bytes.starts_with("\xFF\xD8")) return ReadJpeg(bytes);
        throw std::runtime_error("neither PNG nor JPEG");
    } catch (const std::exception& exception) {
        LogError(name + ": " + exception.what());
        return std::nullopt;
    }
}

std::string WritePng(const Picture& picture) {
    // Without a transparent pixel the file has no opacity.
    const bool isOpaque = std::ranges::all_of(picture.pixels, [](ByteColor pixel) { return pixel.a == 255; });
    // Stays empty for a picture with transparency, whose own pixels are then written directly.
    std::vector<std::uint8_t> colors;
    if (isOpaque)
        for (const ByteColor pixel : picture.pixels) colors.insert(colors.end(), {pixel.r, pixel.g, pixel.b});

    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(picture.width);
    image.height = png_uint_32(picture.height);
    image.format = isOpaque ? PNG_FORMAT_RGB : PNG_FORMAT_RGBA;
    // An upper bound worked out from size and format, which must be set before. The write puts the
    // real length into size, and the string is cut to it.
    std::string bytes(PNG_IMAGE_PNG_SIZE_MAX(image), '\0');
    png_alloc_size_t size = bytes.size();
    const void* pixels = isOpaque ? static_cast<const void*>(colors.data()) : picture.pixels.data();
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, pixels, -png_int_32(PNG_IMAGE_ROW_STRIDE(image)),
                                   nullptr))
        throw std::runtime_error(image.message);
    bytes.resize(size);
    return bytes;
}

std::string WriteJpeg(const Picture& picture, int quality) {
    jpeg_error_mgr errors = ThrowingErrors();
    jpeg_compress_struct info{};
    info.err = &errors;
    jpeg_create_compress(&info);
    unsigned char* buffer = nullptr;
    unsigned long size = 0;
    // The library allocates the output and leaves freeing it to the caller. The buffer is captured
    // by reference because jpeg_mem_dest sets the pointer after the guard is made.
    const auto release = [&buffer](j_compress_ptr compress) {
        jpeg_destroy_compress(compress);
        free(buffer);
    };
    const std::unique_ptr<jpeg_compress_struct, decltype(release)> guard(&info, release);
    jpeg_mem_dest(&info, &buffer, &size);
    info.image_width = JDIMENSION(picture.width);
    info.image_height = JDIMENSION(picture.height);
    info.input_components = 4;
    info.in_color_space = JCS_EXT_RGBA;
    // The defaults depend on the input colour space, so that comes first. They also set a quality,
    // so the wanted one has to follow.
    jpeg_set_defaults(&info);
    jpeg_set_quality(&info, quality, TRUE);
    jpeg_start_compress(&info, TRUE);
    while (info.next_scanline < info.image_height) {
        // The library asks for a mutable row but only reads from it.
        Picture& source = const_cast<Picture&>(picture);
        auto* row = reinterpret_cast<JSAMPLE*>(&source.At(0, picture.height - 1 - int(info.next_scanline)));
        jpeg_write_scanlines(&info, &row, 1);
    }
    jpeg_finish_compress(&info);
    // Buffer and size are final only after the finish call. The string copies the bytes before the
    // guard frees them.
    return std::string(reinterpret_cast<const char*>(buffer), size);
}

}  // namespace engine
