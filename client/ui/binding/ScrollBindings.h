#pragma once

namespace client {

/// List cells, scroll views and sliders can be bound.
void ProvideScrollBindings();

}  // namespace client
