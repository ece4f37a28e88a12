#pragma once

#include "client/ui/events/Ui2Lua.h"

namespace client {

// Components that tell the scripts where something is, each once.

/// FuncName(nIndex, x, y), with the node in the world, when it starts
class UINotifyPos : public Ui2Lua {
public:
    int nIndex = 0;

protected:
    void OnStart() override;

private:
    BOOST_DESCRIBE_CLASS(UINotifyPos, (Ui2Lua), (nIndex), (), ())
};

/// FuncName(nIndex, x, y), with the node in its parent, when it starts. For -1, the index is that of the list cell on
/// the node.
class UINotifyLocalPos : public Ui2Lua {
public:
    int nIndex = -1;

protected:
    void OnStart() override;

private:
    BOOST_DESCRIBE_CLASS(UINotifyLocalPos, (Ui2Lua), (nIndex), (), ())
};

/// FuncName(x, y), with the node on the screen, when a binding asks for it
class UINotifyCellBindIndexPos : public Ui2Lua {
public:
    void NotifyLocalPos();

private:
    BOOST_DESCRIBE_CLASS(UINotifyCellBindIndexPos, (Ui2Lua), (NotifyLocalPos), (), ())
};

/// FuncName(left, top, right, bottom), with the widget in its own space, when it is created
class UIWidgetLocalRect : public Ui2Lua {
protected:
    void OnCreate() override;

private:
    BOOST_DESCRIBE_CLASS(UIWidgetLocalRect, (Ui2Lua), (), (), ())
};

/// FuncName(left, top, right, bottom), with the widget in the world, when it starts
class UIWidgetWorldRect : public Ui2Lua {
protected:
    void OnStart() override;

private:
    BOOST_DESCRIBE_CLASS(UIWidgetWorldRect, (Ui2Lua), (), (), ())
};

}  // namespace client
