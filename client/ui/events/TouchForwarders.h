/*
 * Forwards presses, releases, drags out and changes of value to scripts. The touch classes offer
 * one method without an argument and one with an index, and the event that is bound to a method
 * decides which is used. Both call the same FuncName through the base, while the two value classes
 * hold their own function name and call.
 */
#pragma once

#include "client/ui/events/Ui2Lua.h"

namespace client {

// Touches. Each event can be told with or without an index.

/// FuncName() or FuncName(Index)
class Ui2LuaPress : public Ui2Lua {
public:
    int Index = 0;

    void OnPressEvent() { Call(); }
    // With an Index of 3 this calls FuncName(3), where OnPressEvent calls FuncName().
    void OnPressEventIndex() { Call(Index); }

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaPress, (Ui2Lua), (Index, OnPressEvent, OnPressEventIndex), (), ())
};

class Ui2LuaRelease : public Ui2Lua {
public:
    int Index = 0;

    void OnReleaseEvent() { Call(); }
    void OnReleaseEventIndex() { Call(Index); }

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaRelease, (Ui2Lua), (Index, OnReleaseEvent, OnReleaseEventIndex), (), ())
};

class Ui2LuaDragOut : public Ui2Lua {
public:
    int Index = 0;

    void OnDragOutEvent() { Call(); }
    void OnDragOutEventIndex() { Call(Index); }

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaDragOut, (Ui2Lua), (Index, OnDragOutEvent, OnDragOutEventIndex), (), ())
};

/// FuncName() or FuncName(cell)
class Ui2LuaBindCellPress : public Ui2Lua {
public:
    // May be left empty: OnPressEventIndex then passes -1.
    engine::Ref<LuaBindIndex> bindIndex;

    void OnPressEvent() { Call(); }
    void OnPressEventIndex() { Call(CellIndexOf(bindIndex)); }

private:
    BOOST_DESCRIBE_CLASS(Ui2LuaBindCellPress, (Ui2Lua), (bindIndex, OnPressEvent, OnPressEventIndex), (), ())
};

/// Bound to a release instead of a press.
class Ui2LuaBindCellRelease : public Ui2LuaBindCellPress {
    // Adds no methods, so a release is bound to the inherited OnPressEvent or OnPressEventIndex,
    // despite their names.
    BOOST_DESCRIBE_CLASS(Ui2LuaBindCellRelease, (Ui2LuaBindCellPress), (), (), ())
};

// Values.

/// OnValueChangeLuaName(text)
class Ui2LuaPopList : public engine::Component {
public:
    std::string OnValueChangeLuaName;

    void OnPopListChange();

private:
    // Kept per component, so each list has its own call for its own function name.
    ProxyLuaCall mFunction;

    BOOST_DESCRIBE_CLASS(Ui2LuaPopList, (Component), (OnValueChangeLuaName, OnPopListChange), (), ())
};

/// OnValueChangeLuaName(number), with the bar that is telling its change
class Ui2LuaSlider : public engine::Component {
public:
    std::string OnValueChangeLuaName;

    void OnSliderValueChange();

private:
    ProxyLuaCall mFunction;

    BOOST_DESCRIBE_CLASS(Ui2LuaSlider, (Component), (OnValueChangeLuaName, OnSliderValueChange), (), ())
};

}  // namespace client
