#pragma once

#include <functional>
#include <string>

namespace engine {

enum class NetworkKind { None = 0, Carrier = 1, Local = 2 };
enum class Orientation { Unknown, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight };

/// Information about the machine, and requests to it. Tests put their own in place.
struct Device {
    std::string system;
    /// In megabytes.
    int memory = 0;
    int processors = 1;

    // Filled in by whoever opens the graphics device.
    std::string graphicsName;
    std::string graphicsVendor;
    std::string graphicsVersion;
    /// In megabytes, as far as known.
    int graphicsMemory = 0;
    /// 30 for OpenGL ES 3.0.
    int shaderLevel = 30;
    /// In megapixels a second; negative while nobody has measured it.
    int fillRate = -1;

    // Filled in by whoever opens the window. In pixels, and in dots per inch.
    int screenWidth = 0;
    int screenHeight = 0;
    float screenDensity = 96;
    Orientation orientation = Orientation::LandscapeLeft;

    std::function<NetworkKind()> network;
    std::function<std::string()> clipboard;
    std::function<void(const std::string& text)> setClipboard;
    /// Keeps the screen from dimming and sleeping, or lets it again.
    std::function<void(bool awake)> keepAwake;
    /// Called by OpenAddress, which checks the address first.
    std::function<bool(const std::string& address)> open;
};

Device& ThisDevice();
/// The machine that the program runs on.
Device DetectDevice();

/// Shows a web address in the system's browser. Takes http and https only; false, with a log line, for anything else.
bool OpenAddress(const std::string& address);

}  // namespace engine
