#pragma once

#include <string>

#include "client/lua/ProxyLuaCall.h"
#include "client/ui/fit/ScreenFit.h"
#include "engine/platform/Device.h"

namespace engine {
class Widget;
class WidgetBasicSprite;
}  // namespace engine

// Components that fit parts of windows to the screen. A part whose root or panel is missing stays as it is.
namespace client {

/// Sizes a picture behind everything when it starts. Its proportions are fixed, and it is smaller on wide screens.
class FullScreenBg : public ScreenFit {
public:
    void Fix() override;

protected:
    void OnStart() override { Fix(); }

private:
    BOOST_DESCRIBE_CLASS(FullScreenBg, (ScreenFit), (), (), ())
};

/// Lets a panel clip where a widget is, which is tied to the edges of the screen.
class ScrollViewScaleResolution : public ScreenFit {
public:
    engine::Ref<engine::WidgetPanel> ScrollView;
    engine::Ref<engine::Widget> TargetWidget;

    void Fix() override;
    void ScreenSizeChanged() override { FixLater(); }

protected:
    void OnStart() override { Fix(); }

private:
    BOOST_DESCRIBE_CLASS(ScrollViewScaleResolution, (ScreenFit), (ScrollView, TargetWidget), (), ())
};

/// Fits a panel, and tells the scripts: FuncName(y, width, height)
class CallPanelResolution : public ScreenFit {
public:
    engine::Ref<engine::WidgetPanel> panel;
    engine::Ref<engine::Widget> TargetWidget;
    std::string FuncName;

    void Fix() override;

protected:
    void OnStart() override { Fix(); }

private:
    ProxyLuaCall LuaClick;

    BOOST_DESCRIBE_CLASS(CallPanelResolution, (ScreenFit), (panel, TargetWidget, FuncName), (), ())
};

/// An area as large as the screen.
class ContentResolution : public FollowingFit {
public:
    /// Null: the widget beside it.
    engine::Ref<engine::Widget> Target;
    /// Fits the width only.
    bool LeftRightLimit = false;

    void Fix() override;

protected:
    void OnCreate() override;
    void OnDestroy() override;

private:
    BOOST_DESCRIBE_CLASS(ContentResolution, (FollowingFit), (Target, LeftRightLimit), (), ())
};

/// An area that takes as much of the width as it has in the design.
class ContentSizeResolution : public ScreenFit {
public:
    engine::Ref<engine::Widget> Target;
    int TargetWidth = UIDefine::ContentWidth;
    /// Templates set it; the area is as high as the screen.
    int TargetHeight = UIDefine::ContentHeight;

    void Fix() override;

private:
    BOOST_DESCRIBE_CLASS(ContentSizeResolution, (ScreenFit), (Target, TargetWidth, TargetHeight), (), ())
};

/// A picture that covers the screen and keeps its proportions.
class BackGroundResolution : public FollowingFit {
public:
    int Width = UIDefine::ContentWidth, Height = UIDefine::ContentHeight;
    /// The proportions are those that the target has at first.
    bool IsSpecialTexture = false;
    engine::Ref<engine::Node> Target;
    /// Covers this panel instead.
    engine::Ref<engine::WidgetPanel> gParentPanel;
    /// For a screen that is held upright: width and height change places.
    bool IsVerticalResolution = false;

    void Fix() override;

protected:
    void OnCreate() override { Fix(); }

private:
    engine::Ref<engine::WidgetPanel> Panel() const;

    bool mInit = false;
    glm::vec2 DefaultSize{0};

    BOOST_DESCRIBE_CLASS(BackGroundResolution, (FollowingFit),
                         (Width, Height, IsSpecialTexture, Target, gParentPanel, IsVerticalResolution), (), ())
};

/// Scales a node until it covers the width.
class BackGroundResolutionEx : public FollowingFit {
public:
    int Width = UIDefine::ContentWidth;
    /// Templates set it; only the width counts.
    int Height = UIDefine::ContentHeight;
    /// Null: its own node.
    engine::Ref<engine::Node> Target;

    void Fix() override;

protected:
    void OnCreate() override { Fix(); }

private:
    BOOST_DESCRIBE_CLASS(BackGroundResolutionEx, (FollowingFit), (Width, Height, Target), (), ())
};

/// Moves what is made for a higher screen so that its lower edge stays at that of the screen.
class TweenResolution : public FollowingFit {
public:
    int Height = 1080;

    void Fix() override;

protected:
    void OnCreate() override { Fix(); }

private:
    BOOST_DESCRIBE_CLASS(TweenResolution, (FollowingFit), (Height), (), ())
};

/// Places the character of the main screen, from where it stands on three screens of different shapes.
class MainUIRoleResolution : public FollowingFit {
public:
    struct ResolutionData {
        glm::vec2 Resolution{0};
        float PosX = 0;

        BOOST_DESCRIBE_CLASS(ResolutionData, (), (Resolution, PosX), (), ())
    };

    ResolutionData WidthResolutionData, HeightResolutionData, NormalResolutionData;

    void Fix() override;

private:
    BOOST_DESCRIBE_CLASS(MainUIRoleResolution, (FollowingFit),
                         (WidthResolutionData, HeightResolutionData, NormalResolutionData), (), ())
};

/// Would cover the part of a screen that a camera cuts out. No device here has one: it stays hidden.
class IOSMask : public engine::Component {
public:
    static inline engine::Ref<IOSMask> mInstance;

    engine::Ref<engine::WidgetBasicSprite> Mask;

    /// Changes the orientation as if the device was turned round.
    void Test();
    engine::Orientation Orientation() const { return mOrientation; }

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    engine::Orientation mOrientation = engine::Orientation::LandscapeLeft;

    BOOST_DESCRIBE_CLASS(IOSMask, (Component), (Mask, Test), (), ())
};

/// Marks a place in the bar of moneys.
class MoneyBarRes : public engine::Component {
public:
    int nShowIndex = 0;

private:
    BOOST_DESCRIBE_CLASS(MoneyBarRes, (Component), (nShowIndex), (), ())
};

}  // namespace client
