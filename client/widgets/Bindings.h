#pragma once

namespace client {

/// What scripts can bind in the widgets of this folder.
void ProvideSliderBindings();
void ProvideTextBindings();
void ProvideEffectBindings();

}  // namespace client
