#include "client/lists/StoreShelveLogic.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "client/lists/UITarvoGridLua.h"
#include "engine/object/World.h"
#include "engine/widget/WidgetPanel.h"

namespace client {

void StoreShelveLogic::InitShowPos() {
    const auto first = GetNode().FindPath("oneShelevs");
    if (!targetGrid || !targetPanel || !first) return;
    cellHight = targetGrid->cellHeight * targetGrid->ResolutionScale;
    // A height that is almost 0 counts as none: it would take shelves without end.
    if (!(cellHight >= 1)) return;
    const glm::vec2 view = targetPanel->ViewSize();
    const auto count = static_cast<std::size_t>(std::ceil(view.y / cellHight)) + 2;

    if (shelveList.empty()) shelveList = {first};
    for (; shelveList.size() > count; shelveList.pop_back()) engine::Destroy(shelveList.back());
    while (shelveList.size() < count) {
        shelveList.push_back(engine::Instantiate(*first, GetNode()));
        shelveList.back()->SetName("oneShelevs" + std::to_string(shelveList.size() - 1));
        shelveList.back()->SetLocalScale(glm::vec3(1));
    }
    for (const auto& shelf : shelveList)
        if (const auto widget = shelf->Get<engine::Widget>()) widget->SetWidth(static_cast<int>(view.x));
    recordDiff = targetGrid->diff;
    Place();
}

void StoreShelveLogic::OnFrame() {
    if (!targetGrid || shelveList.empty() || targetGrid->diff == recordDiff) return;
    recordDiff = targetGrid->diff;
    Place();
}

void StoreShelveLogic::Place() {
    const float top = targetPanel->ViewSize().y / 2;
    // The place of the first line; the first shelf in view is the highest one that may still be seen.
    float place = top - cellHight * (1 - DiffScale) + recordDiff;
    place -= cellHight * std::max(std::ceil((place - top) / cellHight - 0.5f), 0.0f);
    for (const auto& shelf : shelveList) {
        if (shelf) shelf->SetLocalPosition({0, place, 0});
        place -= cellHight;
    }
}

}  // namespace client
