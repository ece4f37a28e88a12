/*
 * Registers the properties and functions that scripts can use, then fills the engine's widget
 * hooks with calls into the client's text, input, bundle and root window code. The touch, load and
 * unload hooks look up their singletons when they run, so those objects need not exist yet when
 * ConnectUi is called.
 */
#include "client/ui/UiStart.h"

#include "client/lua/HostTable.h"
#include "client/lua/LuaBinder.h"
#include "client/resources/MBundleManager.h"
#include "client/tables/TableHelper.h"
#include "client/ui/UIFunction.h"
#include "client/ui/UIRootLua.h"
#include "client/ui/binding/ListBindings.h"
#include "client/ui/binding/LuaInputBinding.h"
#include "client/ui/binding/ObjectBindings.h"
#include "client/ui/binding/WidgetBindings.h"
#include "engine/object/Node.h"
#include "engine/widget/WidgetHooks.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

void ConnectUi() {
    ProvideWidgetBindings();
    ProvideObjectBindings();
    ProvideListBindings();
    LuaBinder::Provide("UIFunction", [](LuaState& scripts) { Register(scripts, UIFunction); });

    engine::WidgetHooks& widgets = engine::WidgetHooks::Current();
    widgets.localText = TTF::getLocalText;
    widgets.checkNameBox = [](char32_t character) {
        return LuaInputBinding::CheckInputBox(character, "UI_FontLimit.NameBoxLimit");
    };
    widgets.showTouchEffect = [](bool isTouch) {
        if (UIRootLua::Instance) UIRootLua::Instance->ShowTouchEffect(isTouch);
    };
    widgets.load = [](const std::string& path, auto loaded) { MBundleManager::Instace->LoadSync(path, loaded); };
    widgets.unload = [](const std::string& path) {
        // An unload that comes while there is no bundle manager is dropped.
        if (MBundleManager::Instace) MBundleManager::Instace->Unload(path);
    };
}

}  // namespace client
