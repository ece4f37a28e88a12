#pragma once

namespace client {

struct HostTable;

/// Through which scripts change the scenes.
extern const HostTable SceneFunction;

}  // namespace client
