#include "client/world/ScriptFunctions.h"

#include "client/lua/HostTable.h"
#include "client/ui/binding/ComponentBinding.h"
#include "client/world/CommandFields.h"
#include "client/world/MapCamera.h"
#include "client/world/SailLogic.h"
#include "client/world/WordMapLogic.h"
#include "client/world/WorldMapSphereControl.h"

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

namespace {

const BindingClass<engine::Node> WorldMapBinding = {
    "WorldMapBinding",
    {
        // Where the globe and the map turn to: x,y,z
        {"WorldMapPos",
         [](engine::Node&, const BoundValue& value) {
             const std::string text = value.Text();
             if (text.empty()) return;
             const glm::vec3 place = CommandFields(text, ',').Vector();
             if (WordMapLogic::Instance) WordMapLogic::Instance->SetDirection(place);
             if (MapCamera::Instance) MapCamera::Instance->SetDirection(place);
             if (WorldMapSphereControl::Instance) WorldMapSphereControl::Instance->SetDirection(place);
         }},
        // Where the map looks: x,y,z
        {"WorldMapLookAt",
         [](engine::Node&, const BoundValue& value) {
             const std::string text = value.Text();
             if (!text.empty() && WordMapLogic::Instance)
                 WordMapLogic::Instance->TestLookAt(CommandFields(text, ',').Vector());
         }},
        // Changes nothing
        {"WorldMapView", [](engine::Node&, const BoundValue&) {}},
    },
};

}  // namespace

void ProvideMapBindings() {
    Provide(WorldMapBinding);
}

}  // namespace client
