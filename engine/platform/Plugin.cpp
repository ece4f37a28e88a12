/*
 * Holds the plugin in use and brings its messages from any thread to the listeners: Send queues
 * them, and Deliver, which the loop calls in the input phase, tells them.
 */
#include "engine/platform/Plugin.h"

#include <utility>

#include "engine/platform/SimulatedPlugin.h"
#include "engine/run/Loop.h"

namespace engine {
namespace {

std::unique_ptr<Plugin>& Holder() {
    static std::unique_ptr<Plugin> plugin = std::make_unique<SimulatedPlugin>();
    return plugin;
}

}  // namespace

Plugin& Plugin::Current() {
    return *Holder();
}
void Plugin::SetCurrent(std::unique_ptr<Plugin> plugin) {
    Holder() = std::move(plugin);
}

void Plugin::DeliverIn(Loop& loop) {
    // Looks the plugin up in each frame, so one set later is served too.
    loop.Add(Phase::Input, [] { Current().Deliver(); });
}

void Plugin::Send(std::string message) {
    const std::scoped_lock lock(mLock);
    mMessages.push_back(std::move(message));
}

void Plugin::Deliver() {
    // Emptied under the lock but told outside it, so a listener may call Send without a deadlock;
    // that message waits for the next Deliver.
    std::vector<std::string> messages;
    {
        const std::scoped_lock lock(mLock);
        messages.swap(mMessages);
    }
    for (const std::string& message : messages) onMessage(message);
}

}  // namespace engine
