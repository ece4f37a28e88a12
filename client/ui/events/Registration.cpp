/*
 * Adds the forwarders, the notifiers and UiCommen to the engine's types, then provides the
 * bindings that set values on two of them. Nothing here finds classes by itself, so a new
 * component of this kind needs its own line.
 */
#include "client/ui/events/Registration.h"

#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/events/DragForwarders.h"
#include "client/ui/events/EventBindings.h"
#include "client/ui/events/Notifiers.h"
#include "client/ui/events/TouchForwarders.h"
#include "client/ui/events/UiCommen.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/widget/Widget.h"
#include "engine/widget/WidgetLabel.h"

namespace client {

void RegisterEvents(engine::Types& types) {
    // Base classes are added along with the classes built on them, and each stands before those.
    // FuncName, for one, is described only in Ui2Lua and DragForwarder, and the others just name
    // their base.
    types.Add<Ui2Lua>();
    types.Add<Ui2LuaButton>();
    types.Add<Ui2LuaButtonIndex>();
    types.Add<Ui2LuaButtonIndexInt>();
    types.Add<Ui2LuaButtonIndexString>();
    types.Add<Ui2LuaButtonIndexPos>();
    types.Add<Ui2LuaButtonBindCellIndex>();
    types.Add<Ui2LuaButtonCellIndex>();
    types.Add<Ui2LuaButtonPos>();
    types.Add<Ui2LuaButtonLocalPos>();
    types.Add<Ui2LuaButtonLocalPosToZero>();
    types.Add<Ui2LuaButtonWorldPos>();
    types.Add<Ui2LuaButtonWidgetWorldRect>();
    types.Add<Ui2LuaButtonWidgetLocalRect>();
    types.Add<Ui2LuaButtonIndexPress>();
    types.Add<Ui2LuaPress>();
    types.Add<Ui2LuaRelease>();
    types.Add<Ui2LuaDragOut>();
    types.Add<Ui2LuaBindCellPress>();
    types.Add<Ui2LuaBindCellRelease>();
    types.Add<Ui2LuaPopList>();
    types.Add<Ui2LuaSlider>();
    types.Add<DragForwarder>();
    types.Add<Ui2LuaDrag>();
    types.Add<Ui2LuaDragBindCellIndex>();
    types.Add<UINotifyPos>();
    types.Add<UINotifyLocalPos>();
    types.Add<UINotifyCellBindIndexPos>();
    types.Add<UIWidgetLocalRect>();
    types.Add<UIWidgetWorldRect>();
    types.Add<UiCommen>();

    // Covers Ui2LuaButtonIndex and UINotifyCellBindIndexPos, both added above.
    ProvideEventBindings();
}

}  // namespace client
