/*
 * Shows chosen places of the fight grid by moving cells that already exist; nothing here creates
 * or destroys one. Each call lays the first cells of a group and switches off the rest, so a
 * shorter list leaves nothing over from a longer one. Visibility has two levels, the node of the
 * single cell and the root of its group with the shadow renderer.
 */
#include "client/field/SceneCellManager.h"

#include "client/field/FightCellSelectMgr.h"
#include "client/field/FightCellShadow.h"
#include "client/render/BatchedShadowRender.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"

namespace client {
namespace {

/// Just above the ground.
constexpr float mSceneCellY = 0.05f;

using Cells = std::vector<engine::Ref<FightCellShadow>>;

// A negative guid turns into a huge index, so at() throws for it as for one past the end.
const Cells& CellsOf(int guid) {
    return FightCellSelectMgr::Instance().Groups().at(static_cast<std::size_t>(guid)).FightCells;
}

void Lay(const engine::Ref<FightCellShadow>& cell, glm::vec3 place) {
    cell->GetNode().SetLocalPosition(place);
    cell->GetNode().SetActive(true);
}

void HideFrom(const Cells& cells, std::size_t first) {
    for (std::size_t i = first; i < cells.size(); ++i) cells[i]->GetNode().SetActive(false);
}

}  // namespace

void SceneCellManager::CreatePash3(int exCellGuid, int guid, const std::vector<int>& rows,
                                   const std::vector<int>& columns, const std::vector<int>& directions) {
    // Lists that do not pair up hide the group; the arrow group stays as it was.
    if (rows.empty() || rows.size() != columns.size()) return RemovePath(guid);
    const Cells& cells = CellsOf(guid);
    const Cells* arrows = exCellGuid == -1 ? nullptr : &CellsOf(exCellGuid);
    // With 3 places and 10 cells, cells 3 to 9 go dark.
    HideFrom(cells, rows.size());
    if (arrows) HideFrom(*arrows, rows.size());
    for (std::size_t i = 0; i < rows.size(); ++i) {
        glm::vec3 place = FightCellSelectMgr::Instance().GetCellPostion(rows[i], columns[i]);
        place.y = mSceneCellY;
        Lay(cells.at(i), place);
        if (!arrows) continue;
        if (i < directions.size()) {
            arrows->at(i)->GetNode().SetLocalRotation(engine::FromEuler({0, static_cast<float>(directions[i]), 0}));
            Lay((*arrows)[i], place);
        } else if (guid != 0) {
            arrows->at(i)->GetNode().SetActive(false);
        }
    }
    ActiveCells(guid, true);
    if (guid != 0 && exCellGuid != -1) ActiveCells(exCellGuid, true);
}

void SceneCellManager::ActiveCells(int guid, bool active) {
    const auto& groups = FightCellSelectMgr::Instance().Groups();
    // Unlike CellsOf, this lets an unknown guid pass without throwing.
    if (guid < 0 || static_cast<std::size_t>(guid) >= groups.size()) return;
    const FightCellGroup& group = groups[static_cast<std::size_t>(guid)];
    if (!group.RootObject) return;
    group.RootObject->SetActive(active);
    group.ShadowRender->GetNode().SetActive(active);
}

}  // namespace client
