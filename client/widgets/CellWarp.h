#pragma once

#include "engine/object/Component.h"

namespace engine {
class UIWidgetBlend;
}

namespace client {

/// A list that bends the cells of some columns. Effects in a cell find the warp of their column here.
class CellWarp : public engine::Component {
public:
    /// Off: its cells are bent by whatever the list stands below, as everything else.
    virtual bool IsOpenBlend() const = 0;
    /// Null for a column that stays straight.
    virtual engine::Ref<engine::UIWidgetBlend> WarpOfCell(int index) const = 0;

private:
    BOOST_DESCRIBE_CLASS(CellWarp, (Component), (), (), ())
};

}  // namespace client
