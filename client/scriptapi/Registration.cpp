/*
 * Offers the table of general functions to LuaBinder for the scripts.
 */
#include "client/scriptapi/Registration.h"

#include "client/lua/LuaBinder.h"
#include "client/scriptapi/ScriptFunctions.h"

namespace client {

void RegisterScriptApi() {
    LuaBinder::Provide(GeneralFunctions);
}

}  // namespace client
