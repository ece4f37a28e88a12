#pragma once

#include "client/ui/events/ButtonForwarders.h"
#include "client/ui/events/DragLift.h"
#include "engine/run/Routine.h"

namespace client {

/// Base of those that call FuncName + "Down", + "Up" and + "Move".
class DragForwarder : public engine::Component {
public:
    std::string FuncName;

protected:
    template <class... Arguments>
    void Down(const Arguments&... arguments) {
        mDown.Call(FuncName + "Down", arguments...);
    }
    template <class... Arguments>
    void Up(const Arguments&... arguments) {
        mUp.Call(FuncName + "Up", arguments...);
    }
    template <class... Arguments>
    void Move(const Arguments&... arguments) {
        mMove.Call(FuncName + "Move", arguments...);
    }

private:
    ProxyLuaCall mDown, mUp, mMove;

    BOOST_DESCRIBE_CLASS(DragForwarder, (Component), (FuncName), (), ())
};

/// Down(Index), Up(Index), Move(Index, node x, node y, finger x, finger y) in pixels of the screen
class Ui2LuaDrag : public DragForwarder {
public:
    int Index = 0;

    void ButtonDown();
    void ButtonUp();
    void ButtonMove();

private:
    /// The finger that pressed it.
    int mFingerId = -1;

    BOOST_DESCRIBE_CLASS(Ui2LuaDrag, (DragForwarder), (Index, ButtonDown, ButtonUp, ButtonMove), (), ())
};

/// Drags a list cell, above all others. Down(cell), Up(cell), Move(cell, world x, world y, x, y), the last two in the
/// space of the node's parent
class Ui2LuaDragBindCellIndex : public DragForwarder {
public:
    /// Required: without it the event is only logged.
    engine::Ref<LuaBindIndex> bindIndex;

    void ButtonDown();
    void ButtonUp();
    void ButtonMove();

protected:
    void OnEnable() override { mLift.Lower(); }

private:
    DragLift mLift;

    BOOST_DESCRIBE_CLASS(Ui2LuaDragBindCellIndex, (DragForwarder), (bindIndex, ButtonDown, ButtonUp, ButtonMove), (),
                         ())
};

/// Tells a short tap, a long press and a drag apart. Positions are in the space of the node's parent.
///
///     FuncName(Index)                  a tap of at most 300 milliseconds
///     FuncPressName(Index)             once, after 300 milliseconds without a release
///     FuncDragName(Index, x, y)        while dragging, which lifts the node above all others
///     FuncReleaseName(Index, x, y)     after a drag or a longer press
class Ui2LuaButtonIndexPress : public Ui2LuaButtonIndex {
public:
    std::string FuncPressName;
    std::string FuncDragName;
    std::string FuncReleaseName;
    /// A drag is told in every frame, and not only when the finger moves.
    bool IsNeedUpdate = false;

    void ButtonPress();
    void ButtonRelease();
    void ButtonDrag();
    void ButtonClick() override {}

protected:
    void OnFrame() override;

private:
    engine::Routine WaitForLongPress();
    void CallAt(const std::string& function, glm::vec2 screenPoint) const;

    engine::RoutineHandle mLongPress;
    DragLift mLift;

    BOOST_DESCRIBE_CLASS(Ui2LuaButtonIndexPress, (Ui2LuaButtonIndex),
                         (FuncPressName, FuncDragName, FuncReleaseName, IsNeedUpdate, ButtonPress, ButtonRelease,
                          ButtonDrag),
                         (), ())
};

}  // namespace client
