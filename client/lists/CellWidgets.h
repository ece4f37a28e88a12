#pragma once

#include <cstdint>
#include <vector>

#include "engine/object/Types.h"

namespace engine {
class WidgetGrid;
class WidgetLabel;
class WidgetSprite;
}  // namespace engine

// Small things that stand in the cells of lists.
namespace client {

class StackLayout;

/// A row of stars, some of them lit.
class StarArrange : public engine::Component {
public:
    std::vector<engine::Ref<engine::WidgetSprite>> StarList;
    /// The others are grey instead of hidden.
    bool IsShowDark = false;
    /// Arranges the stars, if it is set.
    engine::Ref<engine::WidgetGrid> Grid;
    engine::Ref<StackLayout> Layout;

    int MaxCount() const;
    void SetMaxCount(int count);
    int LightCount() const { return mLightCount; }
    void SetLightCount(int count);

    static void DescribeProperties(engine::PropertyList<StarArrange>& list) {
        list.Add<&StarArrange::MaxCount, &StarArrange::SetMaxCount>("MaxCount");
        list.Add<&StarArrange::LightCount, &StarArrange::SetLightCount>("LightCount");
    }

private:
    void Refresh();

    /// -1 for all stars.
    int mMaxCount = -1;
    int mLightCount = 0;

    BOOST_DESCRIBE_CLASS(StarArrange, (Component), (StarList, IsShowDark, Grid, Layout, SetMaxCount, SetLightCount), (),
                         ())
};

/// Shortens a large number: "12.3K". The lists belong together, from the greatest limit down.
class BigValueLogic : public engine::Component {
public:
    engine::Ref<engine::WidgetLabel> Label;
    /// For each form: the least number that it is used for, the divisor of the number, and its text in the dictionary.
    std::vector<int> ViewLimit;
    std::vector<float> Rate;
    std::vector<int> DicId;

    std::int64_t Count() const { return mCount; }
    void SetCount(std::int64_t count);

    static void DescribeProperties(engine::PropertyList<BigValueLogic>& list) {
        list.Add<&BigValueLogic::Count, &BigValueLogic::SetCount>("Count");
    }

private:
    std::int64_t mCount = 0;

    BOOST_DESCRIBE_CLASS(BigValueLogic, (Component), (Label, ViewLimit, Rate, DicId, SetCount), (), ())
};

/// A mark that scripts set.
class ColloderNotify : public engine::Component {
public:
    bool IsNtify = true;

private:
    BOOST_DESCRIBE_CLASS(ColloderNotify, (Component), (IsNtify), (), ())
};

}  // namespace client
