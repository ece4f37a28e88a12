/*
 * Paces short hints so that those of one group come one after another. PushInfoQuene shows a hint
 * at once or appends it to its group's queue; OnFrame releases at most one per group and frame,
 * and ShowInfo turns it into a board.
 */
#include "client/boards/UIHintBoardManager.h"

#include "client/boards/DamageBoardLogic.h"
#include "client/boards/DamageBoardManager.h"
#include "client/tables/Table.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"

namespace client {

void UIHintBoardManager::PushInfoQuene(int tableId, const std::string& info, int waitSec) {
    const auto row = Table::CombatText.Get(tableId);
    if (!row) return;
    const auto layer = static_cast<eRootLayer>(row->TextLayer);
    if (row->QueueLimit == -1 && row->IntervalTime == 0) return ShowInfo(tableId, info, -1, layer);
    // The first row of a group sets its pace.
    HintInfoQueue& queue =
        mHintInfoQueues.try_emplace(row->Group, HintInfoQueue{{}, row->IntervalTime / 1000.0, 0}).first->second;
    // A full queue drops the newcomer, not the oldest: with a limit of 3, a fourth waiting hint is
    // lost.
    if (row->QueueLimit != -1 && static_cast<int>(queue.Info.size()) >= row->QueueLimit) return;
    queue.Info.push_back({tableId, info, waitSec, layer});
}

void UIHintBoardManager::OnFrame() {
    // Not the server's clock, which may be set back.
    const double now = engine::Time().Real();
    for (auto& [group, queue] : mHintInfoQueues) {
        if (queue.Info.empty() || now < queue.next) continue;
        const HintParam hint = std::move(queue.Info.front());
        queue.Info.pop_front();
        // Counts from the actual showing, so a late frame causes no burst: shown at 10.3 with a
        // pace of 2, the next waits until 12.3.
        queue.next = now + queue.CdTime;
        ShowInfo(hint.TableId, hint.Text, hint.WaitSec, hint.RootLayer);
    }
}

void UIHintBoardManager::ShowInfo(int tableId, const std::string& info, int waitSec, eRootLayer rootLayer) {
    DamageBoardManager::NewBoard(rootLayer == eRootLayer::Low ? LowRoot : HighRoot, [=](DamageBoardLogic& board) {
        board.StartAction({}, tableId, info, DamageBoardLogic::BoardShowType::UI, false);
        if (waitSec >= 0) board.StayTime = waitSec * 1000;
    });
}

}  // namespace client
