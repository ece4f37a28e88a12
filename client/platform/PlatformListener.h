#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/object/Component.h"

namespace client {

/// Hears what the publisher's platform has to say, each time as {"FuncName": "QuitGame", "jsondata": "{…}"}. Stands in
/// the start-up scene.
class PlatformListener : public engine::Component {
public:
    static inline engine::Ref<PlatformListener> Instance;

    /// Throws when the data of a known event is damaged.
    void OnCallResult(const std::string& message);

    // The parts of the client above this one that wait for an answer. Each fills in its own at start-up.

    /// Gets the servers that hold updates; none when the platform has failed.
    static inline std::function<void(const std::vector<std::string>& bases)> SetUpdateCDNPath = [](auto&&) {};
    /// Whether the player agrees to the terms of use, without which some builds do not start.
    static inline std::function<void(bool isAgreed)> startup = [](bool) {};

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    BOOST_DESCRIBE_CLASS(PlatformListener, (Component), (), (), ())
};

}  // namespace client
