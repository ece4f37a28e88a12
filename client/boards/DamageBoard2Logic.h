#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/Types.h"
#include "engine/object/Component.h"

namespace engine {
class WidgetLabel;
}

namespace client {

/// A number over somebody whose digits jump up one after another. It counts frames.
class DamageBoard2Logic : public engine::Component {
public:
    /// The template of the digits.
    engine::Ref<engine::WidgetLabel> Label;
    int maxHeight = 30;
    /// Frames in which a digit rises; below 0 they and the height follow from the number of digits.
    int ViewPer = 10;
    /// Frames between two digits, at least one.
    int OnePer = 3;
    /// Frames of rest at the end.
    int StayView = 5;

    void StartAction(int value, glm::vec3 worldPos, int tableId, std::uint64_t targtId);
    void SetValue(int value);
    /// Tries a number from a button.
    void TestRand();

protected:
    void OnFrame() override;

private:
    void CreateOne();
    void UpdatPostion();
    void Place(int digit, int frame);
    void Reset();
    void RemoveSelf();

    std::vector<engine::Ref<engine::WidgetLabel>> list;
    int viewIndex = 0, numberCount = 0;
    /// The frames and the height of the rise that this number has, after ViewPer and maxHeight.
    int mViewPer = 1, mMaxHeight = 0;
    glm::vec3 _worldPos{0};
    glm::vec3 _begginOffset{0};
    std::uint64_t TargetId = 0;

    BOOST_DESCRIBE_CLASS(DamageBoard2Logic, (Component), (Label, maxHeight, ViewPer, OnePer, StayView, TestRand), (),
                         ())
};

}  // namespace client
