#pragma once

namespace client {

struct HostTable;

/// Rows of EngineFunction: loading screens, and what is loaded behind them.
extern const HostTable LoadingFunctions;

}  // namespace client
