#include "client/ui/binding/ScrollBindings.h"

#include "client/tables/TableText.h"
#include "client/ui/binding/ComponentBinding.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetProgressBar.h"
#include "engine/widget/WidgetScrollView.h"

namespace client {

using namespace engine;

namespace {

// Cells.

const BindingClass<LuaBindIndex> BindIndexLuaBinding = {
    "BindIndexLuaBinding",
    {
        // The entry that it shows, from 0
        {"BindIndex",
         [](LuaBindIndex& cell, const BoundValue& value) {
             if (value.IsBlank()) return;
             cell.SetIndex(StrictInt(value.Text()));
             LuaBindManager::Flush2Lua();
         }},
    },
};

// Scroll views. Most orders come as a number that is not 0.

/// The end of a content that was laid out for one shape of the screen.
int EndOfContent() {
    const glm::vec2 screen = WidgetCamera::ScreenSize();
    return static_cast<int>(screen.x / screen.y * -864 + 676);
}

const BindingClass<WidgetScrollView> UIScrollViewBinding = {
    "UIScrollViewBinding",
    {
        // Any value lets it glide to its start
        {"ScrollViewReset", [](WidgetScrollView& view, const BoundValue&) { view.ReturnToOriginalPos(); }},
        // 1 puts it at its start
        {"ScrollViewResetimmediately",
         [](WidgetScrollView& view, const BoundValue& value) {
             if (value.Int() != 0) view.ReturnToOriginalPosimmediately();
         }},
        // 1 lets a row go on as it has moved since ScrollViewMoveBegin: to its start, or to -690
        {"ScrollViewToEnd",
         [](WidgetScrollView& view, const BoundValue& value) {
             if (value.Int() != 0) view.MoveToOriginalPos(value.Int());
         }},
        // Changes nothing
        {"ScrollViewSetEnd",
         [](WidgetScrollView& view, const BoundValue& value) {
             if (value.Int() != 0) view.SetEnd();
         }},
        // 1 remembers where it is
        {"ScrollViewMoveBegin",
         [](WidgetScrollView& view, const BoundValue& value) {
             if (value.Int() != 0) view.MoveBegin();
         }},
        // Units to glide to; -1 for the end of a content that was made for one shape of the screen
        {"ScrollViewMoveToPos",
         [](WidgetScrollView& view, const BoundValue& value) {
             view.MoveToPos(value.Int() < 0 ? EndOfContent() : value.Int());
         }},
        // Units
        {"ScrollViewMoveToPosImmediately",
         [](WidgetScrollView& view, const BoundValue& value) { view.MoveToPosImmediately(value.Int()); }},
    },
    "Get UIScrollViewBinding obj is null {1}",
};

const BindingClass<WidgetSlider> SliderLuaBinding = {
    "SliderLuaBinding",
    {
        // From 0 to 1
        {"SliderValue", [](WidgetSlider& slider, const BoundValue& value) { slider.SetValue(value.Float()); }},
        // Changes nothing, and the log complains
        {"SliderMax",
         [](WidgetSlider& slider, const BoundValue& value) {
             Logger::Error("SliderLuaBinding not find lua bind ={0},name={1}", value.binding.PropertyName(),
                           slider.GetNode().Name());
         }},
    },
    "SliderLuaBinding not find lua bind ={0}",
};

}  // namespace

void ProvideScrollBindings() {
    Provide(BindIndexLuaBinding);
    Provide(UIScrollViewBinding);
    Provide(SliderLuaBinding);
}

}  // namespace client
