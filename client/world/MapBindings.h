#pragma once

namespace client {

/// The directions in which the globe and the map turn can be bound.
void ProvideMapBindings();

}  // namespace client
