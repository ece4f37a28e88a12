/*
 * Declares one constant host table; the forward declaration spares includers its full type.
 */
#pragma once

namespace client {

struct HostTable;
extern const HostTable TimelineFunction;

}  // namespace client
