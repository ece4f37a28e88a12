#include "client/lists/Registration.h"

#include "client/lists/Bindings.h"
#include "client/lists/CircleDecorations.h"
#include "client/lists/GridDepthFlag.h"
#include "client/lists/GridForwarders.h"
#include "client/lists/OnDrapMap.h"
#include "client/lists/ScriptFunctions.h"
#include "client/lists/UITarvoGridLua.h"
#include "client/lua/HostTable.h"
#include "client/lua/LuaBinder.h"
#include "client/ui/binding/LuaBindIndex.h"
#include "client/ui/binding/LuaBindRoot.h"
#include "engine/object/Node.h"
#include "engine/widget/UIWidgetBlend.h"
#include "engine/widget/WidgetProgressBar.h"

namespace client {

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
    types.Add<CirclePoint>("CirclePoint");
    types.Add<CircleRota>("CircleRota");
    types.Add<CircleEmpty>("CircleEmpty");
    types.Add<CircleMaker>("CircleMaker");
    types.Add<DrapData>("DrapData");
    types.Add<OnDrapMap>("OnDrapMap");
    ProvideGridBindings();
    LuaBinder::Provide(MainScreenFunctions);
}

}  // namespace client
