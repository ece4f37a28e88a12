#pragma once

#include <vector>

/// Lays groups of cells (see FightCellSelectMgr) on the grid of a fight, and shows and hides them. What is no group is
/// passed over, unless something is to be laid there.
namespace client::SceneCellManager {

/// Puts the first cells of the group on these places and hides the others. With an `exCellGuid` other than -1, the
/// cells of that group lie on the same places, turned by the directions in degrees. Throws std::out_of_range when there
/// are not enough cells.
void CreatePash3(int exCellGuid, int guid, const std::vector<int>& rows, const std::vector<int>& columns,
                 const std::vector<int>& directions);
void ActiveCells(int guid, bool active);
inline void RemovePath(int guid) {
    ActiveCells(guid, false);
}

}  // namespace client::SceneCellManager
