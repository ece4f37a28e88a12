/*
 * Plays a bar through a list of levels that comes as text. SetSliderValue reads the text and
 * either sets the bar at once or hands over to Play, which works out the step and starts the
 * repeated Tick. Tick moves the bar, lets NextLevel change levels, and at the end stops itself and
 * calls the closing script. A second sprite shows the final value from the start. The test
 * component feeds such texts to a bar.
 */
#include "client/widgets/UITarvoSlider.h"

#include <algorithm>
#include <cmath>

#include "client/core/Logger.h"
#include "client/lua/TarvoLua.h"
#include "client/widgets/UISliderNormal.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/object/Node.h"
#include "engine/run/Calls.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {
namespace {

constexpr float TickSeconds = 0.02f;

}  // namespace

void UITarvoSlider::SetSliderValue(const std::string& text) {
    // Stops a running animation first, even if the text is then refused; its closing script is not
    // called in that case.
    engine::CancelCalls(this, "Tick");
    const auto parts = engine::Split(text, ',');
    if (parts.size() < 3) return;
    std::vector<double> numbers;
    for (const std::string& part : parts) {
        const auto number = engine::ParseReal(part);
        if (!number) return Logger::Error("{0}: there is no value in \"{1}\"", Description(), text);
        numbers.push_back(*number);
    }
    // Beyond its ends the bar would never arrive.
    const float value = engine::Clamp01(static_cast<float>(numbers[0]));
    const int type = engine::ToInt32(numbers[1]);
    if (type < -1 || type > 1) return engine::LogError("slider动画参数类型不对");
    mMaxValueList.clear();
    for (std::size_t i = 2; i < numbers.size(); ++i) mMaxValueList.push_back(engine::ToInt32(numbers[i]));
    if (type == 0) {
        // Only the first maximum counts here, and no script is called. An old mCurIndex does no
        // harm, because RefreshLabel limits it to the list.
        mMaxValueList.resize(1);
        SetValue(value);
        if (ForegroundChangeDelay) ShowPart(*ForegroundChangeDelay, value);
    } else {
        mCurIndex = 0;
        const int levels = static_cast<int>(mMaxValueList.size());
        // With one level the sign of HOW is ignored: from 0.8 to 0.3 the bar runs down even if HOW
        // is 1.
        isDel = levels == 1 ? Value() > value : type == -1;
        Play(levels, value);
    }
    RefreshLabel();
}

void UITarvoSlider::Play(int levels, float value) {
    playNums = levels;
    mOverflow = value;
    mSpeed = Speed * TickSeconds;
    if (ControlType == eControlType::TimeLimit) {
        const float inLastLevel = isDel ? Value() - value : value - Value();
        // The whole way, spread over the ticks in Speed seconds. Up from 0.5 through 3 levels to
        // 0.6 is 0.5 + 1 + 0.6 = 2.1 bar lengths, or 2 + 0.1; in 2 seconds that makes 0.021 a
        // tick.
        mSpeed = std::abs(static_cast<float>(levels - 1) + inLastLevel) * TickSeconds / Speed;
    }
    // Without a speed the scripts would wait for ever.
    if (!(mSpeed > 0)) mSpeed = 1;
    if (ForegroundChangeDelay) ShowPart(*ForegroundChangeDelay, value);
    engine::CallRepeatedly(this, "Tick", 0, TickSeconds);
}

void UITarvoSlider::Tick() {
    if (playNums <= 0) {
        // Cancelled before the script is called, since the script may start a new animation, which
        // a later cancel would stop.
        engine::CancelCalls(this, "Tick");
        // The last step may have gone too far.
        SetValue(mOverflow);
        RefreshLabel();
        if (!ChangeOverCallLua.empty()) TarvoLua::instance().CallLua(ChangeOverCallLua);
        return;
    }
    // Levels before the last run to the full or empty end. For "0.6,1,100,200,300" the bar fills
    // twice, starts from 0 each time, and then stops at 0.6.
    const float end = playNums == 1 ? mOverflow : isDel ? 0 : 1;
    if (isDel ? Value() > end : Value() < end) {
        SetValue(Value() + (isDel ? -mSpeed : mSpeed));
    } else if (playNums == 1) {
        // This moves the index one past the list. The next tick finds no level left and finishes.
        ++mCurIndex;
        --playNums;
    } else {
        NextLevel();
    }
    RefreshLabel();
}

void UITarvoSlider::NextLevel() {
    // The counters and the bar already stand in the new level when the script runs. The last level
    // does not come through here, so it calls only the closing script.
    ++mCurIndex;
    --playNums;
    SetValue(isDel ? 1 : 0);
    if (!LevelUpCallLua.empty()) TarvoLua::instance().CallLua(LevelUpCallLua);
}

void UITarvoSlider::RefreshLabel() {
    if (!ScheduleLabel || ScheduleFormat.empty() || mMaxValueList.empty()) return;
    const auto last = static_cast<int>(mMaxValueList.size()) - 1;
    const int maximum = mMaxValueList[static_cast<std::size_t>(std::clamp(mCurIndex, 0, last))];
    // Halves go to the even number: 12.5 percent is shown as 12.
    const auto whole = [](float amount) { return engine::ToInteger(engine::RoundToEven(amount)); };
    ScheduleLabel->SetText(
        engine::Format(ScheduleFormat, {whole(Value() * 100), whole(Value() * static_cast<float>(maximum)), maximum}));
}

void UITarvoSlider::DescribeProperties(engine::PropertyList<UITarvoSlider>& list) {
    list.Add<&UITarvoSlider::CurIndex, &UITarvoSlider::SetCurIndex>("CurIndex");
}

void TarvoSliderTest::OnStart() {
    if (!slider) slider = GetNode().Get<UITarvoSlider>();
}

void TarvoSliderTest::TestString1() {
    if (!TestString.empty()) slider->SetSliderValue(TestString);
}

}  // namespace client
