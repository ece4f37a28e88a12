#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace client {

class LuaBindIndex;

/// Something on a map that can be tapped: tells the scripts which one, and where it stands.
class WorldMapCellClick : public engine::Component {
public:
    /// Gets the place in the list that the cell belongs to, or else this index; then x and y.
    int Index = 0;
    std::string FuncName;
    /// Points are told in the space of this node; null: of the parent.
    engine::Ref<engine::Node> RelativeTrans;

    void ButtonClick();

    /// Whether the finger is on a window, which then hears of it alone.
    static bool IsWindowAt(glm::vec2 pointer);
    /// Where the pointer meets something of the scene.
    static std::optional<glm::vec3> PointAt(glm::vec2 pointer, std::string_view layer);
    /// The nearest cell under the pointer gets one click, after all work of the frame. What lies behind a globe with
    /// that middle is not there.
    static void ClickAt(glm::vec2 pointer, std::string_view layer, std::optional<glm::vec3> middle = {});

private:
    engine::Ref<LuaBindIndex> mIndex;

    BOOST_DESCRIBE_CLASS(WorldMapCellClick, (Component), (Index, FuncName, RelativeTrans, ButtonClick), (), ())
};

}  // namespace client
