#include "client/lists/StrongIconMove.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/widget/WidgetSprite.h"
#include "engine/widget/WidgetTweens.h"

namespace client {

using engine::Node;
using engine::Ref;

void StrongIconMove::OnFrame() {
    if (canAddCount > 0 && IsStartFree()) AddOrRefreshOneCellMove(true);
}

bool StrongIconMove::IsStartFree() const {
    const glm::vec3 start = GetNode().ToLocal(moveCell->Position());
    return std::ranges::none_of(lsitMoveCell, [&](const Ref<Node>& flight) {
        return flight && flight->Active() && glm::distance(flight->LocalPosition(), start) < minDiff;
    });
}

void StrongIconMove::AddOrRefreshOneCellMove(bool isAdd) {
    if (!moveCell || !target) return;
    if (!IsStartFree()) {
        if (!isAdd) ++canAddCount;
        return;
    }
    if (isAdd) --canAddCount;
    const auto idle =
        std::ranges::find_if(lsitMoveCell, [](const Ref<Node>& flight) { return flight && !flight->Active(); });
    const Ref<Node> flight = idle == lsitMoveCell.end() ? NewFlight() : *idle;
    const auto icon = flight->GetBelow<engine::WidgetSprite>(engine::Search::All);
    if (const auto shown = moveCell->Get<engine::WidgetSprite>(); icon && shown) {
        icon->SetAtlas(shown->uiAtlas());
        icon->SetSpriteName(shown->SpriteName());
    }
    flight->SetActive(true);
    for (const auto& tween : flight->GetAllBelow<engine::WidgetTweener>()) {
        tween->SetEnabled(true);
        tween->ResetPlay();
    }
}

Ref<Node> StrongIconMove::NewFlight() {
    const Ref<Node> flight = engine::NewNode("OneMoveCell", GetNode());
    const Ref<Node> icon = engine::Instantiate(*moveCell, flight);
    icon->SetName("moveCell");
    icon->SetLocalPosition(glm::vec3(0));
    icon->SetActive(true);
    if (const auto widget = icon->Get<engine::Widget>()) widget->SetDepth(widget->Depth() + 10);

    const auto shrink = icon->GetOrAdd<engine::WidgetTweenScale>();
    shrink->to = glm::vec3(finalScale);
    shrink->duration = moveTime;
    const auto fly = flight->Add<engine::WidgetTweenTransform>();
    fly->from = moveCell;
    fly->to = target;
    fly->duration = moveTime;
    fly->onFinished.emplace_back([flight] {
        if (flight) flight->SetActive(false);
    });
    lsitMoveCell.push_back(flight);
    return flight;
}

void StrongIconMove::clearAdd() {
    canAddCount = 0;
    for (const auto& flight : lsitMoveCell)
        if (flight) flight->SetActive(false);
}

}  // namespace client
