#pragma once

namespace client {

/// Fills in what the lower parts of the client call in the higher ones. Once, before the first scene.
void ConnectParts();

}  // namespace client
