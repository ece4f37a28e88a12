#pragma once

#include <string>
#include <vector>

#include "client/widgets/UIScrollViewSimpleCellLua.h"

namespace engine {
class WidgetLabel;
}

namespace client {

/// A cell as high as the highest of some widgets that are shown.
class AutoHeightCell : public UIScrollViewSimpleCellLua {
public:
    std::vector<engine::Ref<engine::Widget>> NodeList;
    /// The cell's own widget, whose pivot counts.
    engine::Ref<engine::Widget> Widget;

    float GetHeight() const override;
    engine::WidgetPivot GetPivotType() const override;

protected:
    void OnCreate() override;

private:
    BOOST_DESCRIBE_CLASS(AutoHeightCell, (UIScrollViewSimpleCellLua), (NodeList, Widget), (), ())
};

/// A heading, a heading below one, or a text: whichever has something to say.
class MultilevelListView : public UIScrollViewSimpleCellLua {
public:
    engine::Ref<engine::Widget> PrimaryBG, SecondaryBG;
    engine::Ref<engine::WidgetLabel> SecondaryText, ThirdaryText;
    /// Added to the height of each.
    int Textheight = 5, PrimaryBGheight = 5, SecondaryBGheight = 5;

    void SetContent(const std::string& text);
    float GetHeight() const override;

private:
    BOOST_DESCRIBE_CLASS(MultilevelListView, (UIScrollViewSimpleCellLua),
                         (PrimaryBG, SecondaryBG, SecondaryText, ThirdaryText, Textheight, PrimaryBGheight,
                          SecondaryBGheight),
                         (), ())
};

}  // namespace client
