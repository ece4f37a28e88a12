#include "client/field/ScriptFunctions.h"

#include <cmath>
#include <stdexcept>

#include "client/core/TarvoSceneManager.h"
#include "client/field/FightArrowManager.h"
#include "client/field/FightCellSelectMgr.h"
#include "client/field/RoundFightCamera.h"
#include "client/field/SceneCellManager.h"
#include "client/field/VirCamManager.h"
#include "client/lua/HostTable.h"
#include "client/objects/FightPlayer.h"
#include "client/objects/ObjBaseEx.h"
#include "client/objects/ObjManagerEx.h"

namespace client {

namespace {

/// Scripts may have divided by zero: no camera and no cell shall stand nowhere.
void CheckFinite(std::initializer_list<float> numbers) {
    for (const float number : numbers)
        if (!std::isfinite(number)) throw std::invalid_argument("a number is not finite");
}

/// Nobody without a fight action is hit.
void OpenLastHit(std::uint64_t id, float fovFactor) {
    const ObjBaseEx* object = ObjManagerEx::Instance().GetObj(id);
    if (VirCamManager::Instance && object && object->Action())
        VirCamManager::Instance->OpenLastHit(fovFactor, object->Action()->GetTargetPointPositionDefault(0));
}

}  // namespace

const HostTable FightCameraFunction = {
    "CameraFunction",
    OnError::Raise,
    {
        // CameraFunction.OpenLastHit(attacker, factor): nearer to where the last hit falls; the factor is for the field
        // of view
        {"OpenLastHit", [](std::uint64_t attacker, float factor) { OpenLastHit(attacker, factor); }},
        // CameraFunction.CloseLastHit(): the usual view comes back
        {"CloseLastHit",
         [] {
             if (VirCamManager::Instance) VirCamManager::Instance->CloseLastHit();
         }},
    }};

const HostTable FightFieldFunction = {
    "scenefunction",
    OnError::Raise,
    {
        // scenefunction.CreateCellsAndBorder({"Material/Cell.mat"}, {"Model/ArrowHead.prefab",
        // "Model/ArrowPart.prefab"}, rowWidth, columnWidth): a group of cells for each material, once
        {"CreateCellsAndBorder",
         [](std::vector<std::string> cells, std::vector<std::string> arrows, float rowWidth, float columnWidth) {
             CheckFinite({rowWidth, columnWidth});
             FightArrowManager::Instance().CreateArrow(arrows);
             FightCellSelectMgr& grid = FightCellSelectMgr::Instance();
             grid.RWidth = rowWidth;
             grid.CWidth = columnWidth;
             grid.CreateCell(cells);
         }},
        // scenefunction.ModifyCellDynamicParam(x, z, gap, lastRowA, firstRowA, lastRowB, lastColumn): where the grid
        // begins. Its rows lie along x and its columns along z, both from 0, and the gap before firstRowA parts the two
        // sides
        {"ModifyCellDynamicParam",
         [](float x, float z, float gap, int lastRowA, int firstRowA, int lastRowB, int lastColumn) {
             CheckFinite({x, z, gap});
             FightCellSelectMgr& grid = FightCellSelectMgr::Instance();
             grid.LTBeginPosX = x;
             grid.LTBeginPosZ = z;
             grid.MiddleCellWidth = gap;
             grid.CampARowMax = lastRowA;
             grid.CampARowMin = firstRowA;
             grid.CampBRowMax = lastRowB;
             grid.MaxCol = lastColumn + 1;
         }},
        // scenefunction.CreateCells3(group, {row, …}, {column, …}, {degrees, …}, directionGroup): the group shows these
        // cells and no others. On them lies the other group, turned by the degrees; -1 for none
        {"CreateCells3", [](int group, std::vector<int> rows, std::vector<int> columns, std::vector<int> directions,
                            int arrows) { SceneCellManager::CreatePash3(arrows, group, rows, columns, directions); }},
        // scenefunction.ChangeBaseCellMat(1): the other look of the first group; 0 for the usual one
        {"ChangeBaseCellMat", [](int guid) { FightCellSelectMgr::Instance().ChangeBaseCellMat(guid); }},
        // scenefunction.RemoveCells(group)
        {"RemoveCells", [](int group) { SceneCellManager::RemovePath(group); }},
        // scenefunction.ActiveCells(group, shown)
        {"ActiveCells", [](int group, bool shown) { SceneCellManager::ActiveCells(group, shown); }},
        // scenefunction.CancelDragCell(): nothing
        {"CancelDragCell", [] {}},
        // scenefunction.ActiveArrows(arrow, shown)
        {"ActiveArrows", [](int arrow, bool shown) { FightArrowManager::Instance().ActiveArrows(arrow, shown); }},
        // scenefunction.SetArrowPos(arrow, fromRow, fromColumn, toRow, toColumn)
        {"SetArrowPos",
         [](int arrow, int fromRow, int fromColumn, int toRow, int toColumn) {
             const FightCellSelectMgr& grid = FightCellSelectMgr::Instance();
             FightArrowManager::Instance().SetArrowPos(arrow, grid.GetCellPostion(fromRow, fromColumn),
                                                       grid.GetCellPostion(toRow, toColumn));
         }},
        // scenefunction.SetFightState(stage): 0 none, 1 before the fight, 2 the fight
        {"SetFightState",
         [](int stage) { TarvoSceneManager::Instance().SetFightStage(static_cast<eFightStage>(stage)); }},
        // scenefunction.SetFightCanDragObjId({object, …}): only these, while the fight goes on
        {"SetFightCanDragObjId",
         [](std::vector<std::uint64_t> objects) {
             FightCellSelectMgr::Instance().InFightCanDragIds = std::move(objects);
         }},
        // scenefunction.SetPrepareFightCanotDragObjId({object, …}): all but these, before it
        {"SetPrepareFightCanotDragObjId",
         [](std::vector<std::uint64_t> objects) {
             FightCellSelectMgr::Instance().PrepareFightCanotDragIds = std::move(objects);
         }},
        // scenefunction.DoFightCellTween(x, seconds): nothing
        {"DoFightCellTween", [](double, double) {}},

        // scenefunction.OpenFightCamera(): in place of the scene's
        {"OpenFightCamera", [] { RoundFightCamera::Open(); }},
        // scenefunction.CloseFightCamera()
        {"CloseFightCamera", [] { RoundFightCamera::Close(); }},
        // scenefunction.InitCameraParam(auto, targetX, targetY, targetZ, phase, x, y, z, angleX, angleY, angleZ): the
        // fight goes on to a phase: 0 before it, 1 its start, 2 orders, 3 won, 4 ready again, 5 ready at a place of its
        // own. The fight lies around the target, and the place of the camera counts in the phases 3 and 5. Begin with
        // 0, which measures the screen, and go on to 1. With auto 1 the preferences keep the last view
        {"InitCameraParam", Quiet,
         [](int autoCamera, float targetX, float targetY, float targetZ, int phase, float x, float y, float z,
            float angleX, float angleY, float angleZ) {
             CheckFinite({targetX, targetY, targetZ, x, y, z, angleX, angleY, angleZ});
             RoundFightCamera::InitCameraParam(autoCamera == 1, phase, {targetX, targetY, targetZ}, {x, y, z},
                                               {angleX, angleY, angleZ});
         }},
        // scenefunction.InitLastCameraParam(x, y, z, angleX, angleY, angleZ, fieldOfView): the view of the fight glides
        // there
        {"InitLastCameraParam", Quiet,
         [](float x, float y, float z, float angleX, float angleY, float angleZ, int fov) {
             CheckFinite({x, y, z, angleX, angleY, angleZ});
             RoundFightCamera::InitLastCameraParam({x, y, z}, {angleX, angleY, angleZ}, fov);
         }},
        // scenefunction.StartBeforeReadyCam("FightIntro"): the fight gets ready after it; at once without a name
        {"StartBeforeReadyCam", [](std::string name) { VirCamManager::Instance->StartBeforeReadyCam(name); }},
        // scenefunction.SetCameraFollowPosParam(left, right): nothing
        {"SetCameraFollowPosParam", [](int, int) {}},
        // scenefunction.SetFightCameraNoDrag(fixed)
        {"SetFightCameraNoDrag", [](bool fixed) { RoundFightCamera::SetNoDragState(fixed); }},
        // scenefunction.SetFightCameraFixIndex(pose): back to one of its key cameras, 0 the first or 2 the third
        {"SetFightCameraFixIndex", [](int pose) { RoundFightCamera::SetCameraFixPos(pose); }},
    }};

}  // namespace client
