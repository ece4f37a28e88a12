#pragma once

#include <boost/describe/enum.hpp>
#include <string>
#include <vector>

#include "engine/widget/WidgetProgressBar.h"

namespace engine {
class WidgetLabel;
class WidgetSprite;
}  // namespace engine

namespace client {

/// A bar that runs through several levels, such as experience: full, then empty again, until it stands in the last one.
class UITarvoSlider : public engine::WidgetSlider {
public:
    enum class eControlType { SpeedLimit, TimeLimit };
    BOOST_DESCRIBE_NESTED_ENUM(eControlType, SpeedLimit, TimeLimit)

    /// Bar lengths in a second, or the seconds for the whole way.
    float Speed = 1;
    eControlType ControlType = eControlType::SpeedLimit;
    // Script functions without arguments: a level is through; the bar stands.
    std::string LevelUpCallLua, ChangeOverCallLua;
    /// The format of the label: {0} is the percentage, {1} the amount, {2} the maximum of the level.
    std::string ScheduleFormat;
    engine::Ref<engine::WidgetLabel> ScheduleLabel;
    /// Shows the last value at once; the bar follows.
    engine::Ref<engine::WidgetSprite> ForegroundChangeDelay;

    /// "VALUE,HOW,MAX,…" with the maximum of each level on the way. HOW is 0 at once, 1 up, -1 down; with one level the
    /// bar takes the direct way.
    void SetSliderValue(const std::string& text);

    int CurIndex() const { return mCurIndex; }
    void SetCurIndex(int index) { mCurIndex = index; }

    static void DescribeProperties(engine::PropertyList<UITarvoSlider>& list);

private:
    void Play(int levels, float value);
    void Tick();
    /// The next level begins, at its start.
    void NextLevel();
    void RefreshLabel();

    std::vector<int> mMaxValueList;
    int mCurIndex = 0;
    bool isDel = false;
    /// Levels still to play.
    int playNums = 0;
    /// Where the bar ends in the last one.
    float mOverflow = 0;
    /// Bar lengths in a tick.
    float mSpeed = 0;

    BOOST_DESCRIBE_CLASS(UITarvoSlider, (WidgetSlider),
                         (Speed, ControlType, LevelUpCallLua, ChangeOverCallLua, ScheduleFormat, ScheduleLabel,
                          ForegroundChangeDelay, SetSliderValue),
                         (), (Tick))
};

/// Tries the bar beside it from a button.
class TarvoSliderTest : public engine::Component {
public:
    std::string TestString;

    void TestString1();
    void Test1() { slider->SetSliderValue("0.1,0,100"); }
    void Test2() { slider->SetSliderValue("0.7,0,100"); }
    void Test3() { slider->SetSliderValue("0.6,1,100,200,300"); }

protected:
    void OnStart() override;

private:
    engine::Ref<UITarvoSlider> slider;

    BOOST_DESCRIBE_CLASS(TarvoSliderTest, (Component), (TestString, TestString1, Test1, Test2, Test3), (), (slider))
};

}  // namespace client
