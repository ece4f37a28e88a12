/*
 * Sorts the open head boards from far to near late in the frame and gives each a block of four
 * depths. Boards join through Open and leave through Stop. The manager's list and mPlace in each
 * board refer to one another, and OnLate writes the places anew after sorting.
 */
#include "client/boards/NameBoardDepth.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/boards/FollowConstraint.h"
#include "client/camera/CameraManager.h"
#include "engine/object/Node.h"
#include "engine/widget/Widget.h"

namespace client {

void NameBoardDepth::Open() {
    if (NameBoardDepthMgr::Instance) NameBoardDepthMgr::Instance->Add(*this);
}

void NameBoardDepth::Stop() {
    if (NameBoardDepthMgr::Instance) NameBoardDepthMgr::Instance->Del(*this);
}

void NameBoardDepth::SetLayer(int depth) {
    // The exchange stores the new depth and yields the old one, so a board that keeps its place
    // touches none of its widgets.
    if (std::exchange(mDepth, depth) == depth) return;
    for (const auto* widgets : {&Widgets0, &Widgets1, &Widgets2, &Widgets3}) {
        for (const auto& widget : *widgets)
            if (widget) widget->SetDepth(depth);
        ++depth;
    }
}

bool NameBoardDepthMgr::Has(const NameBoardDepth& board) const {
    // After a removal mPlace may lie beyond the list or at another board's entry, so both are
    // tested.
    return board.mPlace < NameBoardList.size() && NameBoardList[board.mPlace].depth == board;
}

void NameBoardDepthMgr::Add(NameBoardDepth& board) {
    if (Has(board)) return;
    board.mPlace = NameBoardList.size();
    NameBoardList.push_back({board, 0});
}

void NameBoardDepthMgr::Del(NameBoardDepth& board) {
    // Erasing here would shift the places of later boards; the empty entry stays until OnLate
    // removes it.
    if (Has(board)) NameBoardList[board.mPlace].depth = nullptr;
}

void NameBoardDepthMgr::OnLate() {
    const auto cameras = CameraManager::Instance;
    if (NameBoardList.empty() || !cameras || !cameras->HasCurCamera()) return;
    std::erase_if(NameBoardList, [](const Board& board) { return !board.depth; });
    const glm::vec3 eye = cameras->GetCurCameraWorldPosition();
    for (Board& board : NameBoardList) {
        const auto constraint = board.depth->Constraint;
        const engine::Ref<engine::Node> target = constraint ? constraint->target : nullptr;
        // A board without a target counts as infinitely far and gets the lowest depths.
        const glm::vec3 way = target ? target->Position() - eye : glm::vec3(INFINITY);
        board.distance = glm::dot(way, way);
    }
    // Boards at the same distance keep their order, so that they don't flicker.
    std::ranges::stable_sort(NameBoardList, std::ranges::greater(), &Board::distance);
    for (std::size_t place = 0; place < NameBoardList.size(); ++place) {
        NameBoardDepth& board = *NameBoardList[place].depth;
        board.mPlace = place;
        // Place 0 takes depths 0 to 3, place 1 takes 4 to 7.
        board.SetLayer(static_cast<int>(4 * place));
    }
}

}  // namespace client
