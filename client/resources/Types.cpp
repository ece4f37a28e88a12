#include "client/resources/Types.h"

#include "client/resources/LoadingLogic.h"
#include "client/resources/MBundleManager.h"
#include "client/resources/update/AutoUpdateLogic.h"
#include "client/resources/vessa/Assets.h"
#include "client/resources/vessa/AssetsManifest.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetProgressBar.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

void RegisterResourceTypes(engine::Types& types) {
    types.Add<vessa::AssetData>("Plugins.Vessa.AssetData");
    types.Add<vessa::AssetsManifest>("Plugins.Vessa.AssetsManifest");
    types.Add<vessa::Assets>("Plugins.Vessa.Assets");
    types.Add<MBundleManager>("MBundleManager");
    types.Add<CharacterShowcase>("CharacterShowcase");
    types.Add<LoadingLogic>("LoadingLogic");
    types.Add<AutoUpdateLogic>("AutoUpdateLogic");
}

}  // namespace client
