/*
 * Gathers what SDL and the network interfaces tell about the machine into one Device, and backs
 * its requests with functions. ThisDevice builds the record at its first call and hands out a
 * reference, so a function replaced in it takes effect for later callers. Memory and processor
 * count are read once, while network and clipboard are asked anew at each call.
 */
#include "engine/platform/Device.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>

#include <memory>
#include <string_view>

#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace engine {
namespace {

// A usable link that is no carrier's wins at once; Carrier is returned only when no such link is
// found. With lo, rmnet0 and wlan0 all running, lo is skipped as loopback, rmnet0 sets Carrier,
// and wlan0 returns Local.
NetworkKind FindNetwork() {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return NetworkKind::None;
    // Frees the list on each way out, also on the early return inside the loop.
    const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> owner(first, freeifaddrs);
    auto kind = NetworkKind::None;
    for (const ifaddrs* link = first; link; link = link->ifa_next) {
        // The address comes first because an interface may have none, and its family is read
        // further on.
        const bool usable = link->ifa_addr && (link->ifa_flags & IFF_RUNNING) && !(link->ifa_flags & IFF_LOOPBACK) &&
                            (link->ifa_addr->sa_family == AF_INET || link->ifa_addr->sa_family == AF_INET6);
        if (!usable) continue;
        const std::string_view name = link->ifa_name;
        const bool carrier = name.starts_with("wwan") || name.starts_with("rmnet") || name.starts_with("ppp");
        if (!carrier) return NetworkKind::Local;
        kind = NetworkKind::Carrier;
    }
    return kind;
}

/// Without a window there is no system clipboard; then the text stays in the program.
std::string& OwnClipboard() {
    static std::string text;
    return text;
}

std::string ReadClipboard() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return OwnClipboard();
    // SDL allocates this text, so SDL_free has to release it.
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void WriteClipboard(const std::string& text) {
    // Written even when there is a window, so the text can still be read once video is shut down.
    OwnClipboard() = text;
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
}

}  // namespace

Device& ThisDevice() {
    static Device device = DetectDevice();
    return device;
}

Device DetectDevice() {
    Device device;
    device.system = SDL_GetPlatform();
    device.memory = SDL_GetSystemRAM();
    device.processors = SDL_GetCPUCount();
    device.network = FindNetwork;
    device.clipboard = ReadClipboard;
    device.setClipboard = WriteClipboard;
    device.keepAwake = [](bool awake) { awake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); };
    device.open = [](const std::string& address) { return SDL_OpenURL(address.c_str()) == 0; };
    return device;
}

bool OpenAddress(const std::string& address) {
    const std::string start = Lower(address.substr(0, 8));
    if (!start.starts_with("http://") && !start.starts_with("https://")) {
        LogError("Only web addresses can be opened, not " + address);
        return false;
    }
    return ThisDevice().open(address);
}

}  // namespace engine
