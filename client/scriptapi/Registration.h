#pragma once

namespace client {

/// Functions for scripts.
void RegisterScriptApi();

}  // namespace client
