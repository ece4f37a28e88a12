#include "client/ui/events/EventBindings.h"

#include "client/tables/TableText.h"
#include "client/ui/binding/ComponentBinding.h"
#include "client/ui/events/ButtonForwarders.h"
#include "client/ui/events/Notifiers.h"

namespace client {
namespace {

const BindingClass<UINotifyCellBindIndexPos> UINotifyCellBindIndexPosBinding = {
    "UINotifyCellBindIndexPosBinding",
    {
        // True tells the scripts where it is on the screen
        {"ListCellLocalPos",
         [](UINotifyCellBindIndexPos& notifier, const BoundValue& value) {
             if (value.IsTrue()) notifier.NotifyLocalPos();
         }},
    },
};

const BindingClass<Ui2LuaButtonIndex> Ui2LuaButtonIndexBinding = {
    "Ui2LuaButtonIndexBinding",
    {
        // The number that its function gets
        {"ButtonIndex",
         [](Ui2LuaButtonIndex& button, const BoundValue& value) { button.SetIndex(StrictInt(value.Text())); }},
    },
};

}  // namespace

void ProvideEventBindings() {
    Provide(UINotifyCellBindIndexPosBinding);
    Provide(Ui2LuaButtonIndexBinding);
}

}  // namespace client
