#pragma once

namespace client {

/// Registers the bindings of this folder's widgets.
void ProvideSliderBindings();
void ProvideTextBindings();
void ProvideEffectBindings();

}  // namespace client
