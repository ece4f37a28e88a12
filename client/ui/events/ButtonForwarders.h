#pragma once

#include <optional>

#include "client/ui/events/Ui2Lua.h"

namespace client {

// Components that pass clicks on to scripts. Each class has its own way to call its function.

/// FuncName()
class Ui2LuaButton : public Ui2Lua {
public:
    void ButtonClick() { Call(); }

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaButton, (Ui2Lua), (ButtonClick), (), ())
};

/// FuncName(Index)
class Ui2LuaButtonIndex : public Ui2Lua {
public:
    int Index = 0;

    virtual void ButtonClick() { CallByName(Index); }
    void SetIndex(int index) { Index = index; }

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaButtonIndex, (Ui2Lua), (Index, ButtonClick, SetIndex), (), ())
};

/// FuncName(Index, Exdata)
class Ui2LuaButtonIndexInt : public Ui2LuaButtonIndex {
public:
    int Exdata = 0;

    void ButtonClick() override { CallByName(Index, Exdata); }

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaButtonIndexInt, (Ui2LuaButtonIndex), (Exdata), (), ())
};

/// FuncName(Index, Exdata)
class Ui2LuaButtonIndexString : public Ui2LuaButtonIndex {
public:
    std::string Exdata;

    void ButtonClick() override { CallByName(Index, Exdata); }

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaButtonIndexString, (Ui2LuaButtonIndex), (Exdata), (), ())
};

/// FuncName(Index, x, y), with where the node stood at the first click, half the centre of its collider added
class Ui2LuaButtonIndexPos : public Ui2LuaButtonIndex {
public:
    void ButtonClick() override;

private:
    std::optional<glm::vec3> mPosition;

    BOOST_DESCRIBE_CLASS(Ui2LuaButtonIndexPos, (Ui2LuaButtonIndex), (), (), ())
};

/// FuncName(cell), or FuncName(cell, Index2) when that is not -1
class Ui2LuaButtonBindCellIndex : public Ui2Lua {
public:
    engine::Ref<LuaBindIndex> bindIndex;
    int Index2 = -1;

    void ButtonClick();

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaButtonBindCellIndex, (Ui2Lua), (bindIndex, Index2, ButtonClick), (), ())
};

/// FuncName(cell), for the cell that the node stands in
class Ui2LuaButtonCellIndex : public Ui2Lua {
public:
    void ButtonClick();

private:
    engine::Ref<LuaBindIndex> mIndex;

    BOOST_DESCRIBE_CLASS(Ui2LuaButtonCellIndex, (Ui2Lua), (ButtonClick), (), ())
};

/// FuncName(Index, x, y, z), with the touch in the space of `target`
class Ui2LuaButtonPos : public Ui2Lua {
public:
    int Index = 0;
    engine::Ref<engine::Node> target;

    void ButtonClick();

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaButtonPos, (Ui2Lua), (Index, target, ButtonClick), (), ())
};

/// FuncName(x, y, z), with the node in the space of TargetTrans
class Ui2LuaButtonLocalPos : public Ui2Lua {
public:
    engine::Ref<engine::Node> TargetTrans;

    void ButtonClick();

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaButtonLocalPos, (Ui2Lua), (TargetTrans, ButtonClick), (), ())
};

/// FuncName(x, y, z), with the way from the world's (0, 0, 1) to TargetTrans, in its space
class Ui2LuaButtonLocalPosToZero : public Ui2Lua {
public:
    engine::Ref<engine::Node> TargetTrans;

    void ButtonClick();

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaButtonLocalPosToZero, (Ui2Lua), (TargetTrans, ButtonClick), (), ())
};

/// FuncName(x, y, z), with the node in the world
class Ui2LuaButtonWorldPos : public Ui2Lua {
public:
    void ButtonClick();

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaButtonWorldPos, (Ui2Lua), (ButtonClick), (), ())
};

/// FuncName(Index, left, top, right, bottom), with the widget in the world
class Ui2LuaButtonWidgetWorldRect : public Ui2Lua {
public:
    int Index = -1;

    void ButtonClick();

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaButtonWidgetWorldRect, (Ui2Lua), (Index, ButtonClick), (), ())
};

/// FuncName([cell,] Index, left, top, right, bottom), with the widget on the screen. The cell is left out when there is
/// none.
class Ui2LuaButtonWidgetLocalRect : public Ui2Lua {
public:
    engine::Ref<LuaBindIndex> bindIndex;
    int Index = -1;
    /// Tells the place at which a warp above shows the widget.
    bool isNeedBlend = false;

    void ButtonClick();

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaButtonWidgetLocalRect, (Ui2Lua), (bindIndex, Index, isNeedBlend, ButtonClick), (), ())
};

}  // namespace client
