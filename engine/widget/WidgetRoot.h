#pragma once

#include "engine/object/Component.h"

namespace engine {

/// The top of the UI. Its scale makes the screen `ActiveHeight` UI units high; the UI camera sees two units of the
/// world from the lower edge to the upper one.
class WidgetRoot : public Component {
public:
    int ActiveHeight() const { return mActiveHeight; }
    void SetActiveHeight(int height);
    /// UI units in one pixel of the screen.
    float PixelSizeAdjustment() const;

protected:
    void OnCreate() override;
    void OnEdited() override { ApplyScale(); }

private:
    void ApplyScale();

    int mActiveHeight = 750;

    BOOST_DESCRIBE_CLASS(WidgetRoot, (Component), (), (), (mActiveHeight))
};

}  // namespace engine
