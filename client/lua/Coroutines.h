#pragma once

struct lua_State;

namespace client {

/// Replaces coroutine.resume and coroutine.wrap by ones that count how many coroutines stand inside each other. The
/// interpreter does not, and without end they would use up the native stack. `count` must live as long as the state.
void LimitCoroutines(lua_State* state, int& count);

}  // namespace client
