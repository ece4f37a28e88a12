/*
 * Turns the end of a tutorial drag into script calls. The base class runs the shared course: the
 * start, a move beside the finger, then Drop before the widget's own release. Each subclass has
 * its own Drop, which casts a ray from the touch through the UI layer and searches the hits for
 * its kind of target. Fighters and tower cells report nothing when no target is found, while
 * GuidFubenCellDropItem calls a given DragEndFunc in either case.
 */
#include "client/guide/GuideDrags.h"

#include "client/core/GameLayer.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/events/ButtonForwarders.h"
#include "engine/object/Node.h"
#include "engine/physics/Casts.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetSprite.h"

namespace client {
namespace {

/// Everything of the windows under the finger, the nearest first.
std::vector<engine::RayHit> UnderFinger() {
    const auto ray = engine::WidgetCamera::MainCamera()->ScreenToRay(engine::WidgetCamera::CurrentTouch().position);
    return engine::CastAll(ray, 100, GAMELAYER::Mask(GAMELAYER::UI));
}

}  // namespace

// A finger at (100, 40) in the node's own space moves it to (50, 20); another call halves the
// distance that is left.
void GuideDragItem::MoveTowardsFinger() {
    GetNode().SetPosition(GetNode().ToWorld(TouchIn(GetNode()) * glm::vec3(0.5f, 0.5f, 0)));
}

void GuideDragItem::OnDragDropStart() {
    WidgetDragDropItem::OnDragDropStart();
    MoveTowardsFinger();
    GetNode().SetLocalScale(glm::vec3(1));
    if (!DragBeginFunc.empty()) mBegin.CallOrTell(&GetNode(), DragBeginFunc, Index);
}

void GuideDragItem::OnDragDropRelease(engine::Ref<engine::Node> surface) {
    const engine::Ref<GuideDragItem> self = this;
    Drop();
    // The scripts may have taken it away.
    if (self) WidgetDragDropItem::OnDragDropRelease(surface);
}

void GuidFightCellDragDropItem::OnDragDropStart() {
    GuideDragItem::OnDragDropStart();
    if (GetNode().ChildCount() > 0) GetNode().Child(0)->SetActive(true);
}

void GuidFightCellDragDropItem::OnDragDropMove(glm::vec2 delta) {
    GuideDragItem::OnDragDropMove(delta);
    MoveTowardsFinger();
}

void GuidFightCellDragDropItem::Drop() {
    for (const auto& hit : UnderFinger()) {
        const auto button = hit.collider->GetNode().Get<Ui2LuaButtonPos>();
        if (!button) continue;
        // The nearest position button decides: if it has no target the search ends, and those
        // behind it are not tried.
        if (!button->target) return;
        // The tutorial's copy of a fighter has been told.
        if (const int cell = CellIndexOf(GetNode().GetAbove<LuaBindIndex>()); cell != -1) Index = cell;
        const glm::vec3 place = TouchIn(*button->target);
        mEnd.CallOrTell(&GetNode(), DragEndFunc, Index, place.x, place.y, place.z);
        return;
    }
}

void GuidFubenCellDropItem::OnDragDropMove(glm::vec2 delta) {
    GuideDragItem::OnDragDropMove(delta);
    MoveTowardsFinger();
}

void GuidFubenCellDropItem::Drop() {
    // Taken before DragEndFunc, whose scripts may remove what was hit; hence the test for a null
    // collider below.
    const auto hits = UnderFinger();
    if (!DragEndFunc.empty()) mEnd.CallOrTell(&GetNode(), DragEndFunc, Index);
    for (const auto& hit : hits) {
        if (!hit.collider || hit.collider->GetNode().Name().find("Container") == std::string::npos) continue;
        const glm::vec3 place = hit.collider->GetNode().ToLocal(hit.point);
        if (!DragEndHitFunc.empty()) mHit.CallOrTell(&GetNode(), DragEndHitFunc, Index, place.x, place.y);
        return;
    }
}

void TowerCellDragDropItem::OnDragDropStart() {
    if (const auto sprite = GetNode().Get<engine::WidgetSprite>()) {
        std::string name = sprite->SpriteName();
        // "a_R_b" becomes "a_N_b"; a name without the mark stays as it is.
        if (const auto mark = name.find("_R_"); mark != std::string::npos) name.replace(mark, 3, "_N_");
        sprite->SetSpriteName(name);
    }
    GuideDragItem::OnDragDropStart();
}

void TowerCellDragDropItem::Drop() {
    for (const auto& hit : UnderFinger())
        if (const auto cell = hit.collider->GetNode().Get<Ui2LuaButtonBindCellIndex>()) {
            if (!DragEndFunc.empty())
                mEnd.CallOrTell(&GetNode(), DragEndFunc, Index, CellIndexOf(cell->bindIndex), cell->Index2);
            // Stands outside the test, so the nearest cell button ends the search even when
            // DragEndFunc is empty.
            return;
        }
}

}  // namespace client
