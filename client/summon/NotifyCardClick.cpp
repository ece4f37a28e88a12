/*
 * Passes the place of the node itself, not of the finger, to the script function, converted when
 * the tap comes.
 */
#include "client/summon/NotifyCardClick.h"

#include "client/lua/TarvoLua.h"
#include "client/objects/UiPoint.h"
#include "engine/object/Node.h"

namespace client {

void NotifyCardClick::NotifyOneCardClick() {
    const glm::vec2 point = UiPointInUnits(GetNode().Position());
    TarvoLua::instance().CallLua(FuncName, Index, point.x, point.y);
}

}  // namespace client
