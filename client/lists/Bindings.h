#pragma once

namespace client {

/// What scripts can bind in the lists of this folder.
void ProvideGridBindings();

}  // namespace client
