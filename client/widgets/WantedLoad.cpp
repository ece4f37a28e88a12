/*
 * Loads a template, makes an instance of it and hands that to the caller's function. Both ways of
 * loading share the callback from Instantiating and put their ticket into mTicket, where it
 * replaces the one before.
 */
#include "client/widgets/WantedLoad.h"

#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/object/Template.h"
#include "engine/object/World.h"

namespace client {

void WantedLoad::Load(const std::string& path, const std::string& shownName, Place place) {
    mTicket = LoadTicket(path, Instantiating(shownName, std::move(place)));
}

void WantedLoad::LoadNow(const std::string& path, Place place) {
    mTicket = LoadTicket::Now(path, Instantiating(path, std::move(place)));
}

LoadTicket::Callback WantedLoad::Instantiating(const std::string& shownName, Place place) const {
    // Captures copies and not this, so the callback does not depend on the life of the WantedLoad.
    return [missing = mMissing + shownName, wrong = mWrong + shownName,
            place = std::move(place)](const std::shared_ptr<engine::Asset>& asset) {
        const auto source = std::dynamic_pointer_cast<engine::Template>(asset);
        // The cast gives null for a missing asset as well as for one of another type; the asset
        // itself tells which line to log. The caller's function is not called then.
        if (!source) return engine::LogError(asset ? wrong : missing);
        place(engine::Instantiate(source->Root()));
    };
}

}  // namespace client
