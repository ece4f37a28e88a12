/*
 * Turns the size of the screen or of the UI's panel into sizes, clip regions, scales and positions
 * for parts of windows. Each component does its arithmetic in Fix, which its start or enable hook,
 * a resize or an orientation event sets off. Nearly all results are computed afresh from the
 * screen and the configured design values, so Fix can run repeatedly; BackGroundResolution must
 * also remember a first measurement. The helpers at the top share the rounding, the conversion to
 * UI units and the clipping.
 */
#include "client/ui/fit/ScreenFits.h"

#include <cmath>

#include "client/core/EventSystem.h"
#include "client/ui/UIRootLua.h"
#include "engine/math/Space.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetRoot.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTexture.h"

namespace client {

using engine::Node;
using engine::Ref;
using engine::Widget;

namespace {

/// Odd sizes would put the middle between two pixels.
int EvenUp(int size) {
    // 751 becomes 752, while 750 stays.
    return size % 2 == 1 ? size + 1 : size;
}

/// The width of the screen in the units of a root.
float WidthOf(const engine::WidgetRoot& root) {
    // The root's active height spans the screen's height, so pixels convert by that ratio: a
    // screen of 2000 x 1000 with an active height of 750 is 1500 units wide.
    const glm::vec2 screen = engine::WidgetCamera::ScreenSize();
    return screen.x * float(root.ActiveHeight()) / screen.y;
}

/// Lets a panel clip where a widget is now, around its present middle.
void ClipTo(engine::WidgetPanel& panel, Widget& widget) {
    // The anchors must be brought up to date first, because the width and height read below depend
    // on them. The region's x and y are written back unchanged.
    widget.ResetAndUpdateAnchors();
    const glm::vec4 region = panel.BaseClipRegion();
    panel.SetBaseClipRegion({region.x, region.y, widget.Width(), widget.Height()});
}

/// The widget that a node shows: a sprite, a picture, or just a rectangle.
Ref<Widget> ShownBy(const Ref<Node>& node) {
    if (!node) return nullptr;
    // The order decides what is resized when a node carries several of these: sprite before
    // picture, and the plain widget last.
    if (const auto sprite = node->Get<engine::WidgetSprite>()) return sprite;
    if (const auto picture = node->Get<engine::WidgetTexture>()) return picture;
    return node->Get<Widget>();
}

}  // namespace

void FullScreenBg::Fix() {
    const auto widget = GetNode().Get<Widget>();
    if (!widget) return;
    const glm::vec2 screen = engine::WidgetCamera::ScreenSize();
    // The wider the screen, the smaller the result. At 16:9 the width is 1334 / (1.7778 / 1.3234),
    // cut to 993, and the height 993 / 1.3, cut to 763.
    const int width = static_cast<int>(1334 / (screen.x / screen.y / 1.3234127f));
    widget->SetSize(width, static_cast<int>(float(width) / 1.3f));
}

void ScrollViewScaleResolution::Fix() {
    const auto panel = ScrollView ? ScrollView->GetNode().Get<engine::WidgetPanel>() : nullptr;
    if (panel && TargetWidget) ClipTo(*panel, *TargetWidget);
}

void CallPanelResolution::Fix() {
    if (!panel || !TargetWidget) return;
    ClipTo(*panel, *TargetWidget);
    // Without a function name the panel is still clipped, but no script is called.
    if (FuncName.empty()) return;
    // These values are read after ClipTo has updated the anchors, so the script gets the same size
    // that the panel now clips to.
    LuaClick.CallOrTell(&GetNode(), FuncName, TargetWidget->GetNode().LocalPosition().y, TargetWidget->Width(),
                        TargetWidget->Height());
}

void ContentResolution::OnCreate() {
    // This subscription lasts from creation to destruction, unlike the resize event of the base
    // class, so a turn of the device refits the area even while it is disabled. OnDestroy has to
    // remove it, because the lambda holds this.
    EventSystem::Instance().RegEvent(EventID::Event_OrientationChange, this, [this](int) { Fix(); });
    if (!Target) Target = GetNode().Get<Widget>();
    Fix();
}

void ContentResolution::OnDestroy() {
    EventSystem::Instance().RemoveEvent(EventID::Event_OrientationChange, this);
}

void ContentResolution::Fix() {
    const auto root = Root();
    if (!root || !Target) return;
    // The two extra units let the area reach slightly past the edges. A width of 1333.5 becomes
    // 1335.5, is floored to 1335 and evened up to 1336.
    const int width = EvenUp(static_cast<int>(std::floor(WidthOf(*root) + 2)));
    Target->SetSize(width, LeftRightLimit ? Target->Height() : EvenUp(root->ActiveHeight() + 2));
    Target->GetNode().SetLocalPosition(glm::vec3(0));
}

void ContentSizeResolution::Fix() {
    const auto root = Root();
    if (!root || !Target) return;
    // On a screen 2668 units wide, twice the design, a TargetWidth of 500 becomes 1000.
    Target->SetSize(static_cast<int>(WidthOf(*root) / UIDefine::ContentWidth * float(TargetWidth)),
                    root->ActiveHeight());
}

Ref<engine::WidgetPanel> BackGroundResolution::Panel() const {
    // The panel set on the component wins, then that of the whole UI, then the one on the nearest
    // root above.
    if (gParentPanel) return gParentPanel;
    if (const auto panel = RootPanel()) return panel;
    const auto root = GetNode().GetAbove<engine::WidgetRoot>();
    return root ? root->GetNode().Get<engine::WidgetPanel>() : nullptr;
}

void BackGroundResolution::Fix() {
    const Ref<Widget> shown = ShownBy(Target);
    // The first call alone may measure the target: SetSize below changes it, so a later
    // measurement would take the fitted size for the original one. Without a target at that
    // moment, Width and Height stand in for good.
    if (!std::exchange(mInit, true) && IsSpecialTexture)
        DefaultSize = shown ? glm::vec2(shown->Width(), shown->Height()) : glm::vec2(Width, Height);
    const auto panel = Panel();
    if (!panel || !shown) return;
    const glm::vec2 window = panel->WindowSize();
    if (IsVerticalResolution)
        return shown->SetSize(static_cast<int>(std::ceil(window.y)), static_cast<int>(std::ceil(window.x)));
    const glm::vec2 design(Width, Height), size = IsSpecialTexture ? DefaultSize : design;
    // Covering needs the larger of the two scale factors, so the height decides when the design is
    // wider in shape than the window, and otherwise the width. A design of 1334 x 750 in a window
    // of 1624 x 750 is fitted by width: 1626 x 916 after the margin and evening up.
    const int axis = design.x / design.y > window.x / window.y ? 1 : 0;
    const auto fitted = [&](float length) {
        return EvenUp(static_cast<int>(std::floor(window[axis] * length / design[axis] + 2)));
    };
    shown->SetSize(fitted(size.x), fitted(size.y));
}

void BackGroundResolutionEx::Fix() {
    if (!Target) Target = GetNode();
    // The search upwards happens only when the UI exists but has no panel; without the UI nothing
    // is scaled.
    auto panel = RootPanel();
    if (!panel && UIRootLua::Instance) panel = GetNode().GetAbove<engine::WidgetPanel>();
    if (!panel) return;
    // Somewhat more than the width.
    const float scale = (panel->WindowSize().x + 112) / float(Width);
    // A window and a Width of 1334 give 1446 / 1334, about 1.08. Both axes share the factor, which
    // keeps the proportions.
    Target->SetLocalScale({scale, scale, 1});
}

void TweenResolution::Fix() {
    // A Height of 1080 in a window 750 high puts the node at y = 165, half of the difference.
    if (const auto panel = RootPanel()) GetNode().SetLocalPosition({0, (float(Height) - panel->WindowSize().y) / 2, 0});
}

void MainUIRoleResolution::Fix() {
    const auto panel = RootPanel();
    if (!panel) return;
    const auto shapeOf = [](glm::vec2 size) { return size.x / size.y; };
    const float shape = shapeOf(panel->WindowSize()), normal = shapeOf(NormalResolutionData.Resolution);
    // The normal shape is one end of the interpolation and the wider or narrower sample the other.
    // With normal 2.0 at x = 0 and wide 2.5 at x = 100, a shape of 2.25 gives part 0.5 and x = 50.
    // At exactly the normal shape the part is 0, so either sample gives the same place.
    const ResolutionData& other = shape > normal ? WidthResolutionData : HeightResolutionData;
    const float part = engine::InverseLerp(normal, shapeOf(other.Resolution), shape);
    GetNode().SetLocalPosition({engine::Lerp(NormalResolutionData.PosX, other.PosX, part), 0, 0});
}

void IOSMask::OnCreate() {
    mInstance = *this;
    if (!Mask) Mask = GetNode().GetBelow<engine::WidgetBasicSprite>(engine::Search::All);
    GetNode().SetActive(false);
}

void IOSMask::OnStart() {
    if (engine::ThisDevice().orientation == engine::Orientation::LandscapeRight) Test();
}

void IOSMask::Test() {
    // The value starts as LandscapeLeft, so the call from OnStart turns it to LandscapeRight, as
    // the device reports. Only the stored value changes.
    mOrientation = mOrientation == engine::Orientation::LandscapeLeft ? engine::Orientation::LandscapeRight
                                                                      : engine::Orientation::LandscapeLeft;
}

}  // namespace client
