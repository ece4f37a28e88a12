/*
 * Finds the root and panel that fitting components measure against, and keeps followers subscribed
 * to the camera's resize event from OnEnable to OnDisable.
 */
#include "client/ui/fit/ScreenFit.h"

#include "client/ui/UIRootLua.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetRoot.h"

namespace client {

engine::Ref<engine::WidgetRoot> ScreenFit::Root() const {
    if (UIRootLua::Instance && UIRootLua::Instance->UIRoot) return UIRootLua::Instance->UIRoot;
    return GetNode().GetAbove<engine::WidgetRoot>();
}

engine::Ref<engine::WidgetPanel> ScreenFit::RootPanel() {
    return UIRootLua::Instance ? UIRootLua::Instance->GetNode().Get<engine::WidgetPanel>() : nullptr;
}

void ScreenFit::FixLater() {
    engine::Start(*this, FixAfterStep());
}

engine::Routine ScreenFit::FixAfterStep() {
    co_await engine::FixedStep();
    Fix();
}

void FollowingFit::OnEnable() {
    // The subscription is keyed by this, so OnDisable can remove it without the lambda. Fix
    // follows at once because resizes that came while disabled were not heard.
    engine::WidgetCamera::onScreenResize.Add(this, [this] { ScreenSizeChanged(); });
    Fix();
}

void FollowingFit::OnDisable() {
    engine::WidgetCamera::onScreenResize.Remove(this);
}

}  // namespace client
