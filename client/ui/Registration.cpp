/*
 * Makes the client's UI known to the engine and to scripts in one pass: component types go into
 * the type registry, two function tables go to Lua, and the widget hooks are filled with client
 * functions. The lambdas among the hooks run only when they are called, and look up the UI root or
 * the bundle manager at that moment. So neither has to exist yet during registration.
 */
#include "client/ui/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/resources/MBundleManager.h"
#include "client/tables/TableHelper.h"
#include "client/ui/Bright.h"
#include "client/ui/ScriptFunctions.h"
#include "client/ui/StackLayout.h"
#include "client/ui/UIRootLua.h"
#include "client/ui/UiLoadPrefab.h"
#include "client/ui/fit/LoadPrefabSize.h"
#include "client/ui/fit/MainStoryEffectAdaptation.h"
#include "client/ui/fit/ScreenFits.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetHooks.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetRoot.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

void RegisterUi(engine::Types& types) {
    types.Add<UIRootLua>();
    types.Add<bright>();
    // A nested type is added under an explicit dotted name, outer class first, as scripts and
    // templates would otherwise have only the inner part to go by.
    types.Add<StackLayout::eLayoutType>("StackLayout.eLayoutType");
    types.Add<StackLayout>();
    types.Add<UiLoadPrefab>();
    types.Add<LoadPrefabSize>();
    types.Add<ScreenFit>();
    types.Add<FollowingFit>();
    types.Add<FullScreenBg>();
    types.Add<ScrollViewScaleResolution>();
    types.Add<CallPanelResolution>();
    types.Add<ContentResolution>();
    types.Add<ContentSizeResolution>();
    types.Add<BackGroundResolution>();
    types.Add<BackGroundResolutionEx>();
    types.Add<TweenResolution>();
    types.Add<MainUIRoleResolution::ResolutionData>("MainUIRoleResolution.ResolutionData");
    types.Add<MainUIRoleResolution>();
    types.Add<MainStoryEffectAdaptation>();
    types.Add<IOSMask>();
    types.Add<MoneyBarRes>();
    LuaBinder::Provide(WindowFunctions);
    LuaBinder::Provide(UIFunction);

    // Held by reference, so that the assignments below change the shared hooks and not a copy.
    engine::WidgetHooks& widgets = engine::WidgetHooks::Current();
    widgets.localText = TTF::getLocalText;
    widgets.showTouchEffect = [](bool isTouch) {
        // Without a UI root the request is dropped, not kept for later.
        if (UIRootLua::Instance) UIRootLua::Instance->ShowTouchEffect(isTouch);
    };
    widgets.load = [](const std::string& path, auto loaded) { MBundleManager::Instace->LoadSync(path, loaded); };
    // An unload that comes while there is no manager does nothing.
    widgets.unload = [](const std::string& path) {
        if (MBundleManager::Instace) MBundleManager::Instace->Unload(path);
    };
}

}  // namespace client
