#pragma once

#include <string>
#include <vector>

#include "engine/base/Signal.h"
#include "engine/object/Component.h"
#include "engine/object/Types.h"

namespace client {

/// Hears what the publisher's platform has to say, each time as {"FuncName": "QuitGame", "jsondata": "{…}"}. Stands in
/// the start-up scene.
class PlatformListener : public engine::Component {
public:
    static inline engine::Ref<PlatformListener> Instance;

    /// Throws when the data of a known event is damaged.
    void OnCallResult(const std::string& message);
    static void OnLowMemory();
    static void ExitToLoginAndDoLogin();

    /// The address of this device for push messages; empty until the platform has told it.
    static inline std::string platformPushToken;

    /// The servers that hold updates are known; none when the platform has failed.
    static inline engine::Signal<const std::vector<std::string>&> onUpdateServers;
    /// The player has answered whether he agrees to the terms of use, without which some builds do not start.
    static inline engine::Signal<bool> onAgreement;

    static void DescribeProperties(engine::PropertyList<PlatformListener>& list) {
        list.Hide<&PlatformListener::platformPushToken>();
    }

protected:
    void OnCreate() override;
    /// Looks once a second whether memory runs short.
    void OnFrame() override;
    void OnDestroy() override;

private:
    float interval = 0;

    BOOST_DESCRIBE_CLASS(PlatformListener, (Component), (platformPushToken), (), ())
};

}  // namespace client
