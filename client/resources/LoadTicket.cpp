#include "client/resources/LoadTicket.h"

#include <utility>

namespace client {

struct LoadTicket::Load {
    std::string name;
    /// A facade that is gone has given all its loads back.
    engine::Ref<MBundleManager> manager = MBundleManager::Instace;
    bool hasArrived = false;
    bool isWanted = true;

    /// Makes the callback of a load. Only the load's listener holds `arrived`, which may hold the ticket.
    static Callback Listen(const std::shared_ptr<Load>& load, Callback arrived) {
        return [load, arrived = std::move(arrived)](const std::shared_ptr<engine::Asset>& asset) mutable {
            load->hasArrived = true;
            if (!load->isWanted) return load->GiveBack();
            if (const Callback callback = std::exchange(arrived, {})) callback(asset);
        };
    }
    void GiveBack() {
        if (manager) manager->Unload(name);
    }
};

LoadTicket::LoadTicket(std::string_view name, Callback arrived)
    : LoadTicket(std::make_shared<Load>(Load{std::string(name)})) {
    mLoad->manager->LoadAsync(name, Load::Listen(mLoad, std::move(arrived)));
}

LoadTicket LoadTicket::Now(std::string_view name, Callback arrived) {
    LoadTicket ticket(std::make_shared<Load>(Load{std::string(name)}));
    ticket.mLoad->manager->LoadSync(name, Load::Listen(ticket.mLoad, std::move(arrived)));
    return ticket;
}

LoadTicket LoadTicket::Scene(std::string_view name, Callback arrived) {
    LoadTicket ticket(std::make_shared<Load>(Load{std::string(name)}));
    ticket.mLoad->manager->LoadScene(name, false, true, Load::Listen(ticket.mLoad, std::move(arrived)));
    return ticket;
}

LoadTicket& LoadTicket::operator=(LoadTicket&& other) noexcept {
    // The old one goes last: what both hold is not loaded twice.
    LoadTicket old(std::exchange(mLoad, std::exchange(other.mLoad, nullptr)));
    return *this;
}

LoadTicket::~LoadTicket() {
    if (!mLoad) return;
    mLoad->isWanted = false;
    if (mLoad->hasArrived) mLoad->GiveBack();
}

}  // namespace client
