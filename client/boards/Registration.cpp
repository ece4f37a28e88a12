/*
 * Hooks the boards into the rest of the client with a single call. Components and the enums that
 * go with them enter the type registry, the script table goes to the Lua binder, and HeadBoard
 * gets the factory through which a scene object obtains its board.
 */
#include "client/boards/Registration.h"

#include "client/boards/DamageBoard2Logic.h"
#include "client/boards/DamageBoardLogic.h"
#include "client/boards/DamageBoardManager.h"
#include "client/boards/FollowConstraint.h"
#include "client/boards/NameBoard.h"
#include "client/boards/NameBoardDepth.h"
#include "client/boards/NameBoardEx.h"
#include "client/boards/ScriptFunctions.h"
#include "client/boards/UIHintBoardManager.h"
#include "client/lua/LuaBinder.h"
#include "client/ui/StackLayout.h"
#include "client/widgets/TextImageView.h"
#include "client/widgets/UISliderNormal.h"
#include "client/widgets/UITarvoSlider.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"
#include "engine/widget/WidgetCamera.h"
#include "engine/widget/WidgetLabel.h"
#include "engine/widget/WidgetSprite.h"

namespace client {

void RegisterBoards(engine::Types& types) {
    types.Add<FollowConstraint::OffsetMode>("FollowConstraint.OffsetMode");
    types.Add<FollowConstraint::OffScreen>("FollowConstraint.OffScreen");
    types.Add<FollowConstraint>();
    types.Add<NameBoard>();
    types.Add<NameBoardBuffLogic>();
    types.Add<NameBoardEPLogic>();
    types.Add<NameBoardDepth>();
    types.Add<NameBoardDepthMgr>();
    types.Add<DamageBoardLogic>();
    types.Add<DamageBoard2Logic>();
    types.Add<DamageBoardManager>();
    types.Add<UIHintBoardManager>();
    LuaBinder::Provide(WindowFunction);
    // NameBoardEx derives from enable_shared_from_this, so it has to be born in a shared_ptr:
    // shared_from_this() throws on an object that none owns.
    HeadBoard::Make = [](ObjBaseEx& owner) { return std::make_shared<NameBoardEx>(owner); };
}

}  // namespace client
