#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class WidgetCamera;
}

namespace client {

class DamageBoardLogic;

/// A number of a fight, as scripts ask for it.
struct LuaShowDamageBoardEvent {
    glm::vec3 Postion{0};
    std::uint64_t TargetObjId = 0;
    /// Says how it looks. Those of type 3 wait, one for each target at a time; their damage is the row of the table.
    int Type = 0;
    int Damage = 0;
    int DamageType = 0;
};

/// Lets the numbers of fights rise over their targets.
class DamageBoardManager : public engine::Component {
public:
    static constexpr engine::LatePlace LateOrder = engine::LatePlace::Numbers;
    static inline engine::Ref<DamageBoardManager> Instace;

    engine::Ref<engine::WidgetCamera> UiCamera;

    /// Shows a number over its target; beyond 256 of them it is dropped.
    void LuaDamageShow(const LuaShowDamageBoardEvent& event);
    /// A text of its own, at the place of this node.
    void LuaDamageShow2(int tId, const std::string& damageNum);

    // Told by the boards.
    void AddLogic(engine::Ref<DamageBoardLogic> board);
    void RemoveLogic(engine::Ref<DamageBoardLogic> board);

    /// Takes a board from the pool, puts it below `parent` and calls `start`; does nothing when either is missing.
    static void NewBoard(engine::Ref<engine::Node> parent, std::function<void(DamageBoardLogic& board)> start);

protected:
    void OnStart() override { Instace = this; }
    void OnFrame() override;
    void OnLate() override;

private:
    void LuaOnShowBuffBoardImpl(const LuaShowDamageBoardEvent& event);
    void ComposeEvent();
    int ActiveCount() const { return static_cast<int>(mPlaces.use_count()) - 1; }

    std::vector<engine::Ref<DamageBoardLogic>> damageBoardLogicList;
    /// The oldest first.
    std::vector<LuaShowDamageBoardEvent> buffEventList;
    float timeInterval = 0;
    /// Each counted number holds it for as long as it lives, or is on its way.
    std::shared_ptr<const int> mPlaces = std::make_shared<const int>(0);

    BOOST_DESCRIBE_CLASS(DamageBoardManager, (Component), (UiCamera), (), ())
};

}  // namespace client
