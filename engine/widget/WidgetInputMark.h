#pragma once

#include <vector>

#include "engine/widget/Widget.h"

namespace engine {

/// Plain rectangles in one colour: the caret of an input, or its selection.
class WidgetInputMark : public Widget {
public:
    void Show(std::vector<Rect> areas);

protected:
    void OnFill(WidgetGeometry& geometry, Color color) override;
    std::shared_ptr<Material> GetMaterial() const override;

private:
    std::vector<Rect> mAreas;

    BOOST_DESCRIBE_CLASS(WidgetInputMark, (Widget), (), (), ())
};

}  // namespace engine
