#include "client/app/Registration.h"

#include "client/app/RunningGame.h"
#include "client/app/StartupLogic.h"
#include "client/camera/CameraTypes.h"
#include "client/core/CoreTypes.h"
#include "client/core/GameLayer.h"
#include "client/loading/LoadingTypes.h"
#include "client/lua/LuaTypes.h"
#include "client/net/NetTypes.h"
#include "client/platform/PlatformListener.h"
#include "client/render/PictureTypes.h"
#include "client/resources/Types.h"
#include "client/scenes/SceneTypes.h"
#include "client/ui/UiTypes.h"
#include "client/update/UpdateTypes.h"
#include "engine/animate/AnimateTypes.h"
#include "engine/asset/AssetKinds.h"
#include "engine/asset/Manifest.h"
#include "engine/audio/AudioSource.h"
#include "engine/cinema/CinemaTypes.h"
#include "engine/object/Types.h"
#include "engine/physics/Collider.h"
#include "engine/render/RenderTypes.h"
#include "engine/text/Font.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetProgressBar.h"
#include "engine/widget/WidgetTweener.h"
#include "engine/widget/WidgetTypes.h"

namespace client {

void RegisterEverything() {
    using namespace engine;
    Types& types = Types::All();
    types.SetOrigin(TypeOrigin::Engine);
    RegisterAssetTypes(types);
    RegisterAnimateTypes(types);
    RegisterRenderTypes(types);
    RegisterCinemaTypes(types);
    RegisterPhysicsTypes(types);
    RegisterAudioTypes(types);
    RegisterTextTypes(types);
    RegisterWidgetTypes(types);
    types.SetOrigin(TypeOrigin::Game);
    GAMELAYER::Register();
    RegisterCoreTypes(types);
    RegisterCameraTypes(types);
    RegisterPictureTypes(types);
    RegisterResourceTypes(types);
    RegisterNetTypes(types);
    RegisterLuaTypes(types);
    RegisterSceneTypes(types);
    RegisterUiTypes(types);
    RegisterLoadingTypes(types);
    RegisterUpdateTypes(types);
    types.Add<PlatformListener>("PlatformListener");
    types.Add<RunningGame>("Game");
    types.Add<StartupLogic>("StartupLogic");

    AssetKinds& kinds = AssetKinds::All();
    RegisterBasicAssets(kinds);
    RegisterAnimateAssets(kinds);
    RegisterRenderAssets(kinds);
    RegisterAudioAssets(kinds);
    RegisterTextAssets(kinds);
}

}  // namespace client
