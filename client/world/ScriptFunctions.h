#pragma once

namespace client {

struct HostTable;

extern const HostTable WorldMapFunctions;

/// What scripts bind in a window moves the maps.
void ProvideMapBindings();

}  // namespace client
