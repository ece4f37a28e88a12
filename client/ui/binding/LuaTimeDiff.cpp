/*
 * Writes the time left until a stored moment into a label, at once when it is set and then with
 * every 15th frame until the moment has passed.
 */
#include "client/ui/binding/LuaTimeDiff.h"

#include "engine/base/Format.h"
#include "engine/widget/WidgetLabel.h"

namespace client {

void LuaTimeDiff::SetTime(int diffTime, const std::string& format) {
    // A wrong format throws here, and not again with each refresh.
    engine::Format(format, {""});
    formatStr = format;
    overTime = engine::DateTime::Now() + diffTime * engine::DateTime::TicksPerSecond;
    ShowTime();
}

std::string LuaTimeDiff::GetDiffTime() {
    const std::int64_t ticks = overTime - engine::DateTime::Now();
    // Each refresh decides here whether OnFrame goes on, and a new future moment in SetTime starts
    // it again.
    isClose = ticks < 0;
    const std::int64_t seconds = isClose ? 0 : ticks / engine::DateTime::TicksPerSecond;
    if (seconds < 60) return engine::Format("{0}s", {seconds});
    const std::int64_t minutes = seconds / 60, hours = minutes / 60;
    if (hours == 0) return engine::Format("{0}m:{1}s", {minutes, seconds % 60});
    // 3725 seconds make 62 minutes and 1 hour, shown as "1h:2m"; the 5 seconds left over are
    // dropped.
    if (hours < 24) return engine::Format("{0}h:{1}m", {hours, minutes % 60});
    return engine::Format("{0}d:{1}h", {hours / 24, hours % 24});
}

void LuaTimeDiff::OnFrame() {
    constexpr int FramesBetween = 15;
    if (isClose || ++updateindex < FramesBetween) return;
    updateindex = 0;
    ShowTime();
}

void LuaTimeDiff::ShowTime() {
    lable->SetText(engine::Format(formatStr, {GetDiffTime()}));
}

}  // namespace client
