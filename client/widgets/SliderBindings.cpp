#include "client/ui/binding/ComponentBinding.h"
#include "client/widgets/Bindings.h"
#include "client/widgets/MultiSliderLogic.h"
#include "client/widgets/UISliderControl.h"
#include "client/widgets/UISliderDouble.h"
#include "client/widgets/UISliderLoop.h"
#include "client/widgets/UISliderNormal.h"
#include "client/widgets/UITarvoSlider.h"
#include "engine/widget/WidgetSprite.h"

namespace client {
namespace {

const BindingClass<UITarvoSlider> TarvoSliderLuaBinding = {
    "TarvoSliderLuaBinding",
    {
        // value,how,maximum of each level on the way; how is 0 at once, 1 up, -1 down
        {"TarvoSliderValue",
         [](UITarvoSlider& slider, const BoundValue& value) { slider.SetSliderValue(value.Text()); }},
    },
};

const BindingClass<UISliderNormal> NormalSliderLuaBinding = {
    "NormalSliderLuaBinding",
    {
        // From 0 to 1
        {"NormalSliderValue",
         [](UISliderNormal& slider, const BoundValue& value) { slider.TellTargetValue(value.Float()); }},
        // From 0 to 1; its events are not told
        {"NormalSliderValueNoEvent",
         [](UISliderNormal& slider, const BoundValue& value) { slider.SetTargetValue(value.Float()); }},
        // The amount of a full bar, for the label
        {"NormalSliderMax", [](UISliderNormal& slider, const BoundValue& value) { slider.SetMaxValue(value.Int()); }},
    },
};

const BindingClass<UISliderDouble> DoubleSliderLuaBinding = {
    "DoubleSliderLuaBinding",
    {
        // From 0 to 1
        {"DoubleSliderValue",
         [](UISliderDouble& slider, const BoundValue& value) { slider.SetTargetValue(value.Float()); }},
        // The amount of a full bar, for the label
        {"DoubleSliderMax", [](UISliderDouble& slider, const BoundValue& value) { slider.SetMaxValue(value.Int()); }},
    },
};

const BindingClass<MultiSliderLogic> MultiSliderLuaBinding = {
    "MultiSliderLogic",
    {
        // The amount
        {"MultiSliderValue", [](MultiSliderLogic& bar, const BoundValue& value) { bar.SetTargetValue(value.Int()); }},
        // The amount of all layers
        {"MultiSliderMax", [](MultiSliderLogic& bar, const BoundValue& value) { bar.SetMaxValue(value.Int()); }},
        // How many layers it has
        {"MultiSliderCount", [](MultiSliderLogic& bar, const BoundValue& value) { bar.SetLayerCount(value.Int()); }},
    },
};

const BindingClass<UISliderLoop> SliderLoopBinding = {
    "UISliderLoop",
    {
        // How many bars it fills from 0: 2.5 is two and a half
        {"SliderValueLoop",
         [](UISliderLoop& slider, const BoundValue& value) {
             slider.Speed = 1;
             slider.SetMoveValue(0);
             slider.SetTargetValue(value.Float());
         }},
    },
    "UISliderLoop not find lua bind ={0}",
};

const BindingClass<UISliderPos> UISliderPosLuaBinding = {
    "UISliderPosLuaBinding",
    {
        // From 0 to 1
        {"SetToUISliderPos",
         [](UISliderPos& mark, const BoundValue& value) { mark.SetValueToSliderPos(value.Float()); }},
    },
};

}  // namespace

void ProvideSliderBindings() {
    Provide(TarvoSliderLuaBinding);
    Provide(NormalSliderLuaBinding);
    Provide(DoubleSliderLuaBinding);
    Provide(MultiSliderLuaBinding);
    Provide(SliderLoopBinding);
    Provide(UISliderPosLuaBinding);
}

}  // namespace client
