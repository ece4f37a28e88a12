#include "client/lists/Bindings.h"
#include "client/lists/CellSizes.h"
#include "client/lists/CellWidgets.h"
#include "client/lists/CircleDecorations.h"
#include "client/lists/JoyStickControl.h"
#include "client/lists/StoreShelveLogic.h"
#include "client/lists/StrongIconMove.h"
#include "client/lists/UIEllipse.h"
#include "client/lists/UITarvoGridLua.h"
#include "client/lists/UITarvoIrregularityIndexGridLua.h"
#include "client/lists/UITarvoRoundGridLua.h"
#include "client/lists/UITarvoRoundScaleGridLua.h"
#include "client/lists/UITarvoRoundSectorGridLua.h"
#include "client/lists/Ui2LuaBindList.h"
#include "client/tables/TableText.h"
#include "client/ui/binding/ComponentBinding.h"
#include "engine/base/Numbers.h"

namespace client {
namespace {

const BindingClass<UITarvoGridLua> GridSimpleLuaBinding = {
    "GridSimpleLuaBinding",
    {
        // How many entries it has
        {"ScrollViewGridLua",
         [](UITarvoGridLua& grid, const BoundValue& value) {
             if (!value.IsBlank()) grid.SetDataCount(StrictInt(value.Text()));
         }},
        // A line to show, from 0
        {"SeeIndex", [](UITarvoGridLua& grid, const BoundValue& value) { grid.SeeIndex(value.Int()); }},
        // Any value shows the end of a list that follows it, else the start
        {"SeeLastIndex", [](UITarvoGridLua& grid, const BoundValue&) { grid.ViewDown(); }},
        // 1 goes on by a cell, -1 back
        {"SetNext", [](UITarvoGridLua& grid, const BoundValue& value) { grid.SetNext(value.Int()); }},
        // Any value places measured cells anew
        {"ResetNowSeeGrid", [](UITarvoGridLua& grid, const BoundValue&) { grid.ResetNowSeeGrid(); }},
        // Any value measures and places all cells anew
        {"RefreshObj",
         [](UITarvoGridLua& grid, const BoundValue&) {
             grid.RefreshObjHeight();
             grid.RefreshObj();
         }},
        // The height of its view in units
        {"ScrollViewHeight",
         [](UITarvoGridLua& grid, const BoundValue& value) { grid.SetScrollViewHeight(value.Int()); }},
    },
};

const BindingClass<UITarvoScrollViewLua> TarvoUIScrollViewBinding = {
    "TarvoUIScrollViewBinding",
    {
        // Units to jump to; below 0 in a list that moves to the left or down
        {"TarvoScrollViewReset",
         [](UITarvoScrollViewLua& view, const BoundValue& value) { view.ReturnToOriginalPos(value.Int()); }},
        // True lets fingers move it, anything else does not
        {"ScrollCanDrag", [](UITarvoScrollViewLua& view, const BoundValue& value) { view.SetCanDrag(value.IsTrue()); }},
    },
};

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
    "IrregularityIndexGridLuaBinding",
    {
        // How many entries it has
        {"IrregularityGridCount", SetCount},
        // An entry to glide to, from 1
        {"IrregularitySeeIndex", MoveTo},
    },
};

const BindingClass<UITarvoRoundGridLua> RoundGridLuaBinding = {
    "RoundGridLuaBinding",
    {
        // How many entries it has
        {"RoundGridCount", SetCount},
        // An entry to turn to, from 0
        {"RoundGridSeeIndex", [](UITarvoRoundGridLua& grid, const BoundValue& value) { grid.SeeIndex(value.Int()); }},
    },
};

const BindingClass<UITarvoRoundScaleGridLua> RoundScaleGridLuaBinding = {
    "RoundScaleGridLuaBinding",
    {
        // How many entries it has
        {"RoundScaleGridCount", SetCount},
        // An entry to glide to, from 1
        {"RoundScaleGridSeeIndex", MoveTo},
    },
};

const BindingClass<UITarvoRoundSectorGridLua> RoundSectorGridLuaBinding = {
    "RoundSectorGridLuaBinding",
    {
        // How many entries it has
        {"RoundSectorGridCount", SetCount},
        // An entry to glide to, from 1
        {"RoundSectorGridSeeIndex", MoveTo},
    },
};

const BindingClass<CirclePoint> CirclePointLuaBinding = {
    "CirclePointLuaBinding",
    {
        // The entry that it points at, from 1
        {"CirclePointIndex",
         [](CirclePoint& pointer, const BoundValue& value) { pointer.SetPointIndex(value.Int() - 1); }},
    },
};

// Bindings of lists and of the controls around them.

const BindingClass<Ui2LuaBindList> UIListBinding = {
    "UIListBinding",
    {
        // How many entries it has
        {"ListCount", [](Ui2LuaBindList& list, const BoundValue& value) { list.setCount(value.Int()); }},
    },
};

const BindingClass<StarArrange> Ui2LuaStarArrangeBinding = {
    "Ui2LuaStarArrangeBinding",
    {
        // How many are lit
        {"StarCount",
         [](StarArrange& stars, const BoundValue& value) { stars.SetLightCount(StrictInt(value.Text())); }},
        // How many there are
        {"MaxCount", [](StarArrange& stars, const BoundValue& value) { stars.SetMaxCount(StrictInt(value.Text())); }},
    },
};

const BindingClass<StoreShelveLogic> UIStoreShelveBinding = {
    "UIStoreShelveBinding",
    {
        // True arranges the shelves anew
        {"UIStoreShelve",
         [](StoreShelveLogic& shelves, const BoundValue& value) {
             if (value.Flag()) shelves.InitShowPos();
         }},
    },
};

const BindingClass<StrongIconMove> StrongIconMoveBinding = {
    "StrongIconMoveBinding",
    {
        // 1 lets an icon fly
        {"StrongIconMove",
         [](StrongIconMove& icons, const BoundValue& value) {
             if (value.Int() != 0) icons.AddOrRefreshOneCellMove(false);
         }},
        // 1 hides all that fly
        {"PauseIconMove",
         [](StrongIconMove& icons, const BoundValue& value) {
             if (value.Int() != 0) icons.clearAdd();
         }},
    },
};

const BindingClass<BigValueLogic> BigValueLuaBinding = {
    "BigValueLuaBinding",
    {
        // The number
        {"BigValue",
         [](BigValueLogic& number, const BoundValue& value) {
             if (value.IsBlank()) return;
             const auto count = engine::ParseInteger(value.Text());
             if (!count) throw engine::FormatError("Not a whole number: " + value.Text());
             number.SetCount(*count);
         }},
    },
};

const BindingClass<ColloderNotify> ColloderNotifyBinding = {
    "ColloderNotifyBinding",
    {
        // True marks it, anything else does not
        {"ColloderNotify", [](ColloderNotify& mark, const BoundValue& value) { mark.IsNtify = value.IsTrue(); }},
    },
};

const BindingClass<MultilevelListView> UIMultilevelListBinding = {
    "UIMultilevelListBinding",
    {
        // The text
        {"MultilevelListView",
         [](MultilevelListView& view, const BoundValue& value) { view.SetContent(WithLineBreaks(value.Text())); }},
    },
};

const BindingClass<UIEllipse> UIEllipseBinding = {
    "UIEllipseBinding",
    {
        // Degrees to turn to
        {"TargetRotate", [](UIEllipse& ring, const BoundValue& value) { ring.SetTargetRotation(value.Float()); }},
        // Degrees
        {"NowRotate", [](UIEllipse& ring, const BoundValue& value) { ring.SetstartDegrees(value.Float()); }},
    },
};

const BindingClass<JoyStickControl> JoyStickBorderBinding = {
    "JoyStickBorderBinding",
    {
        // The limits of its knob, times its `Speed`: left,right,top,bottom, such as -600,600,600,-600
        {"JoyStickBorder",
         [](JoyStickControl& stick, const BoundValue& value) {
             const auto parts = value.ExactParts(4);
             if (parts.empty()) return;
             stick.SetBorder(StrictFloat(parts[0]), StrictFloat(parts[1]), StrictFloat(parts[2]),
                             StrictFloat(parts[3]));
         }},
    },
};

}  // namespace

void ProvideGridBindings() {
    Provide(GridSimpleLuaBinding);
    Provide(TarvoUIScrollViewBinding);
    Provide(IrregularityIndexGridLuaBinding);
    Provide(RoundGridLuaBinding);
    Provide(RoundScaleGridLuaBinding);
    Provide(RoundSectorGridLuaBinding);
    Provide(CirclePointLuaBinding);
    Provide(UIListBinding);
    Provide(Ui2LuaStarArrangeBinding);
    Provide(UIStoreShelveBinding);
    Provide(StrongIconMoveBinding);
    Provide(BigValueLuaBinding);
    Provide(ColloderNotifyBinding);
    Provide(UIMultilevelListBinding);
    Provide(UIEllipseBinding);
    Provide(JoyStickBorderBinding);
}

}  // namespace client
