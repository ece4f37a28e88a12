/*
 * Enters the cell's node into its group's shared renderer when it is enabled and takes it out when
 * it is disabled.
 */
#include "client/field/FightCellShadow.h"

#include "client/render/BatchedShadowRender.h"
#include "engine/object/Node.h"

namespace client {

void FightCellShadow::OnEnable() {
    if (batchedFightCellShadowRender) batchedFightCellShadowRender->Add(&GetNode(), sizeX, sizeZ);
}

void FightCellShadow::OnDisable() {
    if (batchedFightCellShadowRender) batchedFightCellShadowRender->Remove(&GetNode());
}

}  // namespace client
