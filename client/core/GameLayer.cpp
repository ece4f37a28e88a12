/*
 * Hands the whole table of layer names to the engine, in order.
 */
#include "client/core/GameLayer.h"

#include "engine/object/Layers.h"

namespace client {

void GAMELAYER::Register() {
    engine::SetLayerNames({Names.begin(), Names.end()});
}

}  // namespace client
