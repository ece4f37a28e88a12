#pragma once

#include <vector>

#include "engine/widget/WidgetProgressBar.h"

namespace engine {
class WidgetLabel;
}

namespace client {

/// A bar whose value counts how often it was full: 2.5 is two whole ones and a half.
class UISliderLoop : public engine::WidgetSlider {
public:
    /// Bar lengths in a second.
    float Speed = 1;
    /// A whole number ends with an empty bar, not with a full one.
    bool needtozero = false;
    engine::Ref<engine::WidgetLabel> ScheduleLabel;

    float TargetValue() const { return mTargetValue; }
    void SetTargetValue(float value);
    float MoveValue() const { return mMoveValue; }
    /// Shows the value at once.
    void SetMoveValue(float value);
    const std::vector<int>& MaxValueList() const { return mMaxValueList; }
    /// The maximum of each round, for the label.
    void SetMaxValueList(std::vector<int> list);
    int CurIndex() const { return mCurIndex; }
    void SetCurIndex(int index) { mCurIndex = index; }

    static void DescribeProperties(engine::PropertyList<UISliderLoop>& list) {
        list.Add<&UISliderLoop::TargetValue, &UISliderLoop::SetTargetValue>("TargetValue");
        list.Add<&UISliderLoop::MoveValue, &UISliderLoop::SetMoveValue>("MoveValue");
        list.Add<&UISliderLoop::CurIndex, &UISliderLoop::SetCurIndex>("CurIndex");
    }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Arrive(int roundBefore, int direction);
    void RefreshLabel();

    float mTargetValue = 0;
    float mMoveValue = 0;
    std::vector<int> mMaxValueList;
    int mCurIndex = 0;

    BOOST_DESCRIBE_CLASS(UISliderLoop, (WidgetSlider), (Speed, needtozero, ScheduleLabel), (), ())
};

}  // namespace client
