#pragma once

namespace client {

/// Makes known what templates and scripts may name: types, kinds of assets, functions and bound properties. Harmless
/// when called again.
void RegisterEverything();

}  // namespace client
