/*
 * Declares the table that offers the world map to scripts.
 */
#pragma once

namespace client {

struct HostTable;

extern const HostTable WorldMapFunctions;

}  // namespace client
