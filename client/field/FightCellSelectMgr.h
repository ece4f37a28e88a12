#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "client/core/Singleton.h"
#include "client/resources/LoadTicket.h"
#include "engine/math/Types.h"
#include "engine/object/Ref.h"

namespace engine {
class Material;
class Node;
}  // namespace engine

namespace client {

class BatchedShadowRender;
class FightCellShadow;

/// A place of the grid on which a fight stands. Outside of it, both may be any number.
struct FightCell {
    int row = -1, col = -1;
    bool operator==(const FightCell&) const = default;
};

/// Cells that are shown and hidden together, all in one draw. They stand nowhere by themselves: SceneCellManager puts
/// them on places of the grid.
struct FightCellGroup {
    engine::Ref<engine::Node> RootObject;
    /// None when the material is missing.
    std::vector<engine::Ref<FightCellShadow>> FightCells;
    engine::Ref<BatchedShadowRender> ShadowRender;
    LoadTicket material;
};

/// The grid of a fight. Rows lie along x and columns along z; between the two camps is a gap. All of its numbers come
/// from the scripts, which also know what may stand where.
class FightCellSelectMgr : public Singleton<FightCellSelectMgr> {
public:
    float LTBeginPosX = -1, LTBeginPosZ = 0;
    /// The size of one cell along x and along z.
    float RWidth = 0, CWidth = 0;
    float MiddleCellWidth = 2;
    /// The gap lies before the row CampARowMin. What else the camps are is kept for the scripts only.
    std::int32_t CampARowMax = 5, CampARowMin = 3, CampBRowMax = 2, CampBRowMin = 0, MaxCol = 3;

    /// The cell of a point. In the gap between the camps, and while the cells have no size, the row is -1; beyond the
    /// grid the numbers go on.
    FightCell GetRowCol(glm::vec3 point) const;
    /// The middle of a cell, on the ground.
    glm::vec3 GetCellPostion(int row, int col) const {
        const float gap = row >= CampARowMin ? MiddleCellWidth : 0;
        return {LTBeginPosX + RWidth * (static_cast<float>(row) + 0.5f) + gap, 0,
                LTBeginPosZ + CWidth * (static_cast<float>(col) + 0.5f)};
    }

    /// Makes one group for each material, unless there are groups.
    void CreateCell(const std::vector<std::string>& cellsPath);
    std::vector<FightCellGroup>& Groups() { return mGroups; }
    /// Gives the first group its other look, or with 0 the usual one.
    void ChangeBaseCellMat(int guid);

    /// Units that the player may move in a fight, and units that he may not move before it.
    std::vector<std::uint64_t> InFightCanDragIds, PrepareFightCanotDragIds;
    bool CheckObjCanDrag(std::uint64_t objId) const;
    bool CheckObjCanotDrag(std::uint64_t objId) const;

private:
    float GapStart() const { return LTBeginPosX + RWidth * static_cast<float>(CampARowMin); }
    void FillGroup(const std::shared_ptr<engine::Material>& material);

    std::vector<FightCellGroup> mGroups;
    std::shared_ptr<engine::Material> BaseMat1, BaseMat2;
    LoadTicket mOtherMaterial;
};

}  // namespace client
