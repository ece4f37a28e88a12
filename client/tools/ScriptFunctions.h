/*
 * Declares the table of tool functions offered to Lua scripts.
 */
#pragma once

namespace client {

struct HostTable;

extern const HostTable ToolFunctions;

}  // namespace client
