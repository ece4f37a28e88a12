#pragma once

#include <boost/describe/class.hpp>
#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Types.h"

namespace engine {
class WidgetLabel;
class WidgetSprite;
}  // namespace engine

namespace client {

class UISliderNormal;

/// A bar in layers, such as the health of a captain: below the colour of each layer the next one shows. Of long ways it
/// plays only the ends.
class MultiSliderLogic : public engine::Component {
public:
    engine::Ref<UISliderNormal> SliderMove;
    /// The colours of the layers, from the lowest; they begin anew when there are more layers.
    std::vector<engine::Ref<engine::WidgetSprite>> ForeSprites;
    /// "×3"
    engine::Ref<engine::WidgetLabel> LayerLable;

    // After another number of layers or another maximum the next target jumps, as after a reset of 1.

    int LayerCount() const { return mLayerCount; }
    void SetLayerCount(int count) { Change(mLayerCount, count); }
    int MaxValue() const { return mMaxValue; }
    void SetMaxValue(int maximum) { Change(mMaxValue, maximum); }
    int IsReset() const { return mIsReset; }
    void SetIsReset(int isReset);
    int TargetValue() const { return mTargetValue; }
    void SetTargetValue(int value);
    float PerLayerCount() const;

    static void DescribeProperties(engine::PropertyList<MultiSliderLogic>& list);

protected:
    void OnFrame() override;

private:
    /// A layer, counted from 0, and how full it is.
    struct Place {
        int layer;
        float part;
    };

    void Change(int& field, int value) {
        if (std::exchange(field, value) != value) mRest = true;
    }
    Place PlaceOf(int value) const;
    int ValueAt(float part, int layer) const;
    void Jump();
    void BeginChange();
    void MoveInLastStep(float bar);
    /// The bar has reached the end of a layer.
    void EnterNextLayer();
    /// `next` is the layer whose colour shows below; -1 for the one below.
    void ShowLayer(int layer, int next = -1);
    void RefreshLabels();

    int mLayerCount = 0;
    int mMaxValue = 0;
    int mTargetValue = 0;
    /// The value on the screen.
    int mNowValue = 0;
    int mIsReset = 0;
    bool mRest = false;
    bool isDel = false;
    /// Movements still to be played, from the highest layer.
    std::vector<Place> mChangePairs;
    float speed = 1;

    BOOST_DESCRIBE_CLASS(MultiSliderLogic, (Component), (SliderMove, ForeSprites, LayerLable), (), ())
};

}  // namespace client
