#include "client/lists/Registration.h"

#include "client/lists/Bindings.h"
#include "client/lists/CellSizes.h"
#include "client/lists/CellWidgets.h"
#include "client/lists/CircleDecorations.h"
#include "client/lists/CustomerDragAndDrop.h"
#include "client/lists/GridDepthFlag.h"
#include "client/lists/GridForwarders.h"
#include "client/lists/JoyStickControl.h"
#include "client/lists/ListUtilities.h"
#include "client/lists/OnDrapMap.h"
#include "client/lists/ScriptFunctions.h"
#include "client/lists/ScrollViewResolution.h"
#include "client/lists/StoreShelveLogic.h"
#include "client/lists/StrongIconMove.h"
#include "client/lists/UIDragRotate.h"
#include "client/lists/UIEllipse.h"
#include "client/lists/UITarvoGridLua.h"
#include "client/lists/Ui2LuaBindList.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaBinder.h"
#include "client/ui/StackLayout.h"
#include "client/ui/UIRootLua.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "client/widgets/UIPlayer.h"
#include "engine/object/Node.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetPanel.h"
#include "engine/widget/WidgetProgressBar.h"
#include "engine/widget/WidgetSprite.h"

namespace client {
namespace {

/// Scripts hear what was chosen before their window is hidden, and nothing moves when it opens again.
void FinishMovements(engine::Node& window) {
    for (const auto& list : window.GetAllBelow<RecyclingGrid>()) list->Finish();
    for (const auto& pages : window.GetAllBelow<CustomerDragAndDrop>()) pages->Finish();
    for (const auto& ring : window.GetAllBelow<UIEllipse>()) ring->Finish();
}

}  // namespace

void RegisterLists(engine::Types& types) {
    types.Add<TarvoMovement>("TarvoMovement");
    types.Add<TarvoLayout>("TarvoLayout");
    types.Add<UITarvoScrollViewLua>("UITarvoScrollViewLua");
    types.Add<RecyclingGrid>("RecyclingGrid");
    types.Add<UITarvoGridLua>("UITarvoGridLua");
    types.Add<SnappingGrid>("SnappingGrid");
    types.Add<UITarvoIrregularityIndexGridLua>("UITarvoIrregularityIndexGridLua");
    types.Add<DrumGrid>("DrumGrid");
    types.Add<UITarvoRoundGridLua>("UITarvoRoundGridLua");
    types.Add<UITarvoRoundScaleGridLua>("UITarvoRoundScaleGridLua");
    types.Add<UITarvoRoundSectorGridLua>("UITarvoRoundSectorGridLua");
    types.Add<GridDepthFlag>("GridDepthFlag");
    types.Add<UITarvoDragScrollViewLua>("UITarvoDragScrollViewLua");
    types.Add<UITarvoDragIrregularityGridLua>("UITarvoDragIrregularityGridLua");
    types.Add<UITarvoDragRoundGridLua>("UITarvoDragRoundGridLua");
    types.Add<UITarvoDragRoundScaleGridLua>("UITarvoDragRoundScaleGridLua");
    types.Add<UITarvoDragRoundScaleGridListLua>("UITarvoDragRoundScaleGridListLua");
    types.Add<UITarvoDragRoundSectorGridLua>("UITarvoDragRoundSectorGridLua");
    types.Add<UITarvoDragRoundSectorCircelGridLua>("UITarvoDragRoundSectorCircelGridLua");
    types.Add<ScrollViewResolution>("ScrollViewResolution");
    types.Add<AutoHeightCell>("AutoHeightCell");
    types.Add<MultilevelListView>("MultilevelListView");
    types.Add<Ui2LuaBindList>("Ui2LuaBindList");
    types.Add<UICenterTargetOnClick>("UICenterTargetOnClick");
    types.Add<SpringPanelMoveBy>("SpringPanelMoveBy");
    types.Add<StoreShelveLogic>("StoreShelveLogic");
    types.Add<StarArrange>("StarArrange");
    types.Add<StrongIconMove>("StrongIconMove");
    types.Add<BigValueLogic>("BigValueLogic");
    types.Add<ColloderNotify>("ColloderNotify");
    types.Add<CustomerDragAndDrop::UISystem>("CustomerDragAndDrop.UISystem");
    types.Add<CustomerDragAndDrop::MoveType>("CustomerDragAndDrop.MoveType");
    types.Add<CustomerDragAndDrop>("CustomerDragAndDrop");
    types.Add<NodeCtrl_Widget>("NodeCtrl_Widget");
    types.Add<NodeCtrl_Canvas>("NodeCtrl_Canvas");
    types.Add<UIEllipse>("UIEllipse");
    types.Add<UIEllipseDrag>("UIEllipseDrag");
    types.Add<UIDragRotate>("UIDragRotate");
    types.Add<JoyStickControl::ShowType>("JoyStickControl.ShowType");
    types.Add<JoyStickControl>("JoyStickControl");
    types.Add<CirclePoint>("CirclePoint");
    types.Add<CircleRota>("CircleRota");
    types.Add<CircleEmpty>("CircleEmpty");
    types.Add<CircleMaker>("CircleMaker");
    types.Add<DrapData>("DrapData");
    types.Add<OnDrapMap>("OnDrapMap");
    ProvideGridBindings();
    LuaBinder::Provide(MainScreenFunctions);

    static const int listener = 0;
    UIRootLua::onWindowHides.Add(&listener, FinishMovements);
}

}  // namespace client
