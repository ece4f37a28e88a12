#pragma once

#include <boost/describe/enum.hpp>
#include <cstdint>
#include <deque>
#include <map>
#include <string>

#include "engine/object/Component.h"

namespace client {

/// Shows short texts on the UI. Those of one group follow each other, as their rows of the table "CombatText" say.
class UIHintBoardManager : public engine::Component {
public:
    static inline engine::Ref<UIHintBoardManager> Instace;

    enum class eRootLayer : std::int32_t { High, Low };

    engine::Ref<engine::Node> HighRoot, LowRoot;

    /// The hint stays for `waitSec` seconds. Below 0, and always where the group never waits, its row decides.
    void PushInfoQuene(int tableId, const std::string& info, int waitSec);
    /// Shows a hint at once, past the queue of its group.
    void ShowInfo(int tableId, const std::string& info, int waitSec, eRootLayer rootLayer);

protected:
    void OnStart() override { Instace = this; }
    void OnFrame() override;

private:
    struct HintParam {
        int TableId;
        std::string Text;
        int WaitSec;
        eRootLayer RootLayer;
    };
    struct HintInfoQueue {
        std::deque<HintParam> Info;
        /// Seconds between two hints, and when the next one may come.
        double CdTime = 0, next = 0;
    };
    /// Waiting hints, by the group of their rows.
    std::map<int, HintInfoQueue> mHintInfoQueues;

    BOOST_DESCRIBE_CLASS(UIHintBoardManager, (Component), (HighRoot, LowRoot), (), ())
};

}  // namespace client
