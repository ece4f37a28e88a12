#include "client/world/ScriptFunctions.h"

#include "client/lua/HostTable.h"
#include "client/world/MapCamera.h"
#include "client/world/SailLogic.h"
#include "engine/object/Node.h"

namespace client {

const HostTable WorldMapFunctions = {
    "EngineFunction",
    OnError::Swallow,
    {
        // EngineFunction.SendSailLine("1,2,SaltLantern|2,3,LanternHarbour"): the lines that show on the globe, each
        // with its cities and its route
        {"SendSailLine",
         [](std::string routes) {
             if (SailLogic::Instance && SailLogic::Instance->GetNode().Active())
                 SailLogic::Instance->SendSailLine(routes);
         }},
        // EngineFunction.SendBoat("SetMove|0|1|2|SaltLantern|0.25"): a boat, its cities, its route and how far it is
        // there; the globe turns to it. "1|2|SaltLantern|0.25|0" only moves the boat, "Move|0" only turns the globe
        {"SendBoat",
         [](std::string command) {
             if (SailLogic::Instance) SailLogic::Instance->SendBoat(command);
         }},
        // EngineFunction.SendWorlDMapMove(true): places on the flat map can be tapped
        {"SendWorlDMapMove",
         [](bool isOpen) {
             if (MapCamera::Instance) MapCamera::Instance->isOpenMove = isOpen;
         }},
    },
    /*isLiteral=*/true};

}  // namespace client
