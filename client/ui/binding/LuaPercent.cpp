/*
 * Each frame turns the time left until an end moment into a fill share and a number of seconds,
 * until none is left.
 */
#include "client/ui/binding/LuaPercent.h"

#include "engine/run/Clock.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

void LuaPercent::SetMaxData(float max) {
    maxData = max;
    Restart();
}

void LuaPercent::SetNowData(float now) {
    nowData = now;
    Restart();
}

void LuaPercent::Restart() {
    // OnFrame divides by maxData, so the display stops without a positive one.
    if (maxData <= 0)
        isActive = false;
    else if (engine::Time().game < nowData)
        isActive = true;
}

void LuaPercent::OnFrame() {
    if (!isActive) return;
    const double left = nowData - engine::Time().game;
    if (left <= 0) return SetActive(false);
    // With 3.2 of 10 seconds left, the fill is 0.32 and the text "4".
    for (const auto& sprite : Sprites) sprite->SetFillAmount(static_cast<float>(left / maxData));
    if (second) second->SetText(std::to_string(static_cast<int>(left) + 1));
}

}  // namespace client
