#include "client/field/Registration.h"

#include "client/field/ScriptFunctions.h"
#include "client/field/SplitScreenCameraMgr.h"
#include "client/field/VirCamDollyCart.h"
#include "client/field/VirCamManager.h"
#include "client/lua/LuaBinder.h"
#include "engine/object/Node.h"
#include "engine/object/Types.h"
#include "engine/render/Camera.h"

namespace client {

void RegisterField(engine::Types& types) {
    types.Add<SplitScreenCameraMgr>("SplitScreenCameraMgr");
    types.Add<VirCamManager>("VirCamManager");
    types.Add<VirCamActiveDollyCart>("VirCamActiveDollyCart");
    types.Add<VirCamDollyCartOver>("VirCamDollyCartOver");
    LuaBinder::Provide(FightCameraFunction);
}

}  // namespace client
