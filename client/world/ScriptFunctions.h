#pragma once

namespace client {

struct HostTable;

extern const HostTable WorldMapFunctions;

/// Registers the bindings by which windows move the maps.
void ProvideMapBindings();

}  // namespace client
