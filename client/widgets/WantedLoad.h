#pragma once

#include <functional>
#include <string>

#include "client/resources/LoadTicket.h"
#include "engine/object/Ref.h"

namespace engine {
class Node;
}

namespace client {

/// The template that a component shows an instance of, and only the newest that it asked for: an older one that is
/// still on its way never comes, and each load is given back.
class WantedLoad {
public:
    using Place = std::function<void(engine::Ref<engine::Node>)>;

    /// `missing` begins the log line about a missing asset, `wrong` the one about an asset that is no template.
    WantedLoad(std::string missing, std::string wrong) : mMissing(std::move(missing)), mWrong(std::move(wrong)) {}

    /// Loads in the background. Log lines name the asset by `shownName`.
    void Load(const std::string& path, const std::string& shownName, Place place);
    /// Loads inside the call: the instance is there when it returns.
    void LoadNow(const std::string& path, Place place);
    void Drop() { mTicket = {}; }

private:
    LoadTicket::Callback Instantiating(const std::string& shownName, Place place) const;

    std::string mMissing, mWrong;
    LoadTicket mTicket;
};

}  // namespace client
