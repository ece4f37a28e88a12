#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "client/resources/MBundleManager.h"

namespace client {

/// Owns a load of an asset, which is given back when the ticket goes or gets another, also while it is still on its
/// way:
///
///     mPortrait = LoadTicket("Pic/Hero.png", [this](const auto& asset) { Show(asset); });
///
/// The callback may come inside this call, and not any more once the ticket has gone: `this` is safe in it.
class LoadTicket {
public:
    using Callback = MBundleManager::Callback;

    LoadTicket() = default;
    /// Loads in the background.
    explicit LoadTicket(std::string_view name, Callback arrived = {});
    /// Has the asset before it returns.
    static LoadTicket Now(std::string_view name, Callback arrived = {});
    /// The bundle of a scene, in the background.
    static LoadTicket Scene(std::string_view name, Callback arrived = {});
    LoadTicket(LoadTicket&&) noexcept = default;
    LoadTicket& operator=(LoadTicket&& other) noexcept;
    ~LoadTicket();

    /// Holds a load, arrived or not.
    explicit operator bool() const { return mLoad != nullptr; }

private:
    struct Load;
    explicit LoadTicket(std::shared_ptr<Load> load) : mLoad(std::move(load)) {}

    /// Shared with the callback of a load on its way.
    std::shared_ptr<Load> mLoad;
};

}  // namespace client
