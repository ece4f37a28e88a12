/*
 * Converts points to rows and columns of the fight's grid and builds the pools of cells that show
 * on it. CreateCell makes a root, a batched renderer and hidden cells for each material, with
 * FillGroup doing the work once a material has come. The cells' colliders copy the grid's sizes
 * when they are made, so these must be set before CreateCell. The two drag checks just search
 * lists of ids.
 */
#include "client/field/FightCellSelectMgr.h"

#include <algorithm>

#include "client/core/Game.h"
#include "client/core/GameLayer.h"
#include "client/field/FightCellShadow.h"
#include "client/render/BatchedShadowRender.h"
#include "engine/base/Log.h"
#include "engine/base/Numbers.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/render/SkinnedMeshRenderer.h"

namespace client {

using engine::Node;
using engine::Ref;

namespace {

constexpr int CellsOfGroup = 40;

/// -1 while there are no cells.
int Count(float distance, float width) {
    return width == 0 ? -1 : engine::ToInt32(distance / width);
}

}  // namespace

FightCell FightCellSelectMgr::GetRowCol(glm::vec3 point) const {
    FightCell cell{-1, Count(point.z - LTBeginPosZ, CWidth)};
    // What lies past the gap is counted from its far side and numbered on from CampARowMin. With
    // an origin of -1, rows 2 wide, CampARowMin 3 and a gap of 2, the gap runs from 5 to 7; x =
    // 9.5 is 2.5 beyond it and gives row 3 + 1 = 4.
    const float beyond = point.x - (GapStart() + MiddleCellWidth);
    if (point.x < GapStart())
        cell.row = Count(point.x - LTBeginPosX, RWidth);
    else if (beyond > 0 && RWidth != 0)
        cell.row = CampARowMin + Count(beyond, RWidth);
    return cell;
}

void FightCellSelectMgr::CreateCell(const std::vector<std::string>& cellsPath) {
    // Groups of a game that was left for the start-up scene are gone with it.
    std::erase_if(mGroups, [](const FightCellGroup& group) { return !group.RootObject; });
    if (!mGroups.empty() || cellsPath.empty()) return;
    const Ref<Node> place = Game::Instance->FightCellRoot;
    for (const std::string& path : cellsPath) {
        FightCellGroup& group = mGroups.emplace_back();
        group.RootObject = engine::NewNode("root" + std::to_string(mGroups.size() - 1), place);
        const Ref<Node> renderer = engine::NewNode("BatchedFightCellShadowRender", place);
        renderer->SetLayer(GAMELAYER::Number(GAMELAYER::FightCell));
        group.ShadowRender = renderer->Add<BatchedFightCellShadowRender>();
        group.material = LoadTicket::Now(path, [&](const std::shared_ptr<engine::Asset>& asset) {
            if (!asset) return engine::LogError("CreateCell resObj is null ; bundle:" + path);
            FillGroup(std::dynamic_pointer_cast<engine::Material>(asset));
        });
    }
    const std::string other = "Material/FightCellWhite3.mat";
    mOtherMaterial = LoadTicket::Now(other, [&](const std::shared_ptr<engine::Asset>& asset) {
        BaseMat2 = std::dynamic_pointer_cast<engine::Material>(asset);
        if (!asset) engine::LogError("RoundFightCreateCell resObj is null ; bundle:" + other);
    });
}

void FightCellSelectMgr::FillGroup(const std::shared_ptr<engine::Material>& material) {
    // Works on the last group, so it has to run before CreateCell adds another.
    FightCellGroup& group = mGroups.back();
    // Only the first group gets colliders and supplies BaseMat1, the look that ChangeBaseCellMat
    // returns to.
    const bool canBeTouched = mGroups.size() == 1;
    if (canBeTouched) BaseMat1 = material;
    group.ShadowRender->GetNode().Get<engine::SkinnedMeshRenderer>()->SetSharedMaterial(material);
    for (int i = 0; i < CellsOfGroup; ++i) {
        const Ref<Node> node = engine::NewNode(std::to_string(i), group.RootObject);
        // Switched off before the cell is added, so that the cell is not enabled while it still
        // lacks its renderer.
        node->SetActive(false);
        node->SetLayer(GAMELAYER::Number(GAMELAYER::FightCell));
        const Ref<FightCellShadow> cell = node->Add<FightCellShadow>();
        cell->batchedFightCellShadowRender = group.ShadowRender;
        group.FightCells.push_back(cell);
        if (!canBeTouched) continue;
        const glm::vec3 size(RWidth, 0.01f, CWidth);
        node->Add<engine::BoxCollider>()->size = size;
        const Ref<Node> wide = engine::NewNode("ColliderEx", node);
        wide->SetLayer(GAMELAYER::Number(GAMELAYER::FightCellEx));
        cell->ColliderEx = wide->Add<engine::BoxCollider>();
        // Half as wide again: a cell of 2 by 2 gets a box of 3 by 3. Its own layer lets a query
        // tell it from the exact box.
        cell->ColliderEx->size = size * glm::vec3(1.5f, 1, 1.5f);
    }
}

void FightCellSelectMgr::ChangeBaseCellMat(int guid) {
    if (mGroups.empty() || !mGroups[0].ShadowRender) return;
    const auto renderer = mGroups[0].ShadowRender->GetNode().Get<engine::SkinnedMeshRenderer>();
    renderer->SetSharedMaterial(guid == 0 ? BaseMat1 : BaseMat2);
}

bool FightCellSelectMgr::CheckObjCanDrag(std::uint64_t objId) const {
    return std::ranges::find(InFightCanDragIds, objId) != InFightCanDragIds.end();
}

bool FightCellSelectMgr::CheckObjCanotDrag(std::uint64_t objId) const {
    return std::ranges::find(PrepareFightCanotDragIds, objId) != PrepareFightCanotDragIds.end();
}

}  // namespace client
