/*
 * Declares what scripts can bind on list cells, scroll views and sliders, as tables of property
 * names and functions. Provide hands each entry to LuaBindManager; when a value arrives,
 * ComponentBinding calls the entry's function with the component it found on the node. The tables
 * have static lifetime because the registered makers keep references to them.
 */
#include "client/ui/binding/ListBindings.h"

#include "client/ui/binding/ComponentBinding.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetProgressBar.h"
#include "engine/widget/WidgetScrollView.h"

namespace client {

using namespace engine;

namespace {

// Cells.

const BindingClass<LuaBindIndex> BindIndexLuaBinding = {"BindIndexLuaBinding",
                                                        {{"BindIndex", [](LuaBindIndex& cell, const BoundValue& value) {
                                                              // Text that is no integer leaves the cell where it
                                                              // is; Int() would read it as 0 and move the cell to
                                                              // the first entry.
                                                              const auto index = ParseInt32(value.Text());
                                                              if (!index) return;
                                                              cell.SetIndex(*index);
                                                              // SetIndex only queues what was bound and dropped.
                                                              // The flush tells the scripts at once, so the cell
                                                              // need not wait for some later flush to get its
                                                              // values.
                                                              LuaBindManager::Flush2Lua();
                                                          }}}};

// Scroll views. Most orders come as a number that is not 0.

/// The end of a content that was laid out for one shape of the screen.
int EndOfContent() {
    // Only the shape counts: 1280 by 720 gives -1536 + 676 = -860, and 1024 by 768 gives -1152 +
    // 676 = -476.
    const glm::vec2 screen = WidgetCamera::ScreenSize();
    return static_cast<int>(screen.x / screen.y * -864 + 676);
}

const BindingClass<WidgetScrollView> UIScrollViewBinding = {
    "UIScrollViewBinding",
    {{"ScrollViewReset", [](WidgetScrollView& view, const BoundValue&) { view.ReturnToOriginalPos(); }},
     {"ScrollViewResetimmediately",
      [](WidgetScrollView& view, const BoundValue& value) {
          if (value.Int() != 0) view.ReturnToOriginalPosimmediately();
      }},
     {"ScrollViewToEnd",
      [](WidgetScrollView& view, const BoundValue& value) {
          // The number is more than a switch here: it is also passed on to the view.
          if (value.Int() != 0) view.MoveToOriginalPos(value.Int());
      }},
     {"ScrollViewSetEnd",
      [](WidgetScrollView& view, const BoundValue& value) {
          if (value.Int() != 0) view.SetEnd();
      }},
     {"ScrollViewMoveBegin",
      [](WidgetScrollView& view, const BoundValue& value) {
          if (value.Int() != 0) view.MoveBegin();
      }},
     {"ScrollViewMoveToPos",
      [](WidgetScrollView& view, const BoundValue& value) {
          // Any negative value means the end of the content, so a negative position cannot be
          // asked for here; ScrollViewMoveToPosImmediately passes it on as it is.
          view.MoveToPos(value.Int() < 0 ? EndOfContent() : value.Int());
      }},
     {"ScrollViewMoveToPosImmediately",
      [](WidgetScrollView& view, const BoundValue& value) { view.MoveToPosImmediately(value.Int()); }}}};

const BindingClass<WidgetSlider> SliderLuaBinding = {
    "SliderLuaBinding",
    {{"SliderValue", [](WidgetSlider& slider, const BoundValue& value) { slider.SetValue(value.Float()); }},
     {"SliderMax",
      [](WidgetSlider& slider, const BoundValue& value) {
          Logger::Error("SliderLuaBinding not find lua bind ={0},name={1}", value.binding.PropertyName(),
                        slider.GetNode().Name());
      }}},
    "SliderLuaBinding not find lua bind ={0}"};

}  // namespace

// Must run before the first of these nodes is bound, since CreateBindObj gives up on a property it
// does not know.
void ProvideListBindings() {
    Provide(BindIndexLuaBinding);
    Provide(UIScrollViewBinding);
    Provide(SliderLuaBinding);
}

}  // namespace client
