/*
 * Hooks drawing and presenting into two phases of the loop, both skipped while the device isn't
 * visible, and reads the screen back as a picture.
 */
#include "engine/render/Display.h"

#include "engine/base/Files.h"
#include "engine/render/Picture.h"
#include "engine/render/Texture.h"
#include "engine/run/Loop.h"

namespace engine {

Display::Display(Loop& loop, const DeviceOptions& options) : mDevice(options), mPipeline(mDevice) {
    loop.Add(Phase::Render, [this] {
        if (mDevice.IsVisible()) mPipeline.RenderFrame();
    });
    loop.Add(Phase::Present, [this] {
        if (mDevice.IsVisible()) mDevice.Present();
    });
}

Picture Display::LastFrame() {
    Picture picture = RenderDevice::Current().Screen()->Read();
    // Drawing may leave any alpha behind, which a PNG would show as transparency.
    for (ByteColor& pixel : picture.pixels) pixel.a = 255;
    return picture;
}

bool Display::SaveLastFrame(const std::filesystem::path& file) const {
    return WriteFile(file, WritePng(LastFrame()));
}

}  // namespace engine
