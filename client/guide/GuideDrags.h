#pragma once

#include <string>

#include "client/lua/ProxyLuaCall.h"
#include "engine/widget/WidgetDragDropItem.h"

namespace client {

// Things that the tutorial lets the player drag. Each tells the scripts where it was dropped.

/// Base of the draggable things: they come halfway towards the finger, so that they are seen beside it.
class GuideDragItem : public engine::WidgetDragDropItem {
public:
    int Index = -1;
    /// Told the index, if there is one.
    std::string DragBeginFunc;
    std::string DragEndFunc;

protected:
    void OnDragDropStart() override;
    void OnDragDropRelease(engine::Ref<engine::Node> surface) override;
    void MoveTowardsFinger();
    /// Looks through what lies under the finger, from the front.
    virtual void Drop() = 0;

    ProxyLuaCall mEnd;

private:
    ProxyLuaCall mBegin;

    BOOST_DESCRIBE_CLASS(GuideDragItem, (WidgetDragDropItem), (Index, DragBeginFunc, DragEndFunc), (), ())
};

/// A fighter for the grid: DragEndFunc(cell, x, y, z), with the finger in the space of a position button's target
class GuidFightCellDragDropItem : public GuideDragItem {
protected:
    void OnDragDropStart() override;
    void OnDragDropMove(glm::vec2 delta) override;
    void Drop() override;

private:
    BOOST_DESCRIBE_CLASS(GuidFightCellDragDropItem, (GuideDragItem), (), (), ())
};

/// DragEndFunc(Index), and DragEndHitFunc(Index, x, y) over an object whose name has "Container" in it
class GuidFubenCellDropItem : public GuideDragItem {
public:
    std::string DragEndHitFunc;

protected:
    void OnDragDropMove(glm::vec2 delta) override;
    void Drop() override;

private:
    ProxyLuaCall mHit;

    BOOST_DESCRIBE_CLASS(GuidFubenCellDropItem, (GuideDragItem), (DragEndHitFunc), (), ())
};

/// DragEndFunc(Index, cell, second index), with those of the cell button under the finger
class TowerCellDragDropItem : public GuideDragItem {
protected:
    void OnDragDropStart() override;
    void Drop() override;

private:
    BOOST_DESCRIBE_CLASS(TowerCellDragDropItem, (GuideDragItem), (), (), ())
};

}  // namespace client
