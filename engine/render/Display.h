#pragma once

#include <filesystem>

#include "engine/render/RenderDevice.h"
#include "engine/render/RenderPipeline.h"

namespace engine {

class Loop;
struct Picture;

/// The picture of a running application. It draws and shows in every step of the loop, and must live as long as the
/// loop makes steps.
class Display {
public:
    explicit Display(Loop& loop, const DeviceOptions& options = {});

    RenderDevice& Device() { return mDevice; }
    RenderPipeline& Pipeline() { return mPipeline; }

    /// The picture on the screen, without opacity.
    static Picture LastFrame();
    /// Writes that picture as PNG; false when it can't.
    bool SaveLastFrame(const std::filesystem::path& file) const;

private:
    RenderDevice mDevice;
    RenderPipeline mPipeline;
};

}  // namespace engine
