#include "client/ui/events/Registration.h"

#include "client/tables/TableText.h"
#include "client/ui/binding/ComponentBinding.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/events/DragForwarders.h"
#include "client/ui/events/Notifiers.h"
#include "client/ui/events/TouchForwarders.h"
#include "client/ui/events/UiCommen.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetLabel.h"

namespace client {
namespace {

const BindingClass<UINotifyCellBindIndexPos> UINotifyCellBindIndexPosBinding = {
    "UINotifyCellBindIndexPosBinding",
    {{"ListCellLocalPos", [](UINotifyCellBindIndexPos& notifier, const BoundValue& value) {
          if (value.IsTrue()) notifier.NotifyLocalPos();
      }}}};

const BindingClass<Ui2LuaButtonIndex> Ui2LuaButtonIndexBinding = {
    "Ui2LuaButtonIndexBinding", {{"ButtonIndex", [](Ui2LuaButtonIndex& button, const BoundValue& value) {
                                      button.SetIndex(StrictInt(value.Text()));
                                  }}}};

}  // namespace

void RegisterEvents(engine::Types& types) {
    types.Add<Ui2Lua>("Ui2Lua");
    types.Add<Ui2LuaButton>("Ui2LuaButton");
    types.Add<Ui2LuaButtonIndex>("Ui2LuaButtonIndex");
    types.Add<Ui2LuaButtonIndexInt>("Ui2LuaButtonIndexInt");
    types.Add<Ui2LuaButtonIndexString>("Ui2LuaButtonIndexString");
    types.Add<Ui2LuaButtonIndexPos>("Ui2LuaButtonIndexPos");
    types.Add<Ui2LuaButtonBindCellIndex>("Ui2LuaButtonBindCellIndex");
    types.Add<Ui2LuaButtonCellIndex>("Ui2LuaButtonCellIndex");
    types.Add<Ui2LuaButtonPos>("Ui2LuaButtonPos");
    types.Add<Ui2LuaButtonLocalPos>("Ui2LuaButtonLocalPos");
    types.Add<Ui2LuaButtonLocalPosToZero>("Ui2LuaButtonLocalPosToZero");
    types.Add<Ui2LuaButtonWorldPos>("Ui2LuaButtonWorldPos");
    types.Add<Ui2LuaButtonWidgetWorldRect>("Ui2LuaButtonWidgetWorldRect");
    types.Add<Ui2LuaButtonWidgetLocalRect>("Ui2LuaButtonWidgetLocalRect");
    types.Add<Ui2LuaButtonIndexPress>("Ui2LuaButtonIndexPress");
    types.Add<Ui2LuaPress>("Ui2LuaPress");
    types.Add<Ui2LuaRelease>("Ui2LuaRelease");
    types.Add<Ui2LuaDragOut>("Ui2LuaDragOut");
    types.Add<Ui2LuaBindCellPress>("Ui2LuaBindCellPress");
    types.Add<Ui2LuaBindCellRelease>("Ui2LuaBindCellRelease");
    types.Add<Ui2LuaPopList>("Ui2LuaPopList");
    types.Add<Ui2LuaSlider>("Ui2LuaSlider");
    types.Add<DragForwarder>("DragForwarder");
    types.Add<Ui2LuaDrag>("Ui2LuaDrag");
    types.Add<Ui2LuaDragBindCellIndex>("Ui2LuaDragBindCellIndex");
    types.Add<UINotifyPos>("UINotifyPos");
    types.Add<UINotifyLocalPos>("UINotifyLocalPos");
    types.Add<UINotifyCellBindIndexPos>("UINotifyCellBindIndexPos");
    types.Add<UIWidgetLocalRect>("UIWidgetLocalRect");
    types.Add<UIWidgetWorldRect>("UIWidgetWorldRect");
    types.Add<UiCommen>("UiCommen");

    Provide(UINotifyCellBindIndexPosBinding);
    Provide(Ui2LuaButtonIndexBinding);
}

}  // namespace client
