#include "client/lists/Bindings.h"
#include "client/lists/CircleDecorations.h"
#include "client/lists/UITarvoGridLua.h"
#include "client/lists/UITarvoIrregularityIndexGridLua.h"
#include "client/lists/UITarvoRoundGridLua.h"
#include "client/lists/UITarvoRoundScaleGridLua.h"
#include "client/lists/UITarvoRoundSectorGridLua.h"
#include "client/ui/binding/ComponentBinding.h"
#include "engine/base/Numbers.h"

namespace client {
namespace {

const BindingClass<UITarvoGridLua> GridSimpleLuaBinding = {
    "GridSimpleLuaBinding",
    {{"ScrollViewGridLua",
      [](UITarvoGridLua& grid, const BoundValue& value) {
          if (const auto count = engine::ParseInt32(value.Text())) grid.SetDataCount(*count);
      }},
     {"SeeIndex", [](UITarvoGridLua& grid, const BoundValue& value) { grid.SeeIndex(value.Int()); }},
     {"SeeLastIndex", [](UITarvoGridLua& grid, const BoundValue&) { grid.ViewDown(); }},
     {"SetNext", [](UITarvoGridLua& grid, const BoundValue& value) { grid.SetNext(value.Int()); }},
     {"ResetNowSeeGrid", [](UITarvoGridLua& grid, const BoundValue&) { grid.ResetNowSeeGrid(); }},
     {"RefreshObj",
      [](UITarvoGridLua& grid, const BoundValue&) {
          grid.RefreshObjHeight();
          grid.RefreshObj();
      }},
     {"ScrollViewHeight",
      [](UITarvoGridLua& grid, const BoundValue& value) { grid.SetScrollViewHeight(value.Int()); }}}};

const BindingClass<UITarvoScrollViewLua> TarvoUIScrollViewBinding = {
    "TarvoUIScrollViewBinding",
    {{"TarvoScrollViewReset",
      [](UITarvoScrollViewLua& view, const BoundValue& value) { view.ReturnToOriginalPos(value.Int()); }},
     {"ScrollCanDrag", [](UITarvoScrollViewLua& view, const BoundValue& value) { view.SetCanDrag(value.IsTrue()); }}}};

// Pickers. Scripts count their entries from 1, but those of a plain drum from 0.

template <class Grid>
void SetCount(Grid& grid, const BoundValue& value) {
    grid.SetDataCount(value.Int());
}

template <class Grid>
void MoveTo(Grid& grid, const BoundValue& value) {
    grid.MoveSeeIndex(value.Int() - 1);
}

const BindingClass<UITarvoIrregularityIndexGridLua> IrregularityIndexGridLuaBinding = {
    "IrregularityIndexGridLuaBinding", {{"IrregularityGridCount", SetCount}, {"IrregularitySeeIndex", MoveTo}}};

const BindingClass<UITarvoRoundGridLua> RoundGridLuaBinding = {
    "RoundGridLuaBinding",
    {{"RoundGridCount", SetCount},
     {"RoundGridSeeIndex", [](UITarvoRoundGridLua& grid, const BoundValue& value) { grid.SeeIndex(value.Int()); }}}};

const BindingClass<UITarvoRoundScaleGridLua> RoundScaleGridLuaBinding = {
    "RoundScaleGridLuaBinding", {{"RoundScaleGridCount", SetCount}, {"RoundScaleGridSeeIndex", MoveTo}}};

const BindingClass<UITarvoRoundSectorGridLua> RoundSectorGridLuaBinding = {
    "RoundSectorGridLuaBinding", {{"RoundSectorGridCount", SetCount}, {"RoundSectorGridSeeIndex", MoveTo}}};

const BindingClass<CirclePoint> CirclePointLuaBinding = {
    "CirclePointLuaBinding", {{"CirclePointIndex", [](CirclePoint& pointer, const BoundValue& value) {
                                   pointer.SetPointIndex(value.Int() - 1);
                               }}}};

}  // namespace

void ProvideGridBindings() {
    Provide(GridSimpleLuaBinding);
    Provide(TarvoUIScrollViewBinding);
    Provide(IrregularityIndexGridLuaBinding);
    Provide(RoundGridLuaBinding);
    Provide(RoundScaleGridLuaBinding);
    Provide(RoundSectorGridLuaBinding);
    Provide(CirclePointLuaBinding);
}

}  // namespace client
