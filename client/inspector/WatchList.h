#pragma once

#include "client/inspector/WatchData.h"
#include "engine/math/Types.h"
#include "engine/object/Array.h"

namespace client {

class MemberDrawer;

/// Shows the watched properties, whatever is selected.
class WatchList {
public:
    void Draw(const engine::Array<WatchData>& watchDatas, MemberDrawer& members);

private:
    glm::vec2 watchScrollPos{0};
};

}  // namespace client
