#pragma once

#include <boost/describe/class.hpp>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Types.h"

namespace engine {
class WidgetSlider;
class WidgetSprite;
}  // namespace engine

namespace client {

/// How full a bar looks at one value.
struct KeyPoint {
    float Key = 0;
    float Value = 0;

    BOOST_DESCRIBE_CLASS(KeyPoint, (), (Key, Value), (), ())
};

/// Shows a value on the slider beside it through key points, as on a bar whose marks are not evenly spaced.
class UISliderControl : public engine::Component {
public:
    /// The key points, which begin at (0, 0) and end at (1, 1) unless they say otherwise.
    std::vector<KeyPoint> KeyPointList;

    float Value() const { return mValue; }
    void SetValue(float value);

    static void DescribeProperties(engine::PropertyList<UISliderControl>& list);

protected:
    void OnCreate() override;
    void OnEdited() override { SetValue(mValue); }

private:
    engine::Ref<engine::WidgetSlider> mUISlider;
    float mValue = 0;

    BOOST_DESCRIBE_CLASS(UISliderControl, (Component), (KeyPointList), (), (mValue))
};

/// A mark that stands at some place along a bar.
class UISliderPos : public engine::Component {
public:
    engine::Ref<engine::WidgetSprite> sliderSprite;

    void SetValueToSliderPos(float value);

private:
    BOOST_DESCRIBE_CLASS(UISliderPos, (Component), (sliderSprite), (), ())
};

}  // namespace client
