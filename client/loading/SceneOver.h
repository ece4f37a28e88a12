#pragma once

namespace client {

/// Connects scenes with Preloads: once a set of scenes stands, the assets of its fight are loaded, and then the scripts
/// are told. To be called once, at start-up.
void ConnectLoading();

}  // namespace client
