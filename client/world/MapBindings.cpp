/*
 * Lets bound values steer the world map. Each entry of the table pairs a name with a function that
 * reads the value as text and passes the parsed point to whichever map objects exist at that
 * moment. The node itself plays no part.
 */
#include "client/world/MapBindings.h"

#include "client/ui/binding/ComponentBinding.h"
#include "client/world/CommandFields.h"
#include "client/world/MapCamera.h"
#include "client/world/WordMapLogic.h"
#include "client/world/WorldMapSphereControl.h"

namespace client {
namespace {

const BindingClass<engine::Node> WorldMapBinding = {
    "WorldMapBinding",
    {
        // Where the globe and the map turn to: x,y,z
        {"WorldMapPos",
         [](engine::Node&, const BoundValue& value) {
             const std::string text = value.Text();
             if (text.empty()) return;
             // Parsed before anything turns, so a malformed text throws and leaves all three as
             // they were.
             const glm::vec3 place = CommandFields(text, ',').Vector();
             if (WordMapLogic::Instance) WordMapLogic::Instance->SetDirection(place);
             if (MapCamera::Instance) MapCamera::Instance->SetDirection(place);
             if (WorldMapSphereControl::Instance) WorldMapSphereControl::Instance->SetDirection(place);
         }},
        // Where the map looks: x,y,z
        {"WorldMapLookAt",
         [](engine::Node&, const BoundValue& value) {
             const std::string text = value.Text();
             // Without a map the text is not even parsed, so a malformed one throws only when
             // there is one.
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
