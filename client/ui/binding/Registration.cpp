#include "client/ui/binding/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/text/ExpressionHelper.h"
#include "client/ui/binding/ListBindings.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaBindInit.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "client/ui/binding/LuaInputBinding.h"
#include "client/ui/binding/LuaPercent.h"
#include "client/ui/binding/LuaTimeDiff.h"
#include "client/ui/binding/ObjectBindings.h"
#include "client/ui/binding/ScriptFunctions.h"
#include "client/ui/binding/TargetBindingProperty.h"
#include "client/ui/binding/WidgetBindings.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/widget/WidgetHooks.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

void RegisterBindings(engine::Types& types) {
    types.Add<TargetBindingProperty>("TargetBindingProperty");
    types.Add<LuaBindData>("LuaBindData");
    types.Add<LuaBindCell>("LuaBindCell");
    types.Add<LuaBindIndex>("LuaBindIndex");
    types.Add<LuaBindRoot>("LuaBindRoot");
    types.Add<LuaBindInit>("LuaBindInit");
    types.Add<LuaInputForwarder>("LuaInputForwarder");
    types.Add<LuaInputBinding>("LuaInputBinding");
    types.Add<LuaInputBindingCellIndex>("LuaInputBindingCellIndex");
    types.Add<LuaPercent>("LuaPercent");
    types.Add<LuaTimeDiff>("LuaTimeDiff");
    LuaBinder::Provide(BindingFunctions);
    ProvideWidgetBindings();
    ProvideObjectBindings();
    ProvideListBindings();

    engine::WidgetHooks::Current().playerName = [] { return ExpressionHelper::MyName; };
    engine::WidgetHooks::Current().checkNameBox = [](char32_t character) {
        return LuaInputBinding::CheckInputBox(character, "UI_FontLimit.NameBoxLimit");
    };
}

}  // namespace client
