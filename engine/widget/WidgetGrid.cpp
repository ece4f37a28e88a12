/*
 * Lays out the children of a node in a grid of equal cells or in a table sized by its content.
 * Reposition collects and sorts the children, lets the derived class place them from the origin,
 * and then tells onReposition. Each Place ends with MovePivot, which shifts the whole block to its
 * pivot.
 */
#include "engine/widget/WidgetGrid.h"

#include <algorithm>

#include "engine/widget/WidgetToolsEx.h"

namespace engine {

std::vector<Ref<Node>> WidgetArrangement::GetChildList() const {
    std::vector<Ref<Node>> children = GetNode().Children();
    if (hideInactive) std::erase_if(children, [](const Ref<Node>& child) { return !child->Active(); });
    // Indexed by the value of sorting, so the order must match that enumeration. An empty entry,
    // also an unset onCustomSort, keeps the order of the children.
    const Order orders[] = {nullptr, SortByName, SortHorizontal, SortVertical, onCustomSort};
    if (const Order& order = orders[static_cast<int>(sorting)])
        std::stable_sort(children.begin(), children.end(),
                         [&](const Ref<Node>& a, const Ref<Node>& b) { return order(*a, *b); });
    return children;
}

void WidgetArrangement::Reposition() {
    // Cleared first, so that a mark set during the layout or by onReposition is not lost.
    mMarked = false;
    const auto children = GetChildList();
    if (!children.empty()) Place(children);
    if (onReposition) onReposition();
}

void WidgetArrangement::MovePivot(const std::vector<Ref<Node>>& children, glm::vec2 low, glm::vec2 high) const {
    // For an offset of one half, a block from (0, -200) to (300, 0) shifts by (-150, 100), which
    // centers it on the origin.
    const glm::vec3 shift(-(low + (high - low) * OffsetOf(pivot)), 0);
    for (const Ref<Node>& child : children) child->SetLocalPosition(child->LocalPosition() + shift);
}

void WidgetGrid::Place(const std::vector<Ref<Node>>& children) {
    // Without a limit all children share one line. Reposition passes no empty list, so perLine is
    // at least 1 and can divide.
    const int count = int(children.size()), perLine = maxPerLine > 0 ? std::min(maxPerLine, count) : count;
    for (int i = 0; i < count; ++i) {
        const int along = i % perLine, across = i / perLine;
        const glm::ivec2 cell =
            arrangement == Arrangement::Horizontal ? glm::ivec2(along, across) : glm::ivec2(across, along);
        children[std::size_t(i)]->SetLocalPosition(
            {float(cell.x) * cellWidth, -float(cell.y) * cellHeight, children[std::size_t(i)]->LocalPosition().z});
    }
    // The farthest cell in each direction: 7 children at 3 per line give (2, 2). The pivot thus
    // refers to cell centers, not to outer edges.
    const glm::vec2 last = glm::vec2(perLine - 1, (count - 1) / perLine);
    const glm::vec2 cells = arrangement == Arrangement::Horizontal ? last : glm::vec2(last.y, last.x);
    MovePivot(children, {0, -cells.y * cellHeight}, {cells.x * cellWidth, 0});
}

void WidgetTable::Place(const std::vector<Ref<Node>>& children) {
    const std::size_t perRow = columns > 0 ? std::min(std::size_t(columns), children.size()) : children.size();
    // Rounded up: 7 children in 3 columns need 3 rows.
    const std::size_t rows = (children.size() + perRow - 1) / perRow;
    std::vector<float> widths(perRow), heights(rows);
    std::vector<Bounds> boxes;
    for (std::size_t i = 0; i < children.size(); ++i) {
        // How far the child's widgets reach from its own place.
        Bounds box = WidgetToolsEx::WidgetBounds(GetNode(), *children[i]);
        // A child without widgets counts as a point at its own place, so it still gets a cell with
        // padding.
        if (box.IsEmpty()) box.Add(children[i]->LocalPosition());
        const glm::vec3 own = children[i]->LocalPosition();
        boxes.push_back({box.min - own, box.max - own});
        widths[i % perRow] = std::max(widths[i % perRow], box.Size().x + 2 * padding.x);
        heights[i / perRow] = std::max(heights[i / perRow], box.Size().y + 2 * padding.y);
    }
    glm::vec2 pen(0);
    for (std::size_t i = 0; i < children.size(); ++i) {
        const std::size_t column = i % perRow, row = i / perRow;
        if (column == 0) pen.x = 0;
        // Going down, the pen is at the row's upper edge; going up, at its lower edge, so the
        // row's height is added.
        const float top = direction == Direction::Down ? pen.y - padding.y : pen.y + heights[row] - padding.y;
        // Taking off the box's own edge aligns what is visible, wherever the child's origin lies
        // within it.
        children[i]->SetLocalPosition(
            {pen.x + padding.x - boxes[i].min.x, top - boxes[i].max.y, children[i]->LocalPosition().z});
        pen.x += widths[column];
        if (column + 1 == perRow) pen.y += direction == Direction::Down ? -heights[row] : heights[row];
    }
    float width = 0, height = 0;
    for (const float one : widths) width += one;
    for (const float one : heights) height += one;
    const float low = direction == Direction::Down ? -height : 0;
    MovePivot(children, {0, low}, {width, low + height});
}

}  // namespace engine
