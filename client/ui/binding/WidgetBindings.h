#pragma once

namespace client {

/// Texts, sprites, textures and the basic widgets of a window can be bound.
void ProvideWidgetBindings();

}  // namespace client
