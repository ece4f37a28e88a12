#pragma once

namespace client {

/// From now on a set of scenes that stands gets what its fight needs, and then the scripts hear of it. Once, at
/// start-up.
void ConnectLoading();

}  // namespace client
