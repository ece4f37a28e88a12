#pragma once

namespace client {

struct HostTable;

/// Rows of EngineFunction: files, dates, settings, random numbers and rows of the tables.
extern const HostTable GeneralFunctions;

}  // namespace client
