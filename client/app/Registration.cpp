/*
 * Fills two shared registries, one of types and one of asset kinds, by calling a registration
 * function for each part of the engine and of the client. The engine's types come first and the
 * game's after them, with the registry told in between whose types follow. A new part needs its
 * call in the matching group.
 */
#include "client/app/Registration.h"

#include "client/app/RunningGame.h"
#include "client/app/StartupLogic.h"
#include "client/boards/Registration.h"
#include "client/camera/Registration.h"
#include "client/core/Registration.h"
#include "client/field/Registration.h"
#include "client/fight/Registration.h"
#include "client/guide/Registration.h"
#include "client/input/Registration.h"
#include "client/inspector/Registration.h"
#include "client/lists/Registration.h"
#include "client/loading/Registration.h"
#include "client/lua/Registration.h"
#include "client/net/Registration.h"
#include "client/objects/Registration.h"
#include "client/platform/Registration.h"
#include "client/render/Registration.h"
#include "client/resources/Registration.h"
#include "client/scenes/Registration.h"
#include "client/scriptapi/Registration.h"
#include "client/sound/Registration.h"
#include "client/story/Registration.h"
#include "client/summon/Registration.h"
#include "client/tools/Registration.h"
#include "client/tools/checks/Registration.h"
#include "client/tracks/Registration.h"
#include "client/ui/Registration.h"
#include "client/ui/binding/Registration.h"
#include "client/ui/events/Registration.h"
#include "client/update/Registration.h"
#include "client/widgets/Registration.h"
#include "client/world/Registration.h"
#include "engine/animate/AnimateTypes.h"
#include "engine/asset/AssetKinds.h"
#include "engine/asset/Manifest.h"
#include "engine/audio/AudioSource.h"
#include "engine/cinema/CinemaTypes.h"
#include "engine/gui/AnimatorPanel.h"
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
    // The origin is a state of the registry rather than an argument of each call, so it has to be
    // set before the group that it describes.
    types.SetOrigin(TypeOrigin::Engine);
    RegisterAssetTypes(types);
    RegisterAnimateTypes(types);
    RegisterRenderTypes(types);
    RegisterCinemaTypes(types);
    RegisterPhysicsTypes(types);
    RegisterAudioTypes(types);
    RegisterTextTypes(types);
    RegisterWidgetTypes(types);
    RegisterGuiTypes(types);
    // From here on the types count as the game's. An engine call moved below this line would be
    // registered under the wrong origin.
    types.SetOrigin(TypeOrigin::Game);
    RegisterCore(types);
    RegisterResources(types);
    RegisterLua(types);
    RegisterPlatform(types);
    RegisterNet(types);
    RegisterCamera(types);
    RegisterRender(types);
    RegisterScenes(types);
    RegisterUi(types);
    RegisterBindings(types);
    RegisterEvents(types);
    RegisterWidgets(types);
    RegisterLists(types);
    RegisterGuide(types);
    RegisterObjects(types);
    RegisterSound(types);
    RegisterTracks(types);
    RegisterWorldMap(types);
    RegisterField(types);
    RegisterBoards(types);
    RegisterFight(types);
    RegisterStory(types);
    RegisterSummon(types);
    RegisterLoading(types);
    RegisterUpdate(types);
    RegisterInput(types);
    // Takes no registry, unlike its neighbours, because it does not add to this list of types
    // through a parameter.
    RegisterScriptApi();
    RegisterInspector(types);
    RegisterTools(types);
    RegisterChecks(types);
    // Registered under a name other than its class name, because templates refer to the root
    // object as "Game". Renaming the class leaves them working; changing this text does not.
    // StartupLogic is added without a name of its own.
    types.Add<RunningGame>("Game");
    types.Add<StartupLogic>();

    // Asset kinds have their own registry, and only engine parts add to it here. No origin is set
    // for them.
    AssetKinds& kinds = AssetKinds::All();
    RegisterBasicAssets(kinds);
    RegisterAnimateAssets(kinds);
    RegisterRenderAssets(kinds);
    RegisterAudioAssets(kinds);
    RegisterTextAssets(kinds);
}

}  // namespace client
