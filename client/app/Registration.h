#pragma once

namespace client {

/// Makes all types and kinds of assets known that templates of the client may name. Harmless when called again.
void RegisterEverything();

}  // namespace client
