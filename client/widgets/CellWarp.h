#pragma once

#include <optional>

#include "engine/object/Ref.h"

namespace engine {
class UIWidgetBlend;
}

namespace client {

/// A list that bends some of its columns. Effects in its cells find the warp of their column here.
class CellWarp {
public:
    virtual ~CellWarp() = default;
    /// The warp of a cell; null for one that stays straight, and no value while the list bends no columns.
    virtual std::optional<engine::Ref<engine::UIWidgetBlend>> WarpOfCell(int index) const = 0;
};

}  // namespace client
