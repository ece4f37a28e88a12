/*
 * Calls a script function for each moment in the life of a node.
 */
#include "client/ui/events/UiCommen.h"

#include "client/ui/binding/LuaBindManager.h"

namespace client {

void UiCommen::OnStart() {
    Tell(Start);
    LuaBindManager::Flush2Lua();
}

void UiCommen::Tell(Moment moment) {
    static constexpr const char* names[] = {"_Awake", "_Start", "_Update", "_OnEnable", "_OnDisable", "_OnDestroy"};
    const int bit = 1 << moment;
    // Start is 1, so its bit is 2: once the call fails, flag keeps that bit and later calls are
    // skipped.
    if (!(flag & bit) && !mFunctions[moment].Call(luaName + names[moment])) flag |= bit;
}

}  // namespace client
