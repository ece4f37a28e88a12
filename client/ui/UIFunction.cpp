/*
 * Lets scripts call three methods of the UI root. Each entry looks up UIRootLua::Instance when it
 * is called, so a replaced root is picked up, but one must exist by then.
 */
#include "client/ui/UIFunction.h"

#include "client/lua/HostTable.h"
#include "client/ui/UIRootLua.h"

namespace client {

const HostTable UIFunction = {
    "UIFunction",
    OnError::Raise,
    {
        // UIFunction.ShowNetBlcok(show)
        {"ShowNetBlcok", [](bool show) { UIRootLua::Instance->ShowNetBlcok(show); }},
        // UIFunction.ShowBlcokImage()
        {"ShowBlcokImage", [] { UIRootLua::Instance->ShowBlcokImage(); }},
        // UIFunction.OnChangeUICameraVertical(vertical)
        {"OnChangeUICameraVertical", [](bool vertical) { UIRootLua::Instance->OnChangeUICameraVertical(vertical); }},
    }};

}  // namespace client
