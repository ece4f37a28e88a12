/*
 * Passes the text of an input to script functions, through a Tell that each subclass writes with
 * its own arguments. OnCreate makes the first call with the starting text. After that, oldStr
 * decides whether EndEditor and the ChangeStr of a cell's input have anything new to tell.
 * Submitting goes past that check and reads the input itself.
 */
#include "client/ui/binding/LuaInputBinding.h"

#include "client/core/Logger.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "engine/object/Node.h"
#include "engine/widget/WidgetInput.h"

namespace client {

void LuaInputForwarder::OnCreate() {
    if (endEditorFuncName.empty()) endEditorFuncName = funcName;
    if (oldStr.empty()) {
        oldStr = GetPlaceholder();
        const auto input = GetNode().Get<engine::WidgetInput>();
        // A password must not reach the log.
        if (!input || input->inputType != engine::WidgetInput::InputType::Password) Logger::Debug("{0}", oldStr);
    }
    Tell(mFunction, funcName, oldStr, true);
}

std::string LuaInputForwarder::GetPlaceholder() const {
    const auto input = GetNode().Get<engine::WidgetInput>();
    return input ? input->Value() : std::string();
}

// Compares and stores in one step, so a second event with the same text gives false.
bool LuaInputForwarder::Remember(const std::string& str) {
    if (str == oldStr) return false;
    oldStr = str;
    return true;
}

void LuaInputForwarder::EndEditor(std::string str) {
    if (Remember(str)) Tell(mEndFunction, endEditorFuncName, str, false);
}

void LuaInputBinding::OnCreate() {
    // The call for the start is made before the submit handler is added.
    LuaInputForwarder::OnCreate();
    const engine::Ref<LuaInputBinding> self = this;
    if (const auto input = GetNode().Get<engine::WidgetInput>())
        input->onSubmit.push_back(std::function<void()>([self] { self->Limitwords(); }));
}

void LuaInputBinding::Limitwords() {
    // The same text submitted twice is told twice, as oldStr is not compared here.
    if (GetNode().Get<engine::WidgetInput>() && !funcName.empty()) Tell(mFunction, funcName, GetPlaceholder(), false);
}

void LuaInputBinding::Tell(ProxyLuaCall& call, const std::string& function, const std::string& str, bool isStart) {
    call.CallOrTell(&GetNode(), function, str, isStart);
}

bool LuaInputBinding::CheckInputBox(char32_t ch, const std::string& funcName) {
    LuaState* scripts = LuaManager::State();
    TarvoLua::instance().TellIfMissing(funcName);
    const ScriptFunction function = TarvoLua::instance().GetFunction(funcName);
    // Without scripts this ends with false before Ask is reached.
    return scripts && scripts->Ask(function, {" ProtectedLuaCall FuncName={0} ex={1}", funcName}, static_cast<int>(ch));
}

int LuaInputBindingCellIndex::GetBindCellIndex() const {
    return bindIndex ? bindIndex->GetIndex() : -1;
}

void LuaInputBindingCellIndex::ChangeStr(std::string str) {
    if (Remember(str)) Tell(mFunction, funcName, str, false);
}

void LuaInputBindingCellIndex::Tell(ProxyLuaCall& call, const std::string& function, const std::string& str,
                                    bool isStart) {
    // The index is read for each call, not kept from the start.
    call.CallOrTell(&GetNode(), function, GetBindCellIndex(), str, isStart);
}

}  // namespace client
