#pragma once

namespace client {

/// Registers the bindings of this folder's lists.
void ProvideGridBindings();

}  // namespace client
