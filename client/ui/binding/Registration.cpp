/*
 * Makes the binding layer known to the rest of the client in one call. Component types go to the
 * engine's type registry, the function table goes to LuaBinder, and three Provide calls add the
 * bindable properties. It also fills two widget hooks and listens for built windows.
 */
#include "client/ui/binding/Registration.h"

#include "client/core/Logger.h"
#include "client/lua/LuaBinder.h"
#include "client/text/ExpressionHelper.h"
#include "client/ui/UIRootLua.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaBindInit.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "client/ui/binding/LuaInputBinding.h"
#include "client/ui/binding/LuaPercent.h"
#include "client/ui/binding/LuaTimeDiff.h"
#include "client/ui/binding/ObjectBindings.h"
#include "client/ui/binding/ScriptFunctions.h"
#include "client/ui/binding/ScrollBindings.h"
#include "client/ui/binding/TargetBindingProperty.h"
#include "client/ui/binding/WidgetBindings.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetHooks.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

void RegisterBindings(engine::Types& types) {
    types.Add<TargetBindingProperty>();
    types.Add<LuaBindData>();
    types.Add<LuaBindCell>();
    types.Add<LuaBindIndex>();
    types.Add<LuaBindRoot>();
    types.Add<LuaBindInit>();
    types.Add<LuaInputForwarder>();
    types.Add<LuaInputBinding>();
    types.Add<LuaInputBindingCellIndex>();
    types.Add<LuaPercent>();
    types.Add<LuaTimeDiff>();
    LuaBinder::Provide(BindingFunctions);
    ProvideWidgetBindings();
    ProvideObjectBindings();
    ProvideScrollBindings();

    // Read at each call, so the hook gives the name held then, not the one at registration.
    engine::WidgetHooks::Current().playerName = [] { return ExpressionHelper::MyName; };
    engine::WidgetHooks::Current().checkNameBox = [](char32_t character) {
        return LuaInputBinding::CheckInputBox(character, "UI_FontLimit.NameBoxLimit");
    };

    // Its address is the key of the listener; being static, it stays valid after this function
    // returns.
    static const int listener = 0;
    UIRootLua::onWindowBuilt.Add(&listener, [](engine::Node& window) {
        using engine::Search;
        // Logs only when a window has LuaBindData below it but no LuaBindInit below or above; an
        // init on a parent is enough.
        if (window.GetBelow<LuaBindData>(Search::All) && !window.GetBelow<LuaBindInit>(Search::All) &&
            !window.GetAbove<LuaBindInit>())
            Logger::Error("{0}: its root needs a LuaBindInit, or no widget gets a value", window.Path());
    });
}

}  // namespace client
