#pragma once

#include <string>
#include <string_view>

#include "client/lua/HostCall.h"

namespace client {

/// The bytes of a message that a script wrote as a table. Throws for a field that the class does not have.
std::string EncodeTable(const std::string& className, TableValue table);

/// Calls a global function with a received message and the numbers of its frame. Whatever fails is logged.
void NetCall2Lua(const std::string& funcName, int funcId, int msgType, int pId, int error, const std::string& className,
                 std::string_view payload);

/// Calls a global function with the class name and the message. Its own errors are dropped; a message that cannot be
/// decoded throws.
void PushFunction2Lua(const std::string& funcName, const std::string& className, std::string_view payload);

}  // namespace client
