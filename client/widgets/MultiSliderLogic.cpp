/*
 * Shows a value as a bar of several layers and animates it from one value to another.
 * SetTargetValue either jumps or plans a list of movements with BeginChange, which OnFrame then
 * plays one by one. ShowLayer picks the sprites for the bar and for the layer below it. The value
 * on the screen is tracked all the while, so a new target in mid-movement starts from what is
 * seen.
 */
#include "client/widgets/MultiSliderLogic.h"

#include <algorithm>
#include <cmath>

#include "client/widgets/UISliderNormal.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/object/Node.h"
#include "engine/run/Clock.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {
namespace {

constexpr int FrontDepth = 20, BackDepth = 19;
/// After so many layers their colours begin anew.
constexpr int ColorCount = 5;

}  // namespace

void MultiSliderLogic::SetIsReset(int isReset) {
    mIsReset = isReset;
    if (isReset == 1) mRest = true;
}

// No layers give 0 instead of a division by zero; SetTargetValue stops on that before anything
// divides by it.
float MultiSliderLogic::PerLayerCount() const {
    return mLayerCount == 0 ? 0 : static_cast<float>(mMaxValue) / static_cast<float>(mLayerCount);
}

void MultiSliderLogic::SetTargetValue(int value) {
    mTargetValue = value;
    if (mMaxValue == 0) return;
    if (PerLayerCount() == 0) return engine::LogError("PerLayerCount is 0");
    if (!SliderMove) return engine::LogError("SliderMove is 0");
    try {
        // The flag is cleared as it is read, so a reset makes just one target jump.
        if (std::exchange(mRest, false))
            Jump();
        else
            BeginChange();
        RefreshLabels();
    } catch (...) {
        engine::LogError("TargetValue touch exception: " + engine::CaughtText());
    }
}

// With a maximum of 1000 in 4 layers, 600 / 250 = 2.4 gives layer 2 with part 0.4. The maximum or
// more gives the top layer, full; a negative value counts as 0.
MultiSliderLogic::Place MultiSliderLogic::PlaceOf(int value) const {
    if (value >= mMaxValue) return {mLayerCount - 1, 1};
    const float layers = static_cast<float>(std::max(value, 0)) / PerLayerCount();
    const int layer = engine::ToInt32(layers);
    return {layer, layers - static_cast<float>(layer)};
}

int MultiSliderLogic::ValueAt(float part, int layer) const {
    return engine::ToInt32((part + static_cast<float>(layer)) * PerLayerCount());
}

void MultiSliderLogic::Jump() {
    mNowValue = mTargetValue;
    mChangePairs.clear();
    const float layers = static_cast<float>(mNowValue) / PerLayerCount(), whole = std::round(layers);
    // The end of a layer looks like that, not like the empty one above.
    const bool isFull = whole > 0 && std::abs(layers - whole) < 0.01f;
    const int layer = engine::ToInt32(isFull ? whole - 1 : layers);
    ShowLayer(layer);
    SliderMove->SetValue(isFull ? 1 : layers - static_cast<float>(layer));
}

// Example for 4 layers of 250, from 900 down to 100: the places are {3, 0.6} and {0, 0.4}, and the
// list becomes {3, 0}, {2, 0}, {0, 0.4}. A rising bar keeps the same order of layers but is played
// from the back of the list.
void MultiSliderLogic::BeginChange() {
    mChangePairs.clear();
    if (mTargetValue == mNowValue) return;
    isDel = mTargetValue < mNowValue;
    const Place high = PlaceOf(std::max(mTargetValue, mNowValue)), low = PlaceOf(std::min(mTargetValue, mNowValue));
    const Place& start = isDel ? high : low;
    ShowLayer(start.layer);
    SliderMove->SetValue(start.part);

    float way = high.part - low.part;
    if (high.layer == low.layer) {
        mChangePairs = {isDel ? low : high};
    } else {
        // Layers of one colour must not follow each other.
        const bool hasMiddle = (high.layer - 1 - low.layer) % ColorCount != 0;
        const float end = isDel ? 0 : 1;
        mChangePairs.push_back(isDel ? Place{high.layer, end} : high);
        if (hasMiddle) mChangePairs.push_back({high.layer - 1, end});
        mChangePairs.push_back(isDel ? low : Place{low.layer, end});
        way += hasMiddle ? 2 : 1;
    }
    // Speed is in layers per second, and the movement takes way / 2 + 0.2 seconds: a way of 2.2
    // takes 1.3 seconds.
    speed = way / (way * 0.5f + 0.2f);
}

void MultiSliderLogic::OnFrame() {
    if (mChangePairs.empty() || !SliderMove) return;
    const float step = speed * engine::Time().delta;
    const float bar = SliderMove->Value() + (isDel ? -step : step);
    if (mChangePairs.size() == 1) return MoveInLastStep(bar);
    if (isDel ? bar <= 0 : bar >= 1) return EnterNextLayer();
    mNowValue = ValueAt(bar, (isDel ? mChangePairs.front() : mChangePairs.back()).layer);
    SliderMove->SetValue(bar);
}

void MultiSliderLogic::MoveInLastStep(float bar) {
    const Place last = mChangePairs.front();
    const bool hasArrived = isDel ? bar <= last.part : bar >= last.part;
    if (hasArrived) mChangePairs.clear();
    // On arrival the exact target is taken, since a value computed from the bar may be rounded.
    mNowValue = hasArrived ? mTargetValue : ValueAt(bar, last.layer);
    SliderMove->SetValue(hasArrived ? last.part : bar);
}

// Drops the finished movement and starts the next at the opposite end: full when falling, empty
// when rising. A falling middle layer gets the colour of the last layer below it, because the
// layers between are skipped.
void MultiSliderLogic::EnterNextLayer() {
    mChangePairs.erase(isDel ? mChangePairs.begin() : mChangePairs.end() - 1);
    const int layer = (isDel ? mChangePairs.front() : mChangePairs.back()).layer;
    const bool isLast = mChangePairs.size() == 1;
    ShowLayer(layer, isLast ? -1 : (isDel ? mChangePairs.back() : mChangePairs.front()).layer);
    mNowValue = ValueAt(isDel ? 1 : 0, layer);
    SliderMove->SetValue(isDel ? 1 : 0);
}

void MultiSliderLogic::ShowLayer(int layer, int next) {
    // Layers share sprites, so all are hidden first and only the needed ones come back.
    for (const auto& sprite : ForeSprites) sprite->GetNode().SetActive(false);
    const int count = static_cast<int>(ForeSprites.size());
    const auto spriteOf = [&](int place) { return ForeSprites[static_cast<std::size_t>(place % count)]; };
    if (count > 0) SliderMove->SetForeground(spriteOf(std::max(layer, 0)));
    if (count > 0 && layer > 0) {
        // Adding `count` before taking 1 keeps the index from going negative: layer 5 of five
        // sprites gives 0 + 5 - 1 = 4. The bottom layer has nothing below it.
        const auto below = spriteOf(next < 0 ? layer % count + count - 1 : next);
        below->GetNode().SetActive(true);
        below->SetEnabled(true);
        ShowPart(*below, 1);
        below->SetDepth(BackDepth);
    }
    const auto& front = SliderMove->Foreground();
    if (!front) return;
    front->SetDepth(FrontDepth);
    front->SetEnabled(true);
    front->GetNode().SetActive(true);
}

// The labels show the target at once, while the bar is still on its way.
void MultiSliderLogic::RefreshLabels() {
    if (SliderMove->ScheduleLabel)
        SliderMove->ScheduleLabel->SetText(engine::Format("{0}/{1}", {mTargetValue, mMaxValue}));
    if (!LayerLable) return;
    const int layers = PlaceOf(mTargetValue).layer + 1;
    LayerLable->GetNode().SetActive(layers > 1);
    if (layers > 1) LayerLable->SetText(engine::Format("×{0}", {layers}));
}

// Setting the first two or the last only prepares a jump; nothing on the screen changes until
// TargetValue is set.
void MultiSliderLogic::DescribeProperties(engine::PropertyList<MultiSliderLogic>& list) {
    list.Add<&MultiSliderLogic::LayerCount, &MultiSliderLogic::SetLayerCount>("LayerCount");
    list.Add<&MultiSliderLogic::MaxValue, &MultiSliderLogic::SetMaxValue>("MaxValue");
    list.Add<&MultiSliderLogic::TargetValue, &MultiSliderLogic::SetTargetValue>("TargetValue");
    list.Add<&MultiSliderLogic::IsReset, &MultiSliderLogic::SetIsReset>("IsReset");
}

}  // namespace client
