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
    "TarvoSliderLuaBinding", {{"TarvoSliderValue", [](UITarvoSlider& slider, const BoundValue& value) {
                                   slider.SetSliderValue(value.Text());
                               }}}};

const BindingClass<UISliderNormal> NormalSliderLuaBinding = {
    "NormalSliderLuaBinding",
    {{"NormalSliderValue",
      [](UISliderNormal& slider, const BoundValue& value) { slider.TellTargetValue(value.Float()); }},
     {"NormalSliderValueNoEvent",
      [](UISliderNormal& slider, const BoundValue& value) { slider.SetTargetValue(value.Float()); }},
     {"NormalSliderMax", [](UISliderNormal& slider, const BoundValue& value) { slider.SetMaxValue(value.Int()); }}}};

const BindingClass<UISliderDouble> DoubleSliderLuaBinding = {
    "DoubleSliderLuaBinding",
    {{"DoubleSliderValue",
      [](UISliderDouble& slider, const BoundValue& value) { slider.SetTargetValue(value.Float()); }},
     {"DoubleSliderMax", [](UISliderDouble& slider, const BoundValue& value) { slider.SetMaxValue(value.Int()); }}}};

const BindingClass<MultiSliderLogic> MultiSliderLuaBinding = {
    "MultiSliderLogic",
    {{"MultiSliderValue", [](MultiSliderLogic& bar, const BoundValue& value) { bar.SetTargetValue(value.Int()); }},
     {"MultiSliderMax", [](MultiSliderLogic& bar, const BoundValue& value) { bar.SetMaxValue(value.Int()); }},
     {"MultiSliderCount", [](MultiSliderLogic& bar, const BoundValue& value) { bar.SetLayerCount(value.Int()); }}}};

const BindingClass<UISliderLoop> SliderLoopBinding = {"UISliderLoop",
                                                      {{"SliderValueLoop",
                                                        [](UISliderLoop& slider, const BoundValue& value) {
                                                            slider.Speed = 1;
                                                            slider.SetMoveValue(0);
                                                            slider.SetTargetValue(value.Float());
                                                        }}},
                                                      "UISliderLoop not find lua bind ={0}"};

const BindingClass<UISliderPos> UISliderPosLuaBinding = {
    "UISliderPosLuaBinding", {{"SetToUISliderPos", [](UISliderPos& mark, const BoundValue& value) {
                                   mark.SetValueToSliderPos(value.Float());
                               }}}};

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
