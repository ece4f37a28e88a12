#pragma once

#include "engine/widget/Widget.h"

namespace client {

/// Tells a list how high its cell is, where cells differ.
class UIScrollViewSimpleCellLua : public engine::Component {
public:
    float Height = 0;
    float AutoHeight = 0;

    virtual float GetHeight() const { return Height; }
    virtual float GetAutoHeight() const { return AutoHeight; }
    virtual engine::WidgetPivot GetPivotType() const { return engine::WidgetPivot::Center; }

private:
    BOOST_DESCRIBE_CLASS(UIScrollViewSimpleCellLua, (Component), (Height, AutoHeight), (), ())
};

}  // namespace client
