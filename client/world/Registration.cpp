#include "client/world/Registration.h"

#include "client/boards/FollowConstraint.h"
#include "client/lua/LuaBinder.h"
#include "client/world/BendControllerRadial.h"
#include "client/world/BezierSpline.h"
#include "client/world/Boat.h"
#include "client/world/CollapseInfoEx.h"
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
    types.Add<stCollapseEx>("stCollapseEx");
    types.Add<CollapseInfoEx>("CollapseInfoEx");
    types.Add<TriangleFixEx>("TriangleFixEx");
    types.Add<MeshPanel>("MeshPanel");
    types.Add<WorldMapCellClick>("WorldMapCellClick");
    types.Add<WorldMapInit>("WorldMapInit");
    types.Add<WorldMapSphereControl>("WorldMapSphereControl");
    types.Add<BendControllerRadial>("BendControllerRadial");
    types.Add<MapCamera>("MapCamera");
    types.Add<WordMapLogic>("WordMapLogic");
    types.Add<Boat>("Boat");
    types.Add<SailLogic>("SailLogic");
    types.Add<BezierControlPointMode>("BezierControlPointMode");
    types.Add<BezierSpline>("BezierSpline");
    types.Add<ToolBase>("ToolBase");
    types.Add<RotateTool>("RotateTool");
    types.Add<BezierViewToolHandle>("BezierViewToolHandle");
    types.Add<ToolButton>("ToolButton");
    types.Add<UseHandle>("UseHandle");
    types.Add<RoutePanel>("RoutePanel");
    types.Add<FengcheSpin>("FengcheSpin");
    types.Add<RotateAroundTools>("RotateAroundTools");
    types.Add<PostionFixTargetTool>("PostionFixTargetTool");
    types.Add<MainSceneLookAt>("MainSceneLookAt");
    types.Add<MainSceneModelTalk>("MainSceneModelTalk");
    types.Add<CheckObjIsInCamera>("CheckObjIsInCamera");
    LuaBinder::Provide(WorldMapFunctions);
    ProvideMapBindings();
}

}  // namespace client
