#pragma once

namespace client {

/// List cells, scroll views and sliders can be bound.
void ProvideListBindings();

}  // namespace client
