/*
 * Maps a value through key points to the fill of a slider, and places a mark along a bar. OnCreate
 * finds the slider and sorts the points, which SetValue relies on; a value set earlier is kept and
 * applied then.
 */
#include "client/widgets/UISliderControl.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Log.h"
#include "engine/math/Space.h"
#include "engine/object/Node.h"
#include "engine/widget/WidgetProgressBar.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

void UISliderControl::OnCreate() {
    mUISlider = GetNode().Get<engine::WidgetSlider>();
    std::ranges::stable_sort(KeyPointList, {}, &KeyPoint::Key);
    // After sorting, the last key is the largest, so this one test shows whether the list reaches
    // 1.
    if (!KeyPointList.empty() && KeyPointList.back().Key < 1) KeyPointList.push_back({1, 1});
    if (mValue != 0) SetValue(mValue);
}

void UISliderControl::SetValue(float value) {
    mValue = value;
    if (!mUISlider) return;
    value = engine::Clamp01(value);
    if (KeyPointList.empty()) return mUISlider->SetValue(value);
    const auto next = std::ranges::find_if(KeyPointList, [&](const KeyPoint& point) { return value <= point.Key; });
    if (next == KeyPointList.end()) return;
    const KeyPoint before = next == KeyPointList.begin() ? KeyPoint{} : *(next - 1);
    const float way = next->Key - before.Key;
    // With points (0.5, 0.2) and (1, 1), 0.75 lies halfway and gives 0.6. A first point at key 0
    // leaves no way to divide by, so its own value is taken.
    mUISlider->SetValue(engine::Lerp(before.Value, next->Value, way > 0 ? (value - before.Key) / way : 1));
}

void UISliderControl::DescribeProperties(engine::PropertyList<UISliderControl>& list) {
    list.Add<&UISliderControl::Value, &UISliderControl::SetValue>("Value");
}

void UISliderPos::SetValueToSliderPos(float value) {
    if (!sliderSprite) return engine::LogError("UISliderPos SetValueToSliderPos slider==null");
    const auto corners = sliderSprite->WorldCorners();
    const glm::vec3 left = corners[engine::BottomLeft];
    const float length = std::abs(corners[engine::BottomRight].x - left.x);
    // The mark keeps its height; on a bar from 2 to 6, 0.25 puts it at x = 3.
    GetNode().SetPosition({left.x + length * engine::Clamp01(value), GetNode().Position().y, left.z});
}

}  // namespace client
