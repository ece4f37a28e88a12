#pragma once

#include <string>

namespace client {

// The special lines of the developers' console. Each function carries out lines of its own kind, and returns false for
// all others.

/// "**UI_Main.OnRest()" runs a script.
bool isLuaCommand(const std::string& line);
/// "##Define.bigVersion" writes a value into the log.
bool isDebugCommand(const std::string& line);
/// "!!gold,100" goes to a server, through the scripts.
bool isGmCommand(const std::string& line);

}  // namespace client
