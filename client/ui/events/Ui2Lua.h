#pragma once

#include <array>
#include <boost/describe/class.hpp>
#include <string>

#include "client/lua/ProxyLuaCall.h"
#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class Widget;
}

namespace client {

class LuaBindIndex;

/// Base of the small components that turn an event of a widget into a call of one script function. The template binds
/// the event to the component's operation.
class Ui2Lua : public engine::Component {
public:
    /// A global function, or "Table.Function".
    std::string FuncName;

protected:
    /// Remembers the function once it is found.
    template <class... Arguments>
    void Call(const Arguments&... arguments) {
        mFunction.CallOrTell(&GetNode(), FuncName, arguments...);
    }
    /// Looks the function up each time, and logs each time that it is missing.
    template <class... Arguments>
    void CallByName(const Arguments&... arguments) const {
        TarvoLua::instance().CallLua(FuncName, arguments...);
    }

private:
    ProxyLuaCall mFunction;

    BOOST_DESCRIBE_CLASS(Ui2Lua, (Component), (FuncName), (), ())
};

/// The place of a list cell's data, counted from 0; -1 outside of lists.
int CellIndexOf(engine::Ref<LuaBindIndex> cell);
/// The widget of the node. Logs when there is none.
engine::Ref<engine::Widget> NeedWidget(const engine::Node& node);
/// Left, top, right and bottom of the corners of a widget.
glm::vec4 SidesOf(const std::array<glm::vec3, 4>& corners);
/// The touch whose event is being told, seen through the camera of that event, in the space of a node.
glm::vec3 TouchIn(const engine::Node& space);

}  // namespace client
