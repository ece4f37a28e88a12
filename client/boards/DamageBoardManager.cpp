/*
 * Turns events from the scripts into floating texts and updates them while they run. Most kinds
 * are shown at once; buff events wait in a queue, from which OnFrame takes at most one for each
 * target at a time. NewBoard gets a node from the pool and starts its DamageBoardLogic, which
 * enters itself in the list that OnLate walks and leaves it when it ends.
 */
#include "client/boards/DamageBoardManager.h"

#include <algorithm>
#include <set>

#include "client/boards/DamageBoardLogic.h"
#include "client/resources/ComplexObjectPool.h"
#include "client/tables/Table.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetToolsEx.h"

namespace client {
namespace {

using BoardShowType = DamageBoardLogic::BoardShowType;

// Holds for events only; texts from LuaDamageShow2 take no place and are not limited.
constexpr int MostNumbers = 256;
constexpr float EventInterval = 0.8f;
constexpr int BuffEvent = 3;

/// How a number looks: a row of the table "CombatText".
struct Style {
    int type;
    int row;
    bool showsDamage = true;
    /// The row for critical hits.
    int criticalRow = row;
};
// Negative, so that they cannot be mistaken for the rows named below. NoRow ends in a log line
// instead of a text; RowIsDamage means that the event's Damage is itself the row.
constexpr int NoRow = -1, RowIsDamage = -2;
constexpr Style Styles[] = {{0, 12, true, 8}, {1, 10, true, 8}, {2, NoRow}, {BuffEvent, RowIsDamage, false},
                            {4, NoRow},       {5, 3},           {6, NoRow}, {7, NoRow},
                            {8, NoRow},       {9, 6, false},    {11, 10},   {12, NoRow},
                            {14, 5},          {29, 7}};

int RowOf(const Style& style, const LuaShowDamageBoardEvent& event) {
    if (style.row == RowIsDamage) return event.Damage;
    return event.DamageType == 1 ? style.criticalRow : style.row;
}

}  // namespace

void DamageBoardManager::LuaDamageShow(const LuaShowDamageBoardEvent& event) {
    if (event.Type == BuffEvent)
        buffEventList.push_back(event);
    else
        LuaOnShowBuffBoardImpl(event);
}

void DamageBoardManager::LuaOnShowBuffBoardImpl(const LuaShowDamageBoardEvent& event) {
    // Beyond the limit an event is dropped without a log line, and one from the queue does not
    // come back.
    if (ActiveCount() >= MostNumbers) return;
    const Style* style = std::ranges::find(Styles, event.Type, &Style::type);
    const bool isKnown = style != std::end(Styles);
    if (!isKnown) engine::LogError("DamageType = " + std::to_string(event.Type));
    const int row = isKnown ? RowOf(*style, event) : NoRow;
    if (row == NoRow || !Table::CombatText.Get(row))
        return engine::LogError("飘字字典空，飘字表id= " + std::to_string(row));
    // With an empty text, the label shows just the prefix that the row may name.
    const std::string text = style->showsDamage ? std::to_string(event.Damage) : "";
    // The callback holds copies of the event and of the place, as it may run after this method has
    // returned.
    NewBoard(&GetNode(), [=, place = mPlaces](DamageBoardLogic& board) {
        board.place = place;
        board.StartAction(event.Postion, row, text, BoardShowType::Fight, false);
    });
}

void DamageBoardManager::LuaDamageShow2(int tId, const std::string& damageNum) {
    NewBoard(&GetNode(),
             [=](DamageBoardLogic& board) { board.StartAction({}, tId, damageNum, BoardShowType::Fight, true); });
}

void DamageBoardManager::NewBoard(engine::Ref<engine::Node> parent,
                                  std::function<void(DamageBoardLogic& board)> start) {
    ComplexObjectPool::NewObject("UI2/DamageBoard.prefab", [=](engine::Ref<engine::Node> node) {
        if (!node) return;
        const auto board = node->Get<DamageBoardLogic>();
        // The parent may have gone while the node was being made ready; the node then goes back
        // unused.
        if (!parent || !board) return ComplexObjectPool::Release(node);
        engine::WidgetToolsEx::SetParentEX(node, parent);
        node->SetActive(true);
        // A pooled node may still have the transform of its last use.
        node->SetLocalScale(glm::vec3(1));
        node->SetLocalPosition(glm::vec3(0));
        node->SetLocalRotation({1, 0, 0, 0});
        start(*board);
    });
}

// The frame.

void DamageBoardManager::OnFrame() {
    timeInterval += engine::Time().delta;
    if (timeInterval <= EventInterval) return;
    ComposeEvent();
    // The excess is kept: 0.85 leaves 0.05. After a frame of 2 seconds 1.2 are left, so the next
    // frame serves the queue again.
    timeInterval -= EventInterval;
}

/// Shows the newest event of each target; the others go on waiting.
void DamageBoardManager::ComposeEvent() {
    std::set<std::uint64_t> served;
    // From the back, so the newest comes first and erasing does not shift the entries still to be
    // visited. Of A1, B1, A2 it shows A2 and B1; A1 waits for the next round.
    for (std::size_t i = buffEventList.size(); i-- > 0;) {
        if (!served.insert(buffEventList[i].TargetObjId).second) continue;
        LuaOnShowBuffBoardImpl(buffEventList[i]);
        buffEventList.erase(buffEventList.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

void DamageBoardManager::OnLate() {
    // Boards that end leave the list.
    for (std::size_t i = damageBoardLogicList.size(); i-- > 0;) damageBoardLogicList[i]->MgrUpdate();
}

void DamageBoardManager::AddLogic(engine::Ref<DamageBoardLogic> board) {
    damageBoardLogicList.push_back(board);
}

void DamageBoardManager::RemoveLogic(engine::Ref<DamageBoardLogic> board) {
    std::erase(damageBoardLogicList, board);
}

}  // namespace client
