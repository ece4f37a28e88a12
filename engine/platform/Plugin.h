#pragma once

#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Signal.h"

namespace engine {

class Loop;

/// The parts of the platform's plugin, and how each is called.
enum class PluginCall {
    DoSdk,           ///< the SDK service object: no result, answers come later as messages
    SdkService,      ///< the SDK service class: answers at once
    PlatformHelper,  ///< device and utility functions: answers at once
    Download         ///< the background download of resources: answers at once
};

/// The publisher's plugin for the platform that the application runs on: login, sharing, permissions, device services,
/// and the download of resources in the background.
class Plugin {
public:
    /// The plugin in use: a simulated one without answers until another is set.
    static Plugin& Current();
    static void SetCurrent(std::unique_ptr<Plugin> plugin);
    virtual ~Plugin() = default;

    /// `argument` is one JSON object, a plain text, or empty. Numbers and switches are answered as text: "1048576",
    /// "true". Blocks until the plugin returns.
    virtual std::string Call(PluginCall kind, std::string_view function, std::string_view argument = {}) = 0;

    virtual bool HasPermission(std::string_view permission) = 0;
    /// Has the system ask the player; HasPermission tells the outcome later.
    virtual void RequestPermission(std::string_view permission) = 0;
    /// Whether the player has a question open. On a phone that pauses the application.
    virtual bool IsAsking() const { return false; }
    /// Nobody waits for the answers any more.
    virtual void CloseQuestions() {}
    /// Has the system's gallery look at a file or folder again.
    virtual void ScanMedia(std::string_view path) = 0;

    /// Messages of the plugin, also late answers: one JSON object each, on the main thread.
    Signal<const std::string&> onMessage;

    /// Safe from any thread.
    void Send(std::string message);
    /// Tells the messages that have come.
    virtual void Deliver();
    /// From now on the loop does that for the current plugin, with the input of each frame.
    static void DeliverIn(Loop& loop);

private:
    std::mutex mLock;
    std::vector<std::string> mMessages;
};

}  // namespace engine
