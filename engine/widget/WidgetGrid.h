#pragma once

#include <functional>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Types.h"
#include "engine/widget/Widget.h"

namespace engine {

/// Base of everything that arranges or recycles widgets below it.
class WidgetContainer : public Component {
private:
    BOOST_DESCRIBE_CLASS(WidgetContainer, (Component), (), (), ())
};

/// The common part of grids and tables: which children they place, in which order, and when.
class WidgetArrangement : public WidgetContainer {
public:
    enum class Sorting { Nothing, Alphabetic, Horizontal, Vertical, Custom };
    BOOST_DESCRIBE_NESTED_ENUM(Sorting, Nothing, Alphabetic, Horizontal, Vertical, Custom)
    /// Whether the first comes before the second.
    using Order = std::function<bool(const Node&, const Node&)>;

    Sorting sorting = Sorting::Nothing;
    Order onCustomSort;
    WidgetPivot pivot = WidgetPivot::TopLeft;
    /// Inactive children get no place.
    bool hideInactive = false;
    std::function<void()> onReposition;

    /// The children that get a place, in that order.
    std::vector<Ref<Node>> GetChildList() const;
    void Reposition();
    /// Repositions once, late in the frame, however often it is called.
    void MarkForReposition() { mMarked = true; }

    static bool SortByName(const Node& a, const Node& b) { return a.Name() < b.Name(); }
    static bool SortHorizontal(const Node& a, const Node& b) { return a.LocalPosition().x < b.LocalPosition().x; }
    static bool SortVertical(const Node& a, const Node& b) { return a.LocalPosition().y > b.LocalPosition().y; }

protected:
    void OnStart() override { Reposition(); }
    void OnEdited() override { MarkForReposition(); }
    void OnLate() override {
        if (mMarked) Reposition();
    }
    /// Gives each child its place.
    virtual void Place(const std::vector<Ref<Node>>& children) = 0;
    /// Moves all so that the pivot of their common box stands on the node.
    void MovePivot(const std::vector<Ref<Node>>& children, glm::vec2 low, glm::vec2 high) const;

private:
    bool mMarked = false;

    BOOST_DESCRIBE_CLASS(WidgetArrangement, (WidgetContainer), (sorting, pivot, hideInactive, Reposition), (), ())
};

/// Places its children in cells of one size.
class WidgetGrid : public WidgetArrangement {
public:
    enum class Arrangement { Horizontal, Vertical };
    BOOST_DESCRIBE_NESTED_ENUM(Arrangement, Horizontal, Vertical)

    Arrangement arrangement = Arrangement::Horizontal;
    /// The most cells in a row, or in a column when arranged vertically; 0 for any number.
    int maxPerLine = 0;
    float cellWidth = 200;
    float cellHeight = 200;

protected:
    void Place(const std::vector<Ref<Node>>& children) override;

private:
    BOOST_DESCRIBE_CLASS(WidgetGrid, (WidgetArrangement), (arrangement, maxPerLine, cellWidth, cellHeight), (), ())
};

/// Places its children in rows and columns that are as large as what stands in them.
class WidgetTable : public WidgetArrangement {
public:
    enum class Direction { Down, Up };
    BOOST_DESCRIBE_NESTED_ENUM(Direction, Down, Up)

    /// 0 for one row.
    int columns = 0;
    Direction direction = Direction::Down;
    /// Around each child.
    glm::vec2 padding{0};

protected:
    void Place(const std::vector<Ref<Node>>& children) override;

private:
    BOOST_DESCRIBE_CLASS(WidgetTable, (WidgetArrangement), (columns, direction, padding), (), ())
};

}  // namespace engine
