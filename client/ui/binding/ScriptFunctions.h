#pragma once

namespace client {

struct HostTable;

/// Rows of EngineFunction: new values for what is bound.
extern const HostTable BindingFunctions;

}  // namespace client
