#include "client/resources/Registration.h"

#include "client/resources/MBundleManager.h"
#include "client/resources/vessa/Assets.h"
#include "client/resources/vessa/AssetsManifest.h"
#include "engine/object/Types.h"

namespace client {

void RegisterResources(engine::Types& types) {
    types.Add<vessa::AssetData>("Plugins.Vessa.AssetData");
    types.Add<vessa::AssetsManifest>("Plugins.Vessa.AssetsManifest");
    types.Add<vessa::Assets>("Plugins.Vessa.Assets");
    types.Add<MBundleManager>();
}

}  // namespace client
