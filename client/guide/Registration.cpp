/*
 * Makes the guide's components known to the engine and its functions to the scripts, then listens
 * to the windows, so that the manager learns the controls of a window when it is built and forgets
 * them when it goes.
 */
#include "client/guide/Registration.h"

#include "client/guide/GuideDrags.h"
#include "client/guide/GuideNodeManager.h"
#include "client/guide/ImageGuide.h"
#include "client/guide/ScriptFunctions.h"
#include "client/lua/LuaBinder.h"
#include "client/ui/UIRootLua.h"
#include "engine/object/Node.h"

namespace client {

void RegisterGuide(engine::Types& types) {
    types.Add<GuideNode>();
    types.Add<GuideNodeManager>();
    types.Add<ImageGuide>();
    types.Add<GuideDragItem>();
    types.Add<GuidFightCellDragDropItem>();
    types.Add<GuidFubenCellDropItem>();
    types.Add<TowerCellDragDropItem>();
    LuaBinder::Provide(GuideFunctions);

    // Only its address matters, as the key of both listeners.
    static const int listener = 0;
    // The manager is asked for at each event, as there may be none yet.
    UIRootLua::onWindowBuilt.Add(&listener, [](engine::Node& window) {
        if (const auto guide = GuideNodeManager::Instance()) guide->CreateList(window);
    });
    UIRootLua::onWindowGoes.Add(&listener, [](engine::Node& window) {
        if (const auto guide = GuideNodeManager::Instance()) guide->DelList(window);
    });
}

}  // namespace client
