/*
 * Fetches an asset within the call, from the bundles when there is a manager for them and else
 * straight from the content.
 */
#include "client/resources/AssetFile.h"

#include "client/resources/LoadTicket.h"
#include "engine/asset/AssetKinds.h"
#include "engine/asset/Content.h"

namespace client {

std::shared_ptr<engine::Asset> ReadAsset(std::string_view name) {
    // Programs that only work on tables have no bundles.
    if (!MBundleManager::Instace) return engine::Content::Current().Find(name);
    std::shared_ptr<engine::Asset> read;
    // The ticket is a temporary and gives its load back when this statement ends; `read` keeps the
    // asset object itself.
    LoadTicket::Now(name, [&](const std::shared_ptr<engine::Asset>& asset) { read = asset; });
    return read;
}

std::shared_ptr<const engine::TextAsset> ReadText(std::string_view name) {
    // Null also when the asset exists but is of another kind.
    return std::dynamic_pointer_cast<engine::TextAsset>(ReadAsset(name));
}

}  // namespace client
