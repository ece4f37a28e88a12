/*
 * Writes pictures as PNG and JPEG into memory, reads them back through ReadPicture and compares
 * the pixels: exactly for PNG, within a tolerance for JPEG. Damaged bytes must give an empty
 * result and a single log entry.
 */
#include <gtest/gtest.h>

#include "engine/base/Log.h"
#include "engine/render/Picture.h"

using namespace engine;

namespace {

TEST(Pictures, PngKeepsEveryPixelAndTheBottomRowFirst) {
    Picture picture(3, 2, {10, 20, 30, 40});
    picture.At(0, 0) = {255, 0, 0, 255};
    // Blue with an alpha of 0 has to come back as blue, so colors may not be lost where a pixel is
    // transparent.
    picture.At(2, 1) = {0, 0, 255, 0};
    const std::string bytes = WritePng(picture);
    const auto read = ReadPicture(bytes);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->width, 3);
    EXPECT_EQ(read->pixels, picture.pixels);
}

TEST(Pictures, JpegKeepsTheColorsNearly) {
    Picture picture(16, 16, {200, 100, 50});
    for (int x = 0; x < 16; ++x)
        for (int y = 8; y < 16; ++y) picture.At(x, y) = {20, 40, 220};
    const auto read = ReadPicture(WriteJpeg(picture, 95));
    ASSERT_TRUE(read);
    EXPECT_NEAR(read->At(8, 2).r, 200, 6);
    EXPECT_NEAR(read->At(8, 13).b, 220, 6);
}

TEST(Pictures, DamagedFilesGiveOneLineAndNothing) {
    int lines = 0;
    const LogSubscription subscription([&](const LogEntry&) { ++lines; });
    const std::string png = WritePng(Picture(64, 64, {1, 2, 3}));
    const std::string jpeg = WriteJpeg(Picture(64, 64, {1, 2, 3}));
    std::string huge = png;
    // The width is stored with its highest byte first, so 64 becomes 0x7F000040, over two billion
    // pixels.
    huge[16] = 0x7F;  // the width, in the header
    for (const std::string& bytes :
         {png.substr(0, png.size() / 2), jpeg.substr(0, jpeg.size() / 2), huge, std::string("text")}) {
        lines = 0;
        EXPECT_FALSE(ReadPicture(bytes));
        EXPECT_EQ(lines, 1);
    }
}

}  // namespace
