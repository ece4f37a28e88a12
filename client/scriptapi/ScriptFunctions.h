#pragma once

namespace client {

struct HostTable;

/// Rows of EngineFunction: files, dates, settings, random numbers and rows of the tables.
extern const HostTable GeneralFunctions;
/// Rows of EngineFunction that wait for parts of the client which are not there yet: each logs that.
extern const HostTable MissingFunctions;

}  // namespace client
