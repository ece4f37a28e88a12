#include "client/resources/TextFile.h"

#include "client/resources/LoadTicket.h"
#include "engine/asset/AssetKinds.h"
#include "engine/asset/Content.h"

namespace client {

std::shared_ptr<const engine::TextAsset> ReadText(std::string_view name) {
    // Programs that only work on tables have no bundles.
    if (!MBundleManager::Instace) return engine::Content::Current().Find<engine::TextAsset>(std::string(name));
    std::shared_ptr<const engine::TextAsset> text;
    LoadTicket::Now(name, [&](const std::shared_ptr<engine::Asset>& asset) {
        text = std::dynamic_pointer_cast<engine::TextAsset>(asset);
    });
    return text;
}

}  // namespace client
