#pragma once

#include "engine/object/Component.h"
#include "engine/object/Types.h"
#include "engine/run/Routine.h"

namespace engine {
class WidgetPanel;
class WidgetRoot;
}  // namespace engine

namespace client {

/// The size of the screen that windows are designed for, in UI units.
struct UIDefine {
    static constexpr int ContentWidth = 1334, ContentHeight = 750;
    static constexpr float ContentRate = 1.78f;
};

/// Base of all that make some part of a window fit the real screen.
class ScreenFit : public engine::Component {
public:
    virtual void Fix() = 0;
    /// Called when the screen or the area around it has another size.
    virtual void ScreenSizeChanged() { Fix(); }

protected:
    /// The root of the whole UI; without one, the nearest above.
    engine::Ref<engine::WidgetRoot> Root() const;
    /// The panel of the whole UI. Its window is the screen.
    static engine::Ref<engine::WidgetPanel> RootPanel();
    /// Fixes after the next fixed step: then the anchors have followed the screen.
    void FixLater();

private:
    engine::Routine FixAfterStep();

    BOOST_DESCRIBE_CLASS(ScreenFit, (Component), (Fix, ScreenSizeChanged), (), ())
};

/// Base of those that follow the screen as long as they are enabled.
class FollowingFit : public ScreenFit {
protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    BOOST_DESCRIBE_CLASS(FollowingFit, (ScreenFit), (), (), ())
};

}  // namespace client
