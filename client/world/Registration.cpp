/*
 * Makes the parts of the world map known to the rest of the program in a single call.
 * RegisterWorldMap first adds the types to the registry it is given, then hands the script
 * functions to LuaBinder and has the map bindings provided. Only the types depend on the argument.
 */
#include "client/world/Registration.h"

#include "client/boards/FollowConstraint.h"
#include "client/lua/LuaBinder.h"
#include "client/world/BendControllerRadial.h"
#include "client/world/BezierSpline.h"
#include "client/world/Boat.h"
#include "client/world/CollapseInfoEx.h"
#include "client/world/MapBindings.h"
#include "client/world/MapCamera.h"
#include "client/world/MeshPanel.h"
#include "client/world/RoutePanel.h"
#include "client/world/SailLogic.h"
#include "client/world/SceneBehaviours.h"
#include "client/world/ScriptFunctions.h"
#include "client/world/TrackTools.h"
#include "client/world/TriangleFixEx.h"
#include "client/world/WordMapLogic.h"
#include "client/world/WorldMapCellClick.h"
#include "client/world/WorldMapInit.h"
#include "client/world/WorldMapSphereControl.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace client {

void RegisterWorldMap(engine::Types& types) {
    // The record of a single mesh is added besides the asset, whose fpx is a list of such records.
    types.Add<stCollapseEx>();
    types.Add<CollapseInfoEx>();
    types.Add<TriangleFixEx>();
    types.Add<MeshPanel>();
    types.Add<WorldMapCellClick>();
    types.Add<WorldMapInit>();
    types.Add<WorldMapSphereControl>();
    types.Add<BendControllerRadial>();
    types.Add<MapCamera>();
    types.Add<WordMapLogic>();
    // The description of Boat names its public fields only, so its line and last placement do not
    // appear there.
    types.Add<Boat>();
    types.Add<SailLogic>();
    types.Add<BezierControlPointMode>();
    types.Add<BezierSpline>();
    types.Add<ToolBase>();
    types.Add<RotateTool>();
    types.Add<BezierViewToolHandle>();
    types.Add<ToolButton>();
    types.Add<UseHandle>();
    types.Add<RoutePanel>();
    types.Add<FengcheSpin>();
    types.Add<RotateAroundTools>();
    types.Add<PostionFixTargetTool>();
    types.Add<MainSceneLookAt>();
    types.Add<MainSceneModelTalk>();
    types.Add<CheckObjIsInCamera>();
    // Functions and bindings are no types and go to places of their own, so the registry does not
    // list them.
    LuaBinder::Provide(WorldMapFunctions);
    ProvideMapBindings();
}

}  // namespace client
