#pragma once

#include "client/ui/fit/ScreenFit.h"

namespace engine {
class Widget;
}

namespace client {

class UITarvoGridLua;
class UITarvoScrollViewLua;

/// Stands beside the scroll view of a list, and gives the list the size of a widget, which is tied to the edges of the
/// screen. The cells of as many columns as fit are then scaled until they fill the width.
class ScrollViewResolution : public ScreenFit {
public:
    engine::Ref<UITarvoScrollViewLua> ScrollView;
    engine::Ref<engine::Widget> TargetWidget;
    /// Templates set it; it makes no difference.
    bool IsAutoFix = false;

    void Fix() override;
    void ScreenSizeChanged() override { FixLater(); }

protected:
    void OnStart() override { Fix(); }

private:
    void FillWidth(UITarvoGridLua& grid);

    BOOST_DESCRIBE_CLASS(ScrollViewResolution, (ScreenFit), (ScrollView, TargetWidget, IsAutoFix), (), ())
};

}  // namespace client
