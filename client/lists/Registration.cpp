/*
 * Makes the list components, with the structs and enums they use, known to the type registry, and
 * offers the grid bindings and the main screen's functions to the scripts. RegisterLists also ties
 * FinishMovements to the hiding of windows, so that movements under a window are brought to their
 * end at that moment. The types go into the registry that is passed in, while the script tables
 * and the listener go to places shared by the whole program.
 */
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
    // Finish runs the remaining steps in a row instead of one in each frame. A snapping list comes
    // to its StopAnimation that way, which is where it tells the scripts its choice. Asking for
    // the base class reaches the lists of all derived kinds.
    for (const auto& list : window.GetAllBelow<RecyclingGrid>()) list->Finish();
    for (const auto& pages : window.GetAllBelow<CustomerDragAndDrop>()) pages->Finish();
    for (const auto& ring : window.GetAllBelow<UIEllipse>()) ring->Finish();
}

}  // namespace

void RegisterLists(engine::Types& types) {
    types.Add<TarvoMovement>();
    types.Add<TarvoLayout>();
    types.Add<UITarvoScrollViewLua>();
    // This class has pure virtual methods, so no template can hold one as such; it describes what
    // the derived lists share, such as PrefabPath and DataRoot.
    types.Add<RecyclingGrid>();
    types.Add<UITarvoGridLua>();
    types.Add<SnappingGrid>();
    types.Add<UITarvoIrregularityIndexGridLua>();
    types.Add<DrumGrid>();
    types.Add<UITarvoRoundGridLua>();
    types.Add<UITarvoRoundScaleGridLua>();
    types.Add<UITarvoRoundSectorGridLua>();
    types.Add<GridDepthFlag>();
    types.Add<UITarvoDragScrollViewLua>();
    types.Add<UITarvoDragIrregularityGridLua>("UITarvoDragIrregularityGridLua");
    types.Add<UITarvoDragRoundGridLua>("UITarvoDragRoundGridLua");
    types.Add<UITarvoDragRoundScaleGridLua>("UITarvoDragRoundScaleGridLua");
    types.Add<UITarvoDragRoundScaleGridListLua>();
    types.Add<UITarvoDragRoundSectorGridLua>("UITarvoDragRoundSectorGridLua");
    types.Add<UITarvoDragRoundSectorCircelGridLua>();
    types.Add<ScrollViewResolution>();
    types.Add<AutoHeightCell>();
    types.Add<MultilevelListView>();
    types.Add<Ui2LuaBindList>();
    types.Add<UICenterTargetOnClick>();
    types.Add<SpringPanelMoveBy>();
    types.Add<StoreShelveLogic>();
    types.Add<StarArrange>();
    types.Add<StrongIconMove>();
    types.Add<BigValueLogic>();
    types.Add<ColloderNotify>();
    types.Add<CustomerDragAndDrop::UISystem>("CustomerDragAndDrop.UISystem");
    types.Add<CustomerDragAndDrop::MoveType>("CustomerDragAndDrop.MoveType");
    types.Add<CustomerDragAndDrop>();
    types.Add<NodeCtrl_Widget>();
    types.Add<NodeCtrl_Canvas>();
    types.Add<UIEllipse>();
    types.Add<UIEllipseDrag>();
    types.Add<UIDragRotate>();
    types.Add<JoyStickControl::ShowType>("JoyStickControl.ShowType");
    types.Add<JoyStickControl>();
    types.Add<CirclePoint>();
    types.Add<CircleRota>();
    types.Add<CircleEmpty>();
    types.Add<CircleMaker>();
    types.Add<DrapData>();
    types.Add<OnDrapMap>();
    ProvideGridBindings();
    // This table holds CameraFunction.ResetMainUIPos, which goes to OnDrapMap::Instance and does
    // nothing while there is no such map.
    LuaBinder::Provide(MainScreenFunctions);

    // Only the address matters, as the key of the listener. It is static so that the address stays
    // its own after the function returns; that of an ordinary local could be taken by something
    // else.
    static const int listener = 0;
    UIRootLua::onWindowHides.Add(&listener, FinishMovements);
}

}  // namespace client
