#pragma once

#include <string>
#include <vector>

#include "engine/object/Ref.h"

namespace engine {
class Node;
class Widget;
class WidgetLabel;
}  // namespace engine

namespace client {

class LuaBindCell;
class LuaBindIndex;
class UIScrollViewSimpleCellLua;

/// A copy of a list's cell template. It shows one entry after the other; parts that the list needs in every frame are
/// looked up once.
struct GridCell {
    explicit GridCell(engine::Ref<engine::Node> node);

    /// Binds the nodes of a group below it under a path, anew if they were bound before.
    void BindGroup(const std::string& group, const std::string& path) const;
    /// Gives its widgets a depth of `hundreds` hundreds and what they had below that, but for those with a
    /// GridDepthFlag.
    void SetDepth(int hundreds, int more = 0) const;

    engine::Ref<engine::Node> node;
    engine::Ref<LuaBindIndex> binding;
    std::vector<engine::Ref<LuaBindCell>> bound;
    std::vector<engine::Ref<engine::Widget>> widgets;
    std::vector<engine::Ref<engine::WidgetLabel>> labels;
    /// Null where all cells are of one height.
    engine::Ref<UIScrollViewSimpleCellLua> size;
    /// The entry that it shows; -1 for none.
    int index = -1;
};

/// The name of a cell that shows no entry.
constexpr const char* SpareCell = "null";

/// Where a widget stands when its cell is `hundreds` hundreds deep.
int DepthInCell(int depth, int hundreds);

/// Logs what should hear touches in a cell template, but has a collider that no finger finds: mostly one that was left
/// without a size.
void TellUntouchable(const engine::Node& cellTemplate, const std::string& path);

/// Binds the nodes below the root of a new cell under the paths of all binding roots of their groups from `list` up.
void BindUnderRootsAbove(const engine::Node& list, const engine::Node& cell);

}  // namespace client
