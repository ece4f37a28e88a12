#pragma once

namespace client {

/// The visibility, place and movements of objects can be bound.
void ProvideObjectBindings();

}  // namespace client
