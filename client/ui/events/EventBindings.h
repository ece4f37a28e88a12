#pragma once

namespace client {

/// Properties of the forwarders can be bound.
void ProvideEventBindings();

}  // namespace client
