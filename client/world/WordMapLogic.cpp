/*
 * Aims a map camera at a point, and in each frame passes a finished tap on to the map cell under
 * the pointer.
 */
#include "client/world/WordMapLogic.h"

#include "client/core/GameLayer.h"
#include "client/world/WorldMapCellClick.h"
#include "engine/input/Input.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/render/Camera.h"

namespace client {

void WordMapLogic::TestLookAt(glm::vec3 pos) {
    if (!MyMapCamera) return;
    engine::Node& node = MyMapCamera->GetNode();
    node.SetRotation(engine::LookRotation(pos - node.Position()));
}

void WordMapLogic::OnFrame() {
    const engine::Pointer& pointer = engine::Input::Current().GetPointer();
    // A cancelled release is no tap, and a window under the pointer keeps the tap from the map.
    if (pointer.released && !pointer.cancelled && !WorldMapCellClick::IsWindowAt(pointer.position))
        WorldMapCellClick::ClickAt(pointer.position, GAMELAYER::Default);
}

}  // namespace client
