/*
 * Passes the new value of a popup list or slider to a script function, after checking that the
 * node has such a widget and that a function is named.
 */
#include "client/ui/events/TouchForwarders.h"

#include "client/core/Logger.h"
#include "engine/object/Node.h"
#include "engine/widget/WidgetPopupList.h"
#include "engine/widget/WidgetProgressBar.h"

namespace client {

void Ui2LuaPopList::OnPopListChange() {
    const auto list = GetNode().Get<engine::WidgetPopupList>();
    if (!list) return;
    if (OnValueChangeLuaName.empty()) return Logger::Error("PopList luaFunc is null");
    mFunction.CallOrTell(&GetNode(), OnValueChangeLuaName, list->Value());
}

void Ui2LuaSlider::OnSliderValueChange() {
    const auto bar = engine::WidgetProgressBar::current;
    // The node's slider is only checked for; the value comes from the current bar.
    if (!bar || !GetNode().Get<engine::WidgetSlider>()) return;
    if (OnValueChangeLuaName.empty()) return Logger::Error("Slider luaFunc is null");
    mFunction.CallOrTell(&GetNode(), OnValueChangeLuaName, bar->Value());
}

}  // namespace client
