/*
 * Runs a bar through several rounds towards a target, showing only the part within the present
 * round on the way. SetTargetValue sets the goal, OnFrame moves mMoveValue there and counts
 * mCurIndex, and Arrive ends the run. The index picks the maximum for the label.
 */
#include "client/widgets/UISliderLoop.h"

#include <cmath>

#include "client/widgets/UISliderNormal.h"
#include "engine/base/Numbers.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetLabel.h"

namespace client {
namespace {

/// Values that are nearer to each other count as equal.
constexpr float Near = 0.01f;

// Cuts towards zero: 2.5 gives 0.5, and -0.25 stays -0.25.
float PartIn(float value) {
    return value - std::trunc(value);
}

}  // namespace

void UISliderLoop::OnStart() {
    WidgetSlider::OnStart();
    SetMoveValue(mTargetValue);
}

void UISliderLoop::SetTargetValue(float value) {
    mTargetValue = value;
    RefreshLabel();
}

void UISliderLoop::SetMoveValue(float value) {
    mMoveValue = mTargetValue = value;
    RefreshLabel();
    SetValue(value);
}

void UISliderLoop::SetMaxValueList(std::vector<int> list) {
    mMaxValueList = std::move(list);
    mCurIndex = 0;
    // A new list starts at index 0, so whole rounds are dropped: 2.5 becomes 0.5.
    mMoveValue = mTargetValue = PartIn(mTargetValue);
    SetValue(mMoveValue);
}

void UISliderLoop::OnFrame() {
    const float way = mTargetValue - mMoveValue;
    if (std::abs(way) < Near) return;
    const int round = engine::ToInt32(mMoveValue), direction = way > 0 ? 1 : -1;
    const float step = Speed * engine::Time().delta;
    // The last step goes to Arrive, so the value cannot overshoot and swing back.
    if (std::abs(way) - step < Near) return Arrive(round, direction);
    mMoveValue += static_cast<float>(direction) * step;
    SetValue(PartIn(mMoveValue));
    const int roundNow = engine::ToInt32(mMoveValue);
    if (roundNow != round) mCurIndex += roundNow > round ? 1 : -1;
}

void UISliderLoop::Arrive(int roundBefore, int direction) {
    SetValue(needtozero ? PartIn(mTargetValue) : mTargetValue);
    // Both take what the bar holds, so the way left is 0 and OnFrame rests.
    mTargetValue = mMoveValue = Value();
    if (engine::ToInt32(Value()) == roundBefore) mCurIndex += direction;
    RefreshLabel();
}

void UISliderLoop::RefreshLabel() {
    if (mMaxValueList.empty()) return;
    const bool isInside = mCurIndex >= 0 && mCurIndex < std::ssize(mMaxValueList);
    // An index outside the list falls back to the first maximum.
    ShowAmount(ScheduleLabel, Value(), mMaxValueList[isInside ? static_cast<std::size_t>(mCurIndex) : 0]);
}

}  // namespace client
