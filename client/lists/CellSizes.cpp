/*
 * Gives list cells a height that depends on what they show: the tallest active widget, or the
 * deepest level that has text. Heights are worked out on each call, so they follow changes to
 * widgets and texts.
 */
#include "client/lists/CellSizes.h"

#include <algorithm>

#include "engine/widget/WidgetLabel.h"

namespace client {

void AutoHeightCell::OnCreate() {
    if (!Widget) Widget = GetNode().Get<engine::Widget>();
}

float AutoHeightCell::GetHeight() const {
    int highest = 0;
    // Empty references and hidden widgets don't count; with none left the height is 0.
    for (const auto& widget : NodeList)
        if (widget && widget->GetNode().Active()) highest = std::max(highest, widget->Height());
    return float(highest);
}

engine::WidgetPivot AutoHeightCell::GetPivotType() const {
    return Widget ? Widget->Pivot() : engine::WidgetPivot::Center;
}

void MultilevelListView::SetContent(const std::string& text) {
    if (ThirdaryText) ThirdaryText->SetText(text);
}

float MultilevelListView::GetHeight() const {
    const auto says = [](const engine::Ref<engine::WidgetLabel>& label) { return label && !label->Text().empty(); };
    const auto heightOf = [](const engine::Ref<engine::Widget>& widget) { return widget ? widget->Height() : 0; };
    // The third level wins over the second, and the primary one is the fallback. A third label 40
    // high gives 5 + 20 = 25 by default.
    if (says(ThirdaryText)) return float(Textheight + ThirdaryText->Height() / 2);
    if (says(SecondaryText)) return float(heightOf(SecondaryBG) + SecondaryBGheight);
    return float(heightOf(PrimaryBG) + PrimaryBGheight);
}

}  // namespace client
