/*
 * Runs one of two callbacks depending on whether a permission is held, asking the player first if
 * it is not.
 */
#include "client/platform/UsePermission.h"

#include "engine/platform/Plugin.h"
#include "engine/platform/Preferences.h"

namespace client::AndroidHelper {

engine::Routine usePermission(std::string permission, std::function<void(bool isNew)> granted,
                              std::function<void()> refused) {
    if (engine::Plugin::Current().HasPermission(permission)) {
        granted(false);
        co_return;
    }
    engine::Plugin::Current().RequestPermission(permission);
    // A phone's system holds the application until the player has answered.
    co_await engine::Until([] { return !engine::Plugin::Current().IsAsking(); });
    co_await engine::RealSeconds(1);
    // From now on SDKFunction.ShouldShowRequestPermission counts.
    engine::Preferences& preferences = engine::Preferences::Current();
    // The permission's own name is the key, and a value other than 0 is left alone.
    if (preferences.Int(permission) == 0) preferences.SetInt(permission, 1);
    // The outcome is read from the system again, so a refused request and one closed without an
    // answer both end in refused.
    if (engine::Plugin::Current().HasPermission(permission))
        granted(true);
    else
        refused();
}

}  // namespace client::AndroidHelper
